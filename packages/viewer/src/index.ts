export {
  type Annotation,
  StickyNoteAnnotation,
  TextMarkupAnnotation,
} from "./annotations/annotation.ts";
export { CvPdfViewer, type CvPdfViewerProps } from "./cv-pdf-viewer.tsx";
export type {
  PdfPageChangedDetails,
  PdfTextSelectionChangedDetails,
} from "./cv-pdf-viewer-state.ts";
export type { PointerOwner } from "./hands.ts";
export { UndoHistoryController } from "./history.ts";
export type { ColumnPadding } from "./layout/page-layout.ts";
export type { PdfTextLine } from "./layout/pdf-text-line.ts";
export type { PdfDocumentLoadFailedDetails } from "./loading/load-failure.ts";
export { type OpenDocument, openDocument } from "./open-document.ts";
export type { PageBuilder } from "./pages/pdf-page-view.tsx";
export { PdfViewerController } from "./pdf-viewer-controller.ts";
export { PdfTextSearchResult } from "./text/pdf-text-search-result.ts";
export { usePointerClaim } from "./viewer-context.ts";
