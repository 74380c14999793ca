import { notifications } from "../notifications/client.ts";
import { record } from "../requests.ts";

/** What the phone's system is told about the documents that the user opens. */
export const DefaultAppChecker = {
  /** Files open here because the user came here for them, so nobody is asked to change that. */
  async isDefaultPdfApp(path: string): Promise<boolean> {
    record("defaultApp", "isDefaultPdfApp", path);
    return true;
  },

  /** Holds notifications back while the user is in a screen of the system. */
  blockNotify(): void {
    notifications.hold(true);
    record("defaultApp", "blockNotify");
  },

  unBlockNotify(): void {
    notifications.hold(false);
    record("defaultApp", "unBlockNotify");
  },

  /** Would show the one that has a button for each page of the shell: browsers have none for that. */
  showFunctionNotification(): void {
    record("defaultApp", "showFunctionNotification");
  },

  setFullAds(isFullAds: boolean): void {
    record("defaultApp", "setFullAds", isFullAds);
  },

  setRecentFilePath(path: string): void {
    record("defaultApp", "setRecentFilePath", path);
  },

  updateLocale(languageCode: string): void {
    record("defaultApp", "updateLocale", languageCode);
  },

  viewFile(isViewed: boolean): void {
    record("defaultApp", "viewFile", isViewed);
  },
};
