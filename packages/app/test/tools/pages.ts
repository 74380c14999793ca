import { expect } from "vitest";
import { buildFile, stream } from "../../../../tools/testing/build-file.ts";
import { findFaults, runQpdf } from "../../../../tools/testing/qpdf.ts";
import { difference, RenderedFile } from "../../../../tools/testing/renderer.ts";

/** A file with a page for each of the given entries. */
function makeFile(text: string, pages: readonly string[]): Uint8Array {
  const kids = pages.map((_, index) => `${5 + index} 0 R`).join(" ");
  return buildFile([
    "<</Type/Catalog/Pages 2 0 R>>",
    `<</Type/Pages/Count ${pages.length}/Kids[${kids}]/MediaBox[0 0 200 300]` +
      "/Resources<</Font<</F1 3 0 R>>>>>>",
    "<</Type/Font/Subtype/Type1/BaseFont/Helvetica>>",
    stream("", `1 0 0 rg 0 0 60 40 re f 0 g BT /F1 24 Tf 70 120 Td (${text}) Tj ET`),
    ...pages.map((entries) => `<</Type/Page/Parent 2 0 R/Contents 4 0 R${entries}>>`),
  ]);
}

const highlight =
  "/Annots[<</Type/Annot/Subtype/Highlight/Rect[60 100 160 150]/C[1 1 0]" +
  "/QuadPoints[60 150 160 150 60 100 160 100]>>]";
/** A page with a mark on it, one that is turned, and one that is cut. */
export const marked = makeFile("Marked", [highlight, "/Rotate 90", "/CropBox[30 20 170 250]"]);
export const wide = makeFile("Wide", ["/MediaBox[0 0 300 200]"]);
export const locked = runQpdf(makeFile("Locked", [""]), [
  "--encrypt",
  "secret",
  "own",
  "256",
  "--",
]);

/** Expects a sound file whose pages look like those of others. */
export function expectPages(
  file: Uint8Array,
  expected: readonly (readonly [file: RenderedFile, page: number])[],
): void {
  expect(findFaults(file)).toBe("");
  const actual = new RenderedFile(file);
  expect(actual.pageCount).toBe(expected.length);
  for (const [index, [source, page]] of expected.entries()) {
    expect(actual.pageSize(index)).toEqual(source.pageSize(page));
    expect(difference(source.render(page, 1, true), actual.render(index))).toBe(0);
  }
}
