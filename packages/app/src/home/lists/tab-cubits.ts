import type { TabBarType } from "../../documents/store/tab-bar-type.ts";
import { ValueCubit } from "../../state/value-cubit.ts";

/** The kind chosen on the document page. Whoever sets it moves the page there. */
export class TabCubit extends ValueCubit<TabBarType> {
  constructor() {
    super("all");
  }
}

/** The kind on the list page that the shell shows now. */
export class ShellDocumentTabCubit extends ValueCubit<TabBarType> {
  constructor() {
    super("all");
  }
}
