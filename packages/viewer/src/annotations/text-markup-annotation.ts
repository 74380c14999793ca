/*
 * Makes one annotation out of text lines: each line's bounds become a box, and the first line
 * gives the page, so an empty list throws.
 */
import type { PdfTextMarkupAnnotationType } from "@paperlon/engine";
import type { PdfTextLine } from "../layout/pdf-text-line.ts";
import { Annotation, unsaid } from "./annotation.ts";

export class TextMarkupAnnotation extends Annotation {
  /** Marks lines of one page, one at least. */
  constructor(type: PdfTextMarkupAnnotationType, lines: readonly Omit<PdfTextLine, "text">[]) {
    const boxes = lines.map(({ bounds }) => bounds);
    super(lines[0].pageNumber, { ...unsaid, type, boxes });
  }
}
