import { commonSettings, type ListChange, openingTimes, settings } from "@paperlon/platform";

/** The application's preferences. A getter answers at once what a setter before it was given. */
export const SharedPreferencesManager = {
  /** True until the first steps of a new user are done. */
  get isFirstUseApp(): boolean {
    return commonSettings.get("isFirstUseApp") !== false;
  },
  setFirstUseApp: () => commonSettings.set("isFirstUseApp", false),
  /** Whether the user has bookmarks, or has opened documents. */
  get hasTraces(): boolean {
    return SharedPreferencesManager.getSaveList().length > 0 || !openingTimes.isEmpty;
  },

  /** Whether all advertisements are shown, once that was decided. */
  get isFullAds(): boolean | undefined {
    return readBoolean("isFullAds");
  },
  setFullAds: (isFullAds: boolean) => settings.set("isFullAds", isFullAds),

  /** True until an advertisement could have greeted the user. */
  get isFirstToSplash(): boolean {
    return readBoolean("isFirstToSplash") ?? true;
  },
  setFirstToSplash: () => settings.set("isFirstToSplash", false),

  /** Whether a guide of the assistant is to be shown now, which it is once. */
  takeGuide(key: "showAISummaryGuide" | "showAITranslateGuide"): boolean {
    const isShown = readBoolean(key) ?? true;
    if (isShown) void settings.set(key, false);
    return isShown;
  },

  /** When the user was last offered a newer version, in milliseconds since the epoch. */
  get updateAlertTime(): number {
    return readInteger("updateAlertTime", 0);
  },
  setUpdateAlertTime: (time: number) => settings.set("updateAlertTime", time),

  /** The paths of the bookmarked documents. */
  getSaveList(): string[] {
    const paths = settings.get("fileSave");
    return Array.isArray(paths) ? paths.filter((path) => typeof path === "string") : [];
  },
  changeSaveList: (change: ListChange) => settings.changeList("fileSave", change),

  /** How many documents were opened. */
  get viewFileCount(): number {
    return readInteger("viewFileCount", 0);
  },
  increaseViewFileCount: () =>
    settings.set("viewFileCount", SharedPreferencesManager.viewFileCount + 1),

  /** Counts how often the user could have been asked to make this the default application. */
  get countOpenFile(): number {
    return readInteger("countOpenFile", 1);
  },
  setCountOpenFile: (count: number) => settings.set("countOpenFile", count),

  /** Whether they were asked. Nobody is asked twice. */
  get isGuideSeen(): boolean {
    return commonSettings.get("isGuideSeen") === true;
  },
  setGuideSeen: () => commonSettings.set("isGuideSeen", true),
};

function readBoolean(key: string): boolean | undefined {
  const value = settings.get(key);
  return typeof value === "boolean" ? value : undefined;
}

function readInteger(key: string, fallback: number): number {
  const value = settings.get(key);
  return Number.isSafeInteger(value) ? (value as number) : fallback;
}
