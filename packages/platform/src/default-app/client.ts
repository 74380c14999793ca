import { notifications } from "../notifications/client.ts";
import { record } from "../recorded-calls.ts";
import { installation } from "./installation.ts";

/** What the phone's system is told about the documents that the user opens. */
export const DefaultAppChecker = {
  /** Whether there is nothing to be done so that the system offers this application for documents. */
  async isDefaultPdfApp(path: string): Promise<boolean> {
    record("defaultApp", "isDefaultPdfApp", path);
    return !installation.isPossible;
  },

  /** No page may change the system's choice, but what is installed is among what it offers. */
  async openDefaultPdfSettings(path: string): Promise<void> {
    record("defaultApp", "openDefaultPdfSettings", path);
    await installation.ask();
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
