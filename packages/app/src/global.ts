import type { FileInfo } from "@paperlon/platform";

/** What the buttons of a notification ask for. */
export type NotificationAction = "openHome" | "openRecent" | "openBookmark" | "openTool";

/** What the whole application knows of this run. Nothing of it is kept. */
export const Global = {
  /** Whether the phone shows all advertisements. */
  isFullAds: false,
  /** The file that another application handed over, while it is shown. */
  sharedFile: undefined as FileInfo | undefined,
  /** A document was opened since the shell last looked. */
  isFileViewed: false,
  isStartupDone: false,
  /** The page of the shell that a notification asked for while the application starts. */
  notificationAction: undefined as NotificationAction | undefined,
};
