/*
 * Merges four generated files of 500 pages with our engine and with qpdf, and compares time and
 * output size. Both sides start from the same bytes, so on our side parsing, copying and saving
 * all count. The generator also supplies the file for the text benchmark.
 */
import { deflateSync } from "node:zlib";
import { PdfDocument } from "../../packages/engine/src/document/pdf-document.ts";
import { buildFile, stream } from "../testing/build-file.ts";
import { mergeWithQpdf } from "../testing/qpdf.ts";
import type { Benchmark } from "./compare.ts";

const fileCount = 4;
const pagesPerFile = 500;

export const merging: Benchmark[] = [
  {
    name: `merge ${fileCount * pagesPerFile} pages of ${fileCount} files`,
    prepare() {
      const files = Array.from({ length: fileCount }, (_, index) => makeFile(pagesPerFile, index));
      return {
        rival: "qpdf-wasm",
        ours: () => merge(files),
        theirs: () => mergeWithQpdf(files),
        sizeOf: (result) => (result as Uint8Array).length,
      };
    },
  },
];

function merge(files: readonly Uint8Array[]): Uint8Array {
  const target = new PdfDocument();
  for (const inputBytes of files) {
    const source = new PdfDocument({ inputBytes });
    for (const page of source.pages) page.copyTo(target, { drawAnnotations: true });
    // The source goes before the target is saved, so copied pages must not depend on it by then.
    source.dispose();
  }
  return target.saveSync();
}

/** Pages of text in two fonts, each with a content stream of about 2 KB. */
export function makeFile(pages: number, seed = 0): Uint8Array {
  // Objects 1 to 4 are the catalog, the page tree and the two fonts. Then page and content
  // alternate: three pages are objects 5, 7 and 9, their streams 6, 8 and 10.
  const kids = Array.from({ length: pages }, (_, index) => 5 + 2 * index);
  return buildFile([
    "<</Type/Catalog/Pages 2 0 R>>",
    `<</Type/Pages/Count ${pages}/Kids[${kids.map((n) => `${n} 0 R`).join(" ")}]>>`,
    "<</Type/Font/Subtype/Type1/BaseFont/Helvetica>>",
    "<</Type/Font/Subtype/Type1/BaseFont/Times-Roman>>",
    ...kids.flatMap((number) => [
      `<</Type/Page/Parent 2 0 R/MediaBox[0 0 595 842]/Contents ${number + 1} 0 R` +
        "/Resources<</ProcSet[/PDF/Text]/Font<</F1 3 0 R/F2 4 0 R>>>>>>",
      stream("/Filter/FlateDecode", deflateSync(makeLines(number + seed)).toString("latin1")),
    ]),
  ]);
}

function makeLines(seed: number): string {
  const lines = Array.from({ length: 60 }, (_, line) => {
    // The unsigned shift avoids a minus sign, and base 36 yields just digits and letters, so
    // nothing needs escaping in the PDF string.
    const words = Array.from({ length: 8 }, (_, word) =>
      (Math.imul(seed * 61 + line * 8 + word, 0x9e3779b1) >>> 0).toString(36),
    );
    // Sixty steps of 13 down from 800 end at 20, still on the page.
    return `/F${1 + (line % 2)} 11 Tf 0 -13 Td (${words.join(" ")}) Tj`;
  });
  return `BT 50 800 Td ${lines.join("\n")} ET`;
}
