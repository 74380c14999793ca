/*
 * Binds the document page to the shared TabCubit: a tab or a swipe updates the cubit, and its new
 * state comes back as the type that ListPage shows. The event is logged from that state and not
 * from the tap, so a change that other code makes through the cubit is logged too.
 */
import { useEffect, useRef } from "react";
import { AnalyticLogger } from "../../analytics/analytic-logger.ts";
import { DocumentEvent } from "../../analytics/app-event.ts";
import { useScreenView } from "../../analytics/use-screen-view.ts";
import { registry } from "../../state/holders.ts";
import { useStateOf } from "../../state/use-state-of.ts";
import { ListPage } from "./list-page.tsx";
import { TabCubit } from "./tab-cubits.ts";
import { TabDocumentWidget } from "./tab-document-widget.tsx";

const events = {
  all: DocumentEvent.user_click_all_document,
  pdf: DocumentEvent.user_click_pdf_document,
  word: DocumentEvent.user_click_doc_document,
  excel: DocumentEvent.user_click_xlsx_document,
  ppt: DocumentEvent.user_click_ppt_document,
};

export function DocumentScreen() {
  useScreenView("DocumentScreen");
  const tabs = registry.get(TabCubit);
  const type = useStateOf(tabs);

  // Begins with the first type, so mounting logs nothing. Going from all to pdf logs the pdf event
  // once and keeps pdf for the next comparison.
  const lastType = useRef(type);
  useEffect(() => {
    if (type !== lastType.current) AnalyticLogger.logEventWithScreen(events[type]);
    lastType.current = type;
  }, [type]);
  return (
    <ListPage tab="document" type={type} onTypeChange={(kind) => tabs.update(kind)}>
      {(kind) => <TabDocumentWidget tabBarType={kind} documentType="document" />}
    </ListPage>
  );
}
