import { FileUtils } from "../documents/actions/file-utils.ts";
import { Global } from "../global.ts";
import { logger } from "../logger.ts";
import { appRouter } from "../navigation/app-router.ts";
import { SharedPreferencesManager } from "../preferences/shared-preferences-manager.ts";

/**
 * Opens what the user came for in place of the screen that is there: a file from outside, else the
 * lists. Whoever gets here is no new user any more.
 */
export function enterApplication(): void {
  if (Global.sharedFile) FileUtils.openFile(Global.sharedFile);
  else appRouter.replace("ShellRoute");
  if (!SharedPreferencesManager.isFirstUseApp) return;
  SharedPreferencesManager.setFirstUseApp().catch((error) =>
    logger.error("The end of the first use was not kept", error),
  );
}
