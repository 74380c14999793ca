import { showErrorDialog } from "../elements/error-dialog.tsx";
import { appRouter } from "../navigation/app-router.ts";
import { useRoute } from "../navigation/route-context.ts";

/** Gives what tells the user why the page can't show its file, and leaves it then. */
export function useRefusal(leave: () => void) {
  const { route } = useRoute();
  return async ({ title, text }: { title: string; text: string }): Promise<void> => {
    // Who is impatient has gone already, and who is busy above is left in peace.
    if (!(await appRouter.comesUp(route))) return;
    await showErrorDialog(title, text);
    if (appRouter.isOpen(route)) leave();
  };
}
