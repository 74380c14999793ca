export type { Annotation } from "./annotations/annotation.ts";
export { StickyNoteAnnotation } from "./annotations/sticky-note-annotation.ts";
export { TextMarkupAnnotation } from "./annotations/text-markup-annotation.ts";
export { CvPdfViewer, type CvPdfViewerProps } from "./cv-pdf-viewer.tsx";
export { PointsBox } from "./document/page-layer.tsx";
export type { PdfPageChangedDetails } from "./document-view.ts";
export {
  Drawing,
  type DrawingLook,
  type DrawnPicture,
  type DrawnStroke,
  type DrawnText,
} from "./drawings/drawing.ts";
export { measureDrawing } from "./drawings/text-layout.ts";
export { UndoHistoryController } from "./history.ts";
export type { PageGeometry } from "./layout/page-geometry.ts";
export type { ColumnPadding } from "./layout/page-layout.ts";
export type { PdfTextLine } from "./layout/pdf-text-line.ts";
export type { PdfDocumentLoadFailedDetails } from "./loading/load-failure.ts";
export { type OpenDocument, openDocument } from "./open-document.ts";
export type { PageBuilder } from "./pages/pdf-page-view.tsx";
export { PdfViewerController } from "./pdf-viewer-controller.ts";
export type { PointerOwner } from "./pointer-claim.ts";
export { readPageNumber } from "./scrolling/read-page-number.ts";
export { PdfTextSearchResult } from "./text/pdf-text-search-result.ts";
export type { PdfTextSelectionChangedDetails } from "./text/report-selection.ts";
export { useLocate, usePointerClaim } from "./viewer-context.ts";
export type { ViewerTexts } from "./viewer-texts.ts";
