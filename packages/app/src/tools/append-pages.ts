import type { PdfDocument, PdfPage } from "@paperlon/engine";
import { readCommonFont } from "@paperlon/platform";

/** Copies pages of a document to the end of another one, with what was noted and filled in on them. */
export function appendPages(
  pages: Iterable<PdfPage>,
  source: PdfDocument,
  output: PdfDocument,
): void {
  source.form.fallbackFont = readCommonFont;
  for (const page of pages) page.copyTo(output, { drawAnnotations: true });
}
