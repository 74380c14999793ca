import { expect, test, vi } from "vitest";
import { buildFile } from "../../../../tools/testing/build-file.ts";
import { createAnnotationOverlay } from "../../src/annotations/annotation-overlay.ts";
import { PdfDocument } from "../../src/document/pdf-document.ts";

vi.mock("../../src/limits.ts", async (importOriginal) => ({
  ...(await importOriginal<object>()),
  maxDrawnBytes: 100_000,
}));

test("annotations are drawn until they are too much for one page", () => {
  const cloud = "/Subtype/Polygon/Vertices[0 0 900 0 900 900]/BE<</S/C/I 1>>/Rect[0 0 9 9]";
  const references = Array.from({ length: 50 }, (_, index) => `${index + 4} 0 R`);
  const inputBytes = buildFile([
    "<</Type/Catalog/Pages 2 0 R>>",
    "<</Type/Pages/Kids[3 0 R]>>",
    `<</Type/Page/Annots[${references.join(" ")}]>>`,
    ...references.map(() => `<<${cloud}>>`),
  ]);
  const overlay = createAnnotationOverlay(new PdfDocument({ inputBytes }).pages.at(0));
  const drawn = overlay?.getDictionary("Resources")?.getDictionary("XObject")?.count ?? 0;
  expect([drawn > 0, drawn < 20]).toEqual([true, true]);
});
