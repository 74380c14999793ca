/*
 * Holds the tabs of the application together. BottomTabCubit says which page is current; a tap in
 * the bar updates it, and the page is built on its first visit and afterwards only made inert
 * while another is shown. Coming back from a route above the shell reloads the documents if
 * storage may be read, and may lead to the question about notifications.
 */
import { type ComponentType, useContext, useEffect, useState } from "react";
import { AnalyticLogger } from "../analytics/analytic-logger.ts";
import { ShellEvent } from "../analytics/app-event.ts";
import { useScreenView } from "../analytics/use-screen-view.ts";
import { PermissionUtil } from "../documents/permission/permission-util.ts";
import { StoragePermissionCubit } from "../documents/permission/storage-permission-cubit.ts";
import { reloadDocuments } from "../documents/store/scans.ts";
import { OffersContext } from "../documents/tool.ts";
import { Global } from "../global.ts";
import { type BottomTab, BottomTabCubit, bottomTabs } from "../navigation/bottom-tab-cubit.ts";
import { useBackGuard, useRouteObserver } from "../navigation/route-context.ts";
import { Advertisement } from "../placements/advertisement.tsx";
import { advertising } from "../placements/advertising.ts";
import { placements } from "../placements/placements.ts";
import { SharedPreferencesManager } from "../preferences/shared-preferences-manager.ts";
import { registry } from "../state/holders.ts";
import { useStateOf } from "../state/use-state-of.ts";
import { BookmarkScreen } from "./lists/bookmark-screen.tsx";
import { DocumentScreen } from "./lists/document-screen.tsx";
import { RecentScreen } from "./lists/recent-screen.tsx";
import { MainNavigationBar } from "./main-navigation-bar.tsx";
import { MoreScreen } from "./more/more-screen.tsx";
import styles from "./shell-screen.module.css";

declare module "../navigation/routes.ts" {
  interface Routes {
    ShellRoute: object;
  }
}

/**
 * Typed as a full record, so every BottomTab must have a page before this compiles.
 */
const pages: Record<BottomTab, ComponentType> = {
  document: DocumentScreen,
  recent: RecentScreen,
  bookmark: BookmarkScreen,
  more: MoreScreen,
};

/** After so many opened documents the user is asked again whether to be notified. */
const askingCounts = [2, 5, 10, 20];

/** The application's home: its list pages, and the bar that leads to them. */
export function ShellScreen() {
  useScreenView("ShellScreen");
  const tabs = registry.get(BottomTabCubit);
  const current = useStateOf(tabs);
  const { AssistantButton } = useContext(OffersContext);

  // Runs on mounting alone; the later preparations of this banner come from welcomeBack.
  useEffect(() => {
    AnalyticLogger.logEventWithScreen(ShellEvent.Enter_FROM_ALL);
    placements.prepare("bannerViewFile");
  }, []);
  useRouteObserver({
    didPopNext() {
      // Reads the state directly instead of subscribing, since only its value at the moment of
      // return matters.
      if (registry.get(StoragePermissionCubit).state) void reloadDocuments();
      welcomeBack();
    },
  });

  // Undefined while advertising holds no value, which leaves the shell without a guard.
  useBackGuard(useStateOf(advertising)?.askBeforeExit);

  // A page is built when it is first shown, and keeps its state from then on.
  const [visited, setVisited] = useState<readonly BottomTab[]>([]);
  // Setting state while rendering makes React render again at once, before the children, so the
  // new page does not come a paint late. The check ends the loop: from document to recent, visited
  // grows from one entry to two and then stays.
  if (!visited.includes(current)) setVisited([...visited, current]);

  // The tab changes first and the placement is not awaited, so the page never waits for it. A tap
  // on the current tab logs and asks for the placement as well.
  const open = (tab: BottomTab) => {
    AnalyticLogger.logEventWithScreen(ShellEvent[`user_click_tab_${tab}`]);
    tabs.update(tab);
    void placements.show("interTab");
  };
  return (
    <div className={styles.shell}>
      <div className={styles.pages}>
        {bottomTabs
          .filter((tab) => visited.includes(tab))
          .map((tab) => {
            // The capital letter matters: JSX would take a lower-case name for an HTML element.
            const Page = pages[tab];
            return (
              <main key={tab} className={styles.page} inert={tab !== current}>
                <Page />
              </main>
            );
          })}
        {current !== "more" && (
          <div className={styles.assistant}>
            <AssistantButton />
          </div>
        )}
      </div>
      <MainNavigationBar current={current} onTap={open} />
      <Advertisement place="bannerAll" />
    </div>
  );
}

/**
 * Asks only if a file was viewed since the last question and the count is exactly one of
 * askingCounts. A return at 3 leaves the flag set and asks nothing; a return at 5 asks.
 */
function welcomeBack(): void {
  placements.prepare("bannerViewFile");
  if (!Global.isFileViewed || !askingCounts.includes(SharedPreferencesManager.viewFileCount))
    return;
  // Cleared before asking, so a second return at the same count does not ask again unless the flag
  // has been set anew.
  Global.isFileViewed = false;
  void PermissionUtil.requestNotificationHome();
}
