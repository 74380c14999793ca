import { takeShortcut } from "@paperlon/platform";
import { appRouter } from "../navigation/app-router.ts";
import { BottomTabCubit } from "../navigation/bottom-tab-cubit.ts";
import { registry } from "../state/holders.ts";

/** What each of the shortcuts does that the icon of the installed application offers. */
const actions = new Map([
  [
    "view_files",
    () => {
      registry.get(BottomTabCubit).update("document");
      appRouter.replace("ShellRoute");
    },
  ],
]);

let chosen: (() => void) | undefined;

export const ShortcutUtils = {
  /** Finds out whether the application was started with a shortcut. */
  initialize(): boolean {
    chosen = actions.get(takeShortcut() ?? "");
    return chosen !== undefined;
  },

  /** Does what it is for. */
  handleShortcut(): void {
    chosen?.();
  },
};
