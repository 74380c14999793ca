/*
 * Times reading the text of a generated document page by page, with our extractor and with PDFium.
 * Both sides open the file anew in each run and release it at the end, so loading counts as well.
 */
import { PdfDocument } from "../../packages/engine/src/document/pdf-document.ts";
import { PdfTextExtractor } from "../../packages/engine/src/text/pdf-text-extractor.ts";
import { RenderedFile } from "../testing/renderer.ts";
import type { Benchmark } from "./compare.ts";
import { makeFile } from "./merging.ts";

/**
 * Indexes from 0 to 99. The length also sets how many pages the file gets, so no index points past
 * its end.
 */
const pages = Array.from({ length: 100 }, (_, index) => index);

export const text: Benchmark[] = [
  {
    name: `text of ${pages.length} pages`,
    prepare() {
      const file = makeFile(pages.length);
      return {
        rival: "PDFium",
        ours: () => readText(file),
        theirs: () => readTextWithRenderer(file),
      };
    },
  },
];

function readText(inputBytes: Uint8Array): string[] {
  const document = new PdfDocument({ inputBytes });
  const extractor = new PdfTextExtractor(document);
  const texts = pages.map((page) => extractor.extractText(page));
  document.dispose();
  return texts;
}

function readTextWithRenderer(file: Uint8Array): string[] {
  const rendered = new RenderedFile(file);
  const texts = pages.map((page) => rendered.text(page));
  rendered.close();
  return texts;
}
