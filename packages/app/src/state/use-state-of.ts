import { useSyncExternalStore } from "react";
import type { ValueCubit } from "./value-cubit.ts";

/** The holder's value. The view is drawn again whenever it changes. */
export function useStateOf<T>(cubit: ValueCubit<T>): T {
  return useSyncExternalStore(cubit.listen, () => cubit.state);
}
