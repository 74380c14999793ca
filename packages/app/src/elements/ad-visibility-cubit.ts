import { ValueCubit } from "../state/value-cubit.ts";

/** Whether advertisements inside pages may be seen. What covers the screen hides them meanwhile. */
export class AdVisibilityCubit extends ValueCubit<boolean> {
  constructor() {
    super(true);
  }
}
