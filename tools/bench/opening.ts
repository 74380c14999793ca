/*
 * Measures how fast the sample documents can be opened from bytes and their page sizes read, by
 * our engine and by PDFium. The samples are made and saved once in prepare(), so that work isn't
 * timed.
 */
import { PdfDocument } from "../../packages/engine/src/document/pdf-document.ts";
import { listSamples } from "../samples/index.ts";
import { RenderedFile } from "../testing/renderer.ts";
import type { Benchmark } from "./compare.ts";

export const opening: Benchmark[] = [
  {
    name: "open the samples, count and measure their pages",
    prepare() {
      const files = listSamples(new Date()).map(([, , document]) => document.saveSync());
      return {
        rival: "PDFium",
        ours: () => files.map(measure),
        theirs: () => files.map(measureWithRenderer),
      };
    },
  },
];

function measure(inputBytes: Uint8Array): number[][] {
  const document = new PdfDocument({ inputBytes });
  const sizes = Array.from(document.pages, ({ size }) => [size.width, size.height]);
  // Releasing the document is part of the measured run, as closing is on the other side.
  document.dispose();
  return sizes;
}

function measureWithRenderer(file: Uint8Array): number[][] {
  const rendered = new RenderedFile(file);
  const sizes = Array.from({ length: rendered.pageCount }, (_, page) => rendered.pageSize(page));
  rendered.close();
  return sizes;
}
