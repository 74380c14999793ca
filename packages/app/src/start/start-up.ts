/*
 * Runs the start of the application in a fixed order while the splash shows its progress, then
 * picks the first screen. What arrives meanwhile, such as a shared file or a tapped notification,
 * waits in Global until that choice is made. Leftover work on documents is put off until after the
 * first scan.
 */
import { settings } from "@paperlon/platform";
import { AnalyticLogger } from "../analytics/analytic-logger.ts";
import { ShellEvent } from "../analytics/app-event.ts";
import { RemoteConfigManager } from "../configuration/remote-config-manager.ts";
import { announceDocuments } from "../documents/actions/announce-documents.ts";
import { storeLeftDocuments } from "../documents/actions/kept-documents.ts";
import { receiveSharedFile } from "../documents/actions/receive-shared-file.ts";
import { PermissionUtil } from "../documents/permission/permission-util.ts";
import { afterFirstScan } from "../documents/store/scans.ts";
import { removeLeftFiles } from "../documents/store/shared-file.ts";
import { showErrorDialog } from "../elements/error-dialog.tsx";
import { Global } from "../global.ts";
import { L10n } from "../l10n/l10n.ts";
import { appRouter } from "../navigation/app-router.ts";
import { placements } from "../placements/placements.ts";
import { SharedPreferencesManager } from "../preferences/shared-preferences-manager.ts";
import { storeLeftScans } from "../tools/scan-pdf/kept-scans.ts";
import { AppConfig } from "./app-config.ts";
import { enterApplication } from "./enter-application.ts";
import { showPage } from "./notification-tap.ts";
import { ShortcutUtils } from "./shortcut-utils.ts";
import { initUpgrader } from "./update/init-upgrader.ts";

/** Waits for what the first screen needs, and opens it in place of the splash. */
export async function startUp(setPercent: (percent: number) => void): Promise<void> {
  // The percentages are fixed marks between the steps, not measurements.
  setPercent(31);
  const isFromShortcut = ShortcutUtils.initialize();
  // Started before the services are awaited, so that both run at the same time. Its result is
  // awaited further down.
  const received = receiveSharedFile();
  await AppConfig.services;
  setPercent(53);
  await received;
  // The browser's own question, which comes with the next tap, would hide what greets a new user.
  const { isFirstUseApp } = SharedPreferencesManager;
  if (!isFirstUseApp) void PermissionUtil.requestPermissionNotificationDefault();
  await AppConfig.access;
  setPercent(99);
  // Where these can't be loaded, their own page says so.
  const greeting = isFirstUseApp && import("./greeting-screens.ts").catch(() => undefined);
  // For a returning user greeting is false, which Promise.all takes as already done.
  await Promise.all([placements.initialize(), greeting]);
  if (!isFromShortcut) await initUpgrader();
  await placements.show(isFromShortcut ? "interSplashFromUninstall" : "splash");

  // From here on a tapped notification opens its page itself instead of being stored. Nothing is
  // awaited before the stored one is read, so no tap falls in between.
  Global.isStartupDone = true;
  showFirstScreen(isFromShortcut);
  // The lists come first.
  afterFirstScan(() => {
    void storeLeftScans();
    void storeLeftDocuments();
    void removeLeftFiles();
    announceDocuments();
  });
  if (settings.takeDamage()) void showErrorDialog(L10n.tr.settingsReset, L10n.tr.settingsResetText);
}

function showFirstScreen(isFromShortcut: boolean): void {
  const { showLanguage, showIntro } = RemoteConfigManager.appConfig.screenFlow;
  const { notificationAction, sharedFile } = Global;
  const { isFirstUseApp } = SharedPreferencesManager;
  // Cleared whichever screen follows, so that an old tap is not acted on later.
  Global.notificationAction = undefined;
  // The order of the cases decides. A new user sees the greeting even when starting from a
  // shortcut, and the language screen comes before the introduction, to which it leads on itself.
  // Further down, a shared file wins over a notification.
  if (isFirstUseApp && (showLanguage || showIntro)) {
    if (showLanguage) appRouter.replace("LanguageRoute", { isFirst: true });
    else appRouter.replace("OnBoardingRoute");
  } else if (isFromShortcut && !isFirstUseApp) {
    ShortcutUtils.handleShortcut();
  } else if (notificationAction && !sharedFile) {
    AnalyticLogger.logEventWithScreen(ShellEvent.Enter_FROM_OTHER_Fun);
    showPage(notificationAction);
  } else {
    if (!sharedFile) AnalyticLogger.logEventWithScreen(ShellEvent.Enter_FROM_Splash);
    enterApplication();
  }
}
