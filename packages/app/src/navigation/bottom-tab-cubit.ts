import { ValueCubit } from "../state/value-cubit.ts";

/** The pages of the shell, in the order of their tabs. */
export const bottomTabs = ["document", "recent", "bookmark", "more"] as const;

export type BottomTab = (typeof bottomTabs)[number];

/** The page that the shell shows. Whoever sets it moves the shell there. */
export class BottomTabCubit extends ValueCubit<BottomTab> {
  constructor() {
    super("document");
  }
}
