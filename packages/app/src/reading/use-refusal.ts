import { useLayoutEffect, useRef } from "react";
import { showErrorDialog } from "../elements/error-dialog.tsx";
import { appRouter } from "../navigation/app-router.ts";
import { useRoute } from "../navigation/route-context.ts";

/** Gives what tells the user why the page can't show its file, and leaves it then. */
export function useRefusal(path: string, leave: () => void) {
  const { route } = useRoute();
  const comesUp = useReturn(path);
  return async ({ title, text }: { title: string; text: string }): Promise<void> => {
    if (!(await comesUp())) return;
    await showErrorDialog(title, text);
    if (appRouter.isOpen(route)) leave();
  };
}

/**
 * Gives what waits until nothing lies above the page: who is busy there is left in peace. False when the
 * page has closed, or the file has another name since. Then it is opened anew, and may not even fail.
 */
export function useReturn(path: string): () => Promise<boolean> {
  const { route } = useRoute();
  const current = useRef(path);
  useLayoutEffect(() => {
    current.current = path;
  }, [path]);
  return async () => {
    if (appRouter.top === route) return true;
    if (!(await appRouter.comesUp(route))) return false;
    // The page hears of a new name right after the dialog for it has closed.
    await new Promise((resolve) => setTimeout(resolve));
    return current.current === path;
  };
}
