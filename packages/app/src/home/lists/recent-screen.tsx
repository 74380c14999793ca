/*
 * Keeps the kind of the recent page in its own state, so other code cannot set it as it can on the
 * document page. ListPage still passes it on to ShellDocumentTabCubit while this page is shown.
 */
import { useState } from "react";
import { AnalyticLogger } from "../../analytics/analytic-logger.ts";
import { RecentEvent } from "../../analytics/app-event.ts";
import { useScreenView } from "../../analytics/use-screen-view.ts";
import type { TabBarType } from "../../documents/store/tab-bar-type.ts";
import { ListPage } from "./list-page.tsx";
import { TabRecentWidget } from "./tab-recent-widget.tsx";

const events = {
  all: RecentEvent.user_click_all_recent,
  pdf: RecentEvent.user_click_pdf_recent,
  word: RecentEvent.user_click_doc_recent,
  excel: RecentEvent.user_click_xlsx_recent,
  ppt: RecentEvent.user_click_ppt_recent,
};

export function RecentScreen() {
  useScreenView("RecentScreen");
  const [type, setType] = useState<TabBarType>("all");
  // Can log without comparing, because CommonTabBar does not report the kind that is already
  // chosen.
  const change = (kind: TabBarType) => {
    AnalyticLogger.logEventWithScreen(events[kind]);
    setType(kind);
  };
  return (
    <ListPage tab="recent" type={type} onTypeChange={change}>
      {(kind) => <TabRecentWidget tabBarType={kind} />}
    </ListPage>
  );
}
