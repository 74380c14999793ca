import { AnalyticLogger } from "../analytics/analytic-logger.ts";
import { events } from "../analytics/app-event.ts";
import { Global, type NotificationAction } from "../global.ts";
import { appRouter } from "../navigation/app-router.ts";
import { type BottomTab, BottomTabCubit } from "../navigation/bottom-tab-cubit.ts";
import { placements } from "../placements/placements.ts";
import { SharedPreferencesManager } from "../preferences/shared-preferences-manager.ts";
import { registry } from "../state/holders.ts";

const tabs: Record<NotificationAction, BottomTab> = {
  openHome: "document",
  openRecent: "recent",
  openBookmark: "bookmark",
  openTool: "more",
};

const NotificationEvent = events("NotificationEvent", [
  "user_tap_openHome",
  "user_tap_openRecent",
  "user_tap_openBookmark",
  "user_tap_openTool",
]);

/**
 * Shows the page of the shell that a notification offers, unless the user stays with what is open. While
 * the application starts, that is left to the splash.
 */
export async function handleTapActionOnNotification(action: NotificationAction): Promise<void> {
  placements.greetAfterNotification();
  if (SharedPreferencesManager.isFirstUseApp) return;
  if (!Global.isStartupDone) Global.notificationAction = action;
  else if (await appRouter.leaveAll()) showPage(action);
}

/** Shows that page in place of all that is open. */
export function showPage(action: NotificationAction): void {
  registry.get(BottomTabCubit).update(tabs[action]);
  appRouter.goHome();
  AnalyticLogger.logEventWithScreen(NotificationEvent[`user_tap_${action}`]);
}
