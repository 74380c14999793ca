import { expect, test, vi } from "vitest";
import { buildFile, stream } from "../../../../tools/testing/build-file.ts";
import { PdfDocument } from "../../src/document/pdf-document.ts";
import { PdfArgumentError } from "../../src/errors.ts";

vi.mock("../../src/limits.ts", async (importOriginal) => ({
  ...(await importOriginal<object>()),
  maxContentStreams: 3,
  maxCopiedResources: 1000,
}));

test("drawing on pages that share many names fails before it takes all memory", () => {
  const names = Array.from({ length: 300 }, (_, index) => `/F${index} null`).join("");
  const inputBytes = buildFile([
    "<</Type/Catalog/Pages 2 0 R>>",
    `<</Type/Pages/Kids[3 0 R 4 0 R 5 0 R 6 0 R]/Resources<</Font<<${names}>>>>>>`,
    ...new Array(4).fill("<</Type/Page/Parent 2 0 R>>"),
  ]);
  const { pages } = new PdfDocument({ inputBytes });
  for (const index of [0, 1, 2, 0]) void pages.at(index).helper.resources;
  expect(() => pages.at(3).helper.resources).toThrow(PdfArgumentError);
});

test("a page with too many content streams is neither drawn on nor copied, and keeps them all", () => {
  const open = (count: number) => {
    const contents = `/Contents[${"4 0 R ".repeat(count)}]`;
    const inputBytes = buildFile([
      "<</Type/Catalog/Pages 2 0 R>>",
      "<</Type/Pages/Kids[3 0 R]>>",
      `<</Type/Page/Parent 2 0 R${contents}>>`,
      stream("", "0 0 9 9 re f"),
    ]);
    return new PdfDocument({ inputBytes }).pages.at(0);
  };
  open(3).copyTo(new PdfDocument());
  const page = open(4);
  expect(() => page.copyTo(new PdfDocument())).toThrow(PdfArgumentError);
  expect(() => page.layers.add()).toThrow(PdfArgumentError);
  expect(page.element.getArray("Contents")?.count).toBe(4);
});

test("a page is loaded with no more layers than it can be drawn with", () => {
  const names = Array.from({ length: 1200 }, (_, index) => `/L${index} 4 0 R`).join("");
  const inputBytes = buildFile([
    "<</Type/Catalog/Pages 2 0 R>>",
    `<</Type/Pages/Kids[3 0 R]/Resources<</Properties<<${names}>>>>>>`,
    "<</Type/Page/Parent 2 0 R>>",
    "<</Type/OCG/Name(L)>>",
  ]);
  expect(new PdfDocument({ inputBytes }).pages.at(0).layers.count).toBe(1000);
});
