import { takeShortcut } from "@paperlon/platform";
import { appRouter } from "../navigation/app-router.ts";

let chosen: string | undefined;

/** What the icon of the installed application offers. The manifest names them. */
export const ShortcutUtils = {
  /** Finds out whether the application was started with a shortcut. */
  initialize(): boolean {
    chosen = takeShortcut();
    return chosen === "view_files" || chosen === "uninstall";
  },

  /** Opens what it is for in place of the screen that is there. */
  handleShortcut(): void {
    appRouter.replace(chosen === "uninstall" ? "UninstallRoute" : "ShellRoute");
  },
};
