import type { PdfDocument, PdfPage } from "@paperlon/engine";
import { letterSources } from "@paperlon/platform";

/** Copies pages of a document to the end of another one, with what was noted and filled in on them. */
export function appendPages(
  pages: Iterable<PdfPage>,
  source: PdfDocument,
  output: PdfDocument,
): void {
  source.fallbackFonts.use(letterSources);
  for (const page of pages) page.copyTo(output, { drawAnnotations: true });
}
