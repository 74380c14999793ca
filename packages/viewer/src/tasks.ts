import { readAnnotations } from "./annotations/file-annotations.ts";
import { readBookmarks } from "./bookmarks/read-bookmarks.ts";
import { heldDocument, holdDocument } from "./document/held-document.ts";
import { readFields } from "./forms/read-fields.ts";
import { readLinks } from "./links/read-links.ts";
import { saveFile, saveHeldDocument } from "./save-document.ts";
import { findText } from "./text/find-text.ts";
import { readGlyphs } from "./text/read-glyphs.ts";

export { findLines, keepDirection, runsLeft } from "./break-lines.ts";
export { type DocumentFile, readDocument } from "./document/held-document.ts";
export { readBitmap } from "./drawings/read-bitmap.ts";

/**
 * What the viewer has done off the page's thread: the application's script for tasks serves it. A
 * document's worker is first given its document, and then asked about that. It answers in plain
 * records, page by page.
 */
export const viewerTasks = {
  holdDocument,

  getRotation(pageNumber: number) {
    return heldDocument().pages.at(pageNumber - 1).rotation;
  },

  findText,
  readGlyphs,
  readLinks,
  readBookmarks,

  readAnnotations(pageNumber: number) {
    return readAnnotations(heldDocument(), pageNumber);
  },

  getFields() {
    return readFields(heldDocument());
  },

  saveFile,
  saveHeldDocument,
};

export type ViewerTasks = typeof viewerTasks;
