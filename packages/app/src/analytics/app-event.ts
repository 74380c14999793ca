/** Something that a user did on a screen and that is worth counting. */
export interface AppEvent {
  /**
   * Stands before the name, joined by an underscore, when AnalyticLogger builds the full name.
   */
  readonly screenName: string;
  readonly name: string;
}

/**
 * The function events is declared further down, which works because function declarations are
 * hoisted. ShellEvent.user_click_tab_more becomes { screenName: "Shell_Scr", name:
 * "user_click_tab_more" }.
 */
export const ShellEvent = events("Shell_Scr", [
  "Enter_FROM_ALL",
  "Enter_FROM_Splash",
  "Enter_FROM_Intro",
  "Enter_FROM_Notify",
  "Enter_FROM_OTHER_Fun",
  "Enter_FROM_ViewFILE",
  "Enter_FROM_PER_AllFile",
  "user_click_tab_document",
  "user_click_tab_recent",
  "user_click_tab_bookmark",
  "user_click_tab_more",
]);

/**
 * Long names add up: user_click_all_document is sent as
 * Vnull_DocumentScreen_user_click_all_document, which has 44 characters and so leaves a debug
 * message.
 */
export const DocumentEvent = events("DocumentScreen", [
  "user_click_all_document",
  "user_click_pdf_document",
  "user_click_doc_document",
  "user_click_xlsx_document",
  "user_click_ppt_document",
  "user_click_open_file_document",
  "user_click_icon_bookmark_document",
  "user_click_icon_expand_document",
]);

export const RecentEvent = events("RecentScreen", [
  "user_click_all_recent",
  "user_click_pdf_recent",
  "user_click_doc_recent",
  "user_click_xlsx_recent",
  "user_click_ppt_recent",
]);

export const BookmarkEvent = events("BookmarkScreen", [
  "user_click_all_bookmark",
  "user_click_pdf_bookmark",
  "user_click_doc_bookmark",
  "user_click_xlsx_bookmark",
  "user_click_ppt_bookmark",
  "user_click_open_file_bookmark",
  "user_click_icon_bookmark_bookmark",
  "user_click_icon_expand_bookmark",
]);

export const SearchEvent = events("SearchScreen", [
  "user_open_file_search",
  "user_click_icon_bookmark",
  "user_click_icon_additional_options",
]);

/**
 * The second name is also in SearchEvent. The screen's name keeps the two apart.
 */
export const ViewFileEvent = events("ViewFileScreen", [
  "user_click_back_view_file",
  "user_click_icon_additional_options",
]);

/** The events of one screen. */
export function events<Name extends string>(
  screenName: string,
  names: readonly Name[],
): Readonly<Record<Name, AppEvent>> {
  const entries = names.map((name) => [name, { screenName, name }]);
  // The cast restores the literal names, which Object.fromEntries loses, so a misspelt event fails
  // to compile.
  return Object.fromEntries(entries) as Record<Name, AppEvent>;
}
