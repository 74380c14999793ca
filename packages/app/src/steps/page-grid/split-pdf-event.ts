import { events } from "../../analytics/app-event.ts";

/** What people do with pages, whichever tool shows them. */
export const SplitPdfEvent = events("SplitPdfScreen", [
  "user_click_back_split",
  "user_click_split_notSelect",
  "user_click_split_selected",
  "user_select_page_split",
  "user_unSelect_page_split",
]);
