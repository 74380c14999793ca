import type { PdfRectangle } from "@paperlon/engine";

/** What is selected of one line of text. */
export interface PdfTextLine {
  /** In points of the unturned page. */
  readonly bounds: PdfRectangle;
  readonly text: string;
  /** Counts from 1. */
  readonly pageNumber: number;
}
