import { appStore } from "@paperlon/platform";
import { logger } from "../../logger.ts";
import { SharedPreferencesManager } from "../../preferences/shared-preferences-manager.ts";

/** For how long nobody is asked again, in milliseconds. */
const pause = 3 * 24 * 60 * 60 * 1000;

/** Offers a newer version, if there is one, and completes when the user can go on. */
export async function initUpgrader(): Promise<void> {
  try {
    const update = await appStore.findUpdate();
    const isAsked = Date.now() - SharedPreferencesManager.updateAlertTime < pause;
    if (!update || (isAsked && !update.isUrgent)) return;
    const { UpdateDialog } = await import("./update-dialog.tsx");
    await UpdateDialog.show(update);
  } catch (error) {
    logger.error("A newer version was not offered", error);
  }
}
