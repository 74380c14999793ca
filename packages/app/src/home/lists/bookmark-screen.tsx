/*
 * Shows the bookmarked documents, parted into tabs by file type. The chosen type is state of this
 * screen: the page receives it with a callback to change it, and calls the child function for the
 * list of a given kind.
 */
import { useState } from "react";
import { AnalyticLogger } from "../../analytics/analytic-logger.ts";
import { BookmarkEvent } from "../../analytics/app-event.ts";
import { useScreenView } from "../../analytics/use-screen-view.ts";
import type { TabBarType } from "../../documents/store/tab-bar-type.ts";
import { ListPage } from "./list-page.tsx";
import { TabDocumentWidget } from "./tab-document-widget.tsx";

/**
 * Keyed by tab type, so that changing to "word" logs the doc event; a new type needs an entry
 * here.
 */
const events = {
  all: BookmarkEvent.user_click_all_bookmark,
  pdf: BookmarkEvent.user_click_pdf_bookmark,
  word: BookmarkEvent.user_click_doc_bookmark,
  excel: BookmarkEvent.user_click_xlsx_bookmark,
  ppt: BookmarkEvent.user_click_ppt_bookmark,
};

export function BookmarkScreen() {
  useScreenView("BookmarkScreen");
  const [type, setType] = useState<TabBarType>("all");
  const change = (kind: TabBarType) => {
    AnalyticLogger.logEventWithScreen(events[kind]);
    setType(kind);
  };
  return (
    <ListPage tab="bookmark" type={type} onTypeChange={change}>
      {(kind) => <TabDocumentWidget tabBarType={kind} documentType="bookmark" />}
    </ListPage>
  );
}
