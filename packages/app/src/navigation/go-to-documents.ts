import { registry } from "../state/holders.ts";
import { appRouter } from "./app-router.ts";
import { BottomTabCubit } from "./bottom-tab-cubit.ts";

/** Leaves all that is open for the list of all documents. */
export function goToDocuments(): void {
  registry.get(BottomTabCubit).update("document");
  appRouter.goHome();
}
