/*
 * Holds the viewer's own words in English and hands a set of them to components through a React
 * context. The type of a set is derived from the English one, so a translation must have all its
 * keys, with functions where numbers or addresses are filled in.
 */
import { createContext, useContext } from "react";

/** What the viewer says by itself. */
export const englishTexts = {
  cancel: "CANCEL",
  close: "Close",
  ok: "OK",
  open: "OPEN",
  save: "SAVE",

  pageNotShown: "This page can't be shown",
  page: (pageNumber: number) => `Page ${pageNumber}`,
  // A function, so that each language can order the numbers its own way: 3 and 12 give "3 of 12"
  // here.
  pageOf: (pageNumber: number, pageCount: number) => `${pageNumber} of ${pageCount}`,
  goToPage: "Go to page",
  pageNumber: "Enter page number",
  wrongPageNumber: "Please enter a valid number",

  match: (index: number, count: number) => `Match ${index} of ${count}`,
  noMatches: "No matches",

  selectedText: "Selected text",
  copy: "Copy",
  highlight: "Highlight",
  underline: "Underline",
  strikethrough: "Strikethrough",
  squiggly: "Squiggly",

  note: "Note",
  noteHint: "Enter your text here",
  discard: "DISCARD",
  exitAndDiscard: "Exit and discard the changes?",

  bookmarks: "Bookmarks",
  noBookmarks: "No bookmarks found",
  closeBookmarks: "Close Bookmark",

  openWebPage: "Open Web Page",
  openPageAt: (address: string) => `Do you want to open the page at ${address}?`,

  passwordProtected: "Password Protected",
  passwordHint: "Enter the password to open this PDF file",
  password: "Enter Password",
  wrongPassword: "Invalid Password",
  showPassword: "Show password",
};

export type ViewerTexts = Readonly<typeof englishTexts>;

/**
 * Without a provider around them, components get the English texts.
 */
export const TextsContext = createContext<ViewerTexts>(englishTexts);

export function useTexts(): ViewerTexts {
  return useContext(TextsContext);
}
