import { expect, test } from "vitest";
import { buildFile, stream } from "../../../../tools/testing/build-file.ts";
import { startPdfium } from "../../../../tools/testing/renderer.ts";
import { PageRenderer } from "../../src/renderer/page-renderer.ts";

const renderer = new PageRenderer(await startPdfium(), (pixels, width, height) => {
  return { width, height, pixels: pixels.slice() };
});

/** One page whose left half is red and whose right half is blue. */
function makeFile(pageEntries: string): Uint8Array<ArrayBuffer> {
  const content = "1 0 0 rg 0 0 100 100 re f 0 0 1 rg 100 0 100 100 re f";
  const file = buildFile([
    "<</Type/Catalog/Pages 2 0 R>>",
    "<</Type/Pages/Kids[3 0 R]/Count 1>>",
    `<</Type/Page/Parent 2 0 R/Contents 4 0 R${pageEntries}>>`,
    stream("", content),
  ]);
  return file as Uint8Array<ArrayBuffer>;
}

function open(documentID: string, pageEntries: string): void {
  renderer.initializePdfRenderer({ documentBytes: makeFile(pageEntries), documentID });
}

const red = [255, 0, 0, 255];
const blue = [0, 0, 255, 255];

test.each([
  { what: "as it is", entries: "/MediaBox [0 0 200 100]", size: [200, 100], corners: [red, blue] },
  {
    what: "with an origin of its own",
    entries: "/MediaBox [50 0 150 100]",
    size: [100, 100],
    corners: [red, blue],
  },
  {
    what: "cropped",
    entries: "/MediaBox [0 0 200 100] /CropBox [110 0 200 100]",
    size: [90, 100],
    corners: [blue, blue],
  },
  {
    what: "turned",
    entries: "/MediaBox [0 0 200 100] /Rotate 180",
    size: [200, 100],
    corners: [blue, red],
  },
  {
    what: "whole where the crop box lies beside it",
    entries: "/MediaBox [0 0 200 100] /CropBox [300 300 400 400]",
    size: [200, 100],
    corners: [red, blue],
  },
])("shows a page $what", async ({ what, entries, size, corners }) => {
  open(what, entries);
  expect([renderer.getPagesWidth(what), renderer.getPagesHeight(what)].flat()).toEqual(size);
  const [width, height] = size;
  const { pixels } = await renderer.getPage({ index: 1, width, height, documentID: what });
  const row = pixels.subarray(0, 4 * width);
  expect([row.slice(0, 4), row.slice(-4)].map((pixel) => [...pixel])).toEqual(corners);
  renderer.closeDocument(what);
  expect(() => renderer.getPagesWidth(what)).toThrow("does not know");
});

test("cuts a tile out of the page at its scale", async () => {
  const documentID = "tile";
  open(documentID, "/MediaBox [0 0 200 100]");
  const whole = await renderer.getPage({ index: 1, width: 500, height: 250, documentID });
  const request = { pageNumber: 1, scale: 2.5, x: 90, y: 20, width: 60.99, height: 10 };
  const tile = await renderer.getTileImage({ ...request, documentID });
  expect([tile.width, tile.height]).toEqual([60, 10]);
  const row = 4 * (500 * 50 + 225);
  expect(tile.pixels.subarray(0, 240)).toEqual(whole.pixels.subarray(row, row + 240));
  renderer.closeDocument(documentID);
});
