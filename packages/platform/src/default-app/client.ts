import { record } from "../requests.ts";

/** What the phone's system is told about the documents that the user opens. */
export const DefaultAppChecker = {
  /** Files open here because the user came here for them, so nobody is asked to change that. */
  async isDefaultPdfApp(path: string): Promise<boolean> {
    record("defaultApp", "isDefaultPdfApp", path);
    return true;
  },

  /** Holds the system's notifications back while the user is in one of its screens. */
  blockNotify(): void {
    record("defaultApp", "blockNotify");
  },

  unBlockNotify(): void {
    record("defaultApp", "unBlockNotify");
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
