/*
 * Checks that the limit on drawn bytes holds for all annotations of a page together. It lowers
 * that limit, builds a page with a given number of equal cloudy polygons and asks for their
 * overlay.
 */
import { expect, test, vi } from "vitest";
import { buildFile } from "../../../../tools/testing/build-file.ts";
import { PdfDocument } from "../../src/document/pdf-document.ts";
import { PdfArgumentError } from "../../src/errors.ts";
import { createAnnotationOverlay } from "../../src/forms/annotation-overlay.ts";

// Vitest lifts this above the imports, so the engine sees the lower limit from the start. All
// other limits keep their values.
vi.mock("../../src/limits.ts", async (importOriginal) => ({
  ...(await importOriginal<object>()),
  maxDrawnBytes: 100_000,
}));

test("drawing annotations fails where they are too much for one page, and leaves none out", () => {
  const cloud = "/Subtype/Polygon/Vertices[0 0 900 0 900 900]/BE<</S/C/I 1>>/Rect[0 0 9 9]";
  const draw = (count: number) => {
    // Objects 1 to 3 are the catalog, the page tree and the page, so the annotations begin at 4.
    const references = Array.from({ length: count }, (_, index) => `${index + 4} 0 R`);
    const inputBytes = buildFile([
      "<</Type/Catalog/Pages 2 0 R>>",
      "<</Type/Pages/Kids[3 0 R]>>",
      `<</Type/Page/Annots[${references.join(" ")}]>>`,
      ...references.map(() => `<<${cloud}>>`),
    ]);
    return createAnnotationOverlay(new PdfDocument({ inputBytes }).pages.at(0));
  };
  expect(draw(1)?.getDictionary("Resources")?.getDictionary("XObject")?.count).toBe(1);
  expect(() => draw(50)).toThrow(PdfArgumentError);
});
