/*
 * Maps the application's localized messages onto the texts that the viewer takes. Most are plain
 * strings read when findViewerTexts runs, so after a change of language it has to be called again
 * with the new messages.
 */
import type { ViewerTexts } from "@paperlon/viewer";
import type { AppLocalizations } from "../l10n/app-localizations.ts";

/** What a viewer says in the user's language. */
export function findViewerTexts(tr: AppLocalizations): ViewerTexts {
  return {
    cancel: tr.cancel,
    close: tr.close,
    ok: tr.ok,
    open: tr.open,
    save: tr.save,
    pageNotShown: tr.pageNotShown,
    // Joined from a word and a number: 3 gives the text of tr.page, a space and "3".
    page: (pageNumber) => `${tr.page} ${pageNumber}`,
    // The page number goes in as text and the count as a number: (3, 12) calls tr.pageOf("3", 12).
    pageOf: (pageNumber, pageCount) => tr.pageOf(`${pageNumber}`, pageCount),
    goToPage: tr.goToPage,
    pageNumber: tr.pageNumber,
    wrongPageNumber: tr.invalid,
    match: (index, count) => tr.matchOf(`${index}`, count),
    noMatches: tr.valueResults(0),
    selectedText: tr.selectedText,
    copy: tr.copy,
    highlight: tr.highlight,
    underline: tr.underline,
    strikethrough: tr.strikethrough,
    squiggly: tr.squiggly,
    note: tr.note,
    noteHint: tr.noteHint,
    discard: tr.discard,
    exitAndDiscard: tr.exitAndDiscard,
    bookmarks: tr.bookmark,
    noBookmarks: tr.empty,
    closeBookmarks: tr.close,
    openWebPage: tr.openWebPage,
    openPageAt: tr.openPageAt,
    passwordProtected: tr.enterPassword,
    passwordHint: tr.enterThePassword,
    password: tr.password,
    wrongPassword: tr.wrongPassword,
    showPassword: tr.showPassword,
  };
}
