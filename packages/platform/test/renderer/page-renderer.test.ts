/*
 * Runs the page renderer on PDFium with documents made here, and compares pixels to check page
 * boxes, tiles, annotations and fonts. All tests share one renderer, so each closes the documents
 * it opened. Its `makePicture` hands back the bare pixels, four bytes each in the order red,
 * green, blue and alpha, and the tests read colours straight from them.
 */
import { readFileSync } from "node:fs";
import { expect, test, vi } from "vitest";
import { buildFile, stream } from "../../../../tools/testing/build-file.ts";
import { startPdfium } from "../../../../tools/testing/renderer.ts";
import { findFont } from "../../src/fonts/host.ts";
import type { FontLanguage } from "../../src/fonts/messages.ts";
import { PageRenderer } from "../../src/renderer/page-renderer.ts";
import { makeForeignText } from "./fonts.ts";

/**
 * Wrapped in a mock so that the last test can see which languages were asked for, and how often.
 */
const readFont = vi.fn((language: FontLanguage) => readFileSync(findFont(language)));
const renderer = new PageRenderer(await startPdfium(), {
  readFont,
  // `slice` makes a copy, which stays as it is whatever happens to `data` later.
  makePicture: ({ data, width, height }) => ({ width, height, pixels: data.slice() }),
  encode: async () => new Blob(),
});

/** One page whose left half is red and whose right half is blue. */
function makeFile(pageEntries: string): Uint8Array<ArrayBuffer> {
  // The drawing covers 200 x 100 points whatever the page's boxes say, so the boxes alone decide
  // what shows. A page from 50 to 150 has 50 points of each colour.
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

// `corners` are the first and last pixel of the top row. A crop box from 110 to 200 leaves 90
// points, all of them blue; half a turn swaps the colours; and a crop box that doesn't meet the
// media box is passed over.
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
  // Closing must make the renderer forget the ID, or the document would still have a width.
  expect(() => renderer.getPagesWidth(what)).toThrow("does not know");
});

test("cuts a tile out of the page at its scale", async () => {
  const documentID = "tile";
  open(documentID, "/MediaBox [0 0 200 100]");
  // The whole page at the tile's scale: 200 x 100 points times 2.5 are 500 x 250 pixels.
  const whole = await renderer.getPage({ index: 1, width: 500, height: 250, documentID });
  // `x` and `y` are in points, `width` and `height` in pixels. The fraction of 60.99 is cut off,
  // not rounded, so the tile is 60 pixels wide.
  const request = { pageNumber: 1, scale: 2.5, x: 90, y: 20, width: 60.99, height: 10 };
  const tile = await renderer.getTileImage({ ...request, documentID });
  expect([tile.width, tile.height]).toEqual([60, 10]);
  // The tile starts at pixel 90 * 2.5 = 225 of row 20 * 2.5 = 50. Its 60 pixels take 240 bytes and
  // cross from red to blue at pixel 250, so a shift to either side would show.
  const row = 4 * (500 * 50 + 225);
  expect(tile.pixels.subarray(0, 240)).toEqual(whole.pixels.subarray(row, row + 240));
  renderer.closeDocument(documentID);
});

test("shows notes, filled-in fields and signatures, unless they are hidden", () => {
  const documentID = "fields";
  const look = (color: string) =>
    stream("/Subtype/Form/BBox[0 0 10 10]", `${color} rg 0 0 10 10 re f`);
  // Puts an annotation 10 points wide at `x`, so that the three lie side by side across the page's
  // 30 points.
  const place = (x: number) => `/Rect[${x} 0 ${x + 10} 10]/F 4`;
  // Objects 4 to 6 are the note, the text field and the signature; 7 to 9 are their looks in red,
  // green and blue.
  const file = buildFile([
    "<</Type/Catalog/Pages 2 0 R/AcroForm<</Fields[5 0 R 6 0 R]>>>>",
    "<</Type/Pages/Kids[3 0 R]/Count 1/MediaBox[0 0 30 10]>>",
    "<</Type/Page/Parent 2 0 R/Annots[4 0 R 5 0 R 6 0 R]>>",
    `<</Type/Annot/Subtype/Square${place(0)}/AP<</N 7 0 R>>>>`,
    `<</Type/Annot/Subtype/Widget/FT/Tx/T(a)/V(b)${place(10)}/AP<</N 8 0 R>>>>`,
    `<</Type/Annot/Subtype/Widget/FT/Sig/T(c)${place(20)}/AP<</N 9 0 R>>>>`,
    look("1 0 0"),
    look("0 1 0"),
    look("0 0 1"),
  ]);
  renderer.initializePdfRenderer({ documentBytes: file as Uint8Array<ArrayBuffer>, documentID });
  // `hidden` counts the page's annotations from zero, in the order of `Annots`. The 7 below
  // matches none and changes nothing.
  const colorsWithout = (...hidden: number[]) => {
    const { pixels } = renderer.getPage({ index: 1, width: 30, height: 10, documentID, hidden });
    // One pixel from the middle of each annotation, without its alpha.
    return [5, 15, 25].map((x) => [...pixels.subarray(4 * x, 4 * x + 3)]);
  };
  const [white, green] = [
    [255, 255, 255],
    [0, 255, 0],
  ];
  const all = [red.slice(0, 3), green, blue.slice(0, 3)];
  expect(colorsWithout()).toEqual(all);
  expect(colorsWithout(0, 2, 7)).toEqual([white, green, white]);
  expect(colorsWithout(1)).toEqual([all[0], white, all[2]]);
  // Asked again with nothing hidden, since hiding must last for one call only.
  expect(colorsWithout()).toEqual(all);
  // Four pixels at scale 2 are two points, so the tile covers 12 to 14 and lies within the green
  // field. It shows that tiles draw fields too.
  const tile = { pageNumber: 1, scale: 2, x: 12, y: 2, width: 4, height: 4, documentID };
  expect([...renderer.getTileImage(tile).pixels.subarray(0, 3)]).toEqual(green);
  renderer.closeDocument(documentID);
});

test.each([
  { ordering: "GB1", encoding: "UniGB-UTF16-H", code: "4E2D", language: "sc" },
  { ordering: "CNS1", encoding: "UniCNS-UTF16-H", code: "4E2D", language: "tc" },
  { ordering: "Japan1", encoding: "UniJIS-UTF16-H", code: "3042", language: "jp" },
  { ordering: "Korea1", encoding: "UniKS-UTF16-H", code: "D55C", language: "kr" },
])(
  "reads the font for $ordering when a text needs it",
  ({ ordering, encoding, code, language }) => {
    // Forgets the calls of earlier cases. The renderer itself isn't new, so every language may
    // appear in one case only.
    readFont.mockClear();
    const documentBytes = makeForeignText(ordering, encoding, code) as Uint8Array<ArrayBuffer>;
    // Two documents need the same font, but a single read is expected below: the font must outlast
    // the document that first asked for it.
    for (const documentID of ["first", "second"]) {
      renderer.initializePdfRenderer({ documentBytes, documentID });
      const { pixels } = renderer.getPage({ index: 1, width: 100, height: 100, documentID });
      // Alpha is 255 and white is too, so only the character's dark pixels count, a black one
      // three times.
      expect(pixels.filter((value) => value < 100).length).toBeGreaterThan(500);
      renderer.closeDocument(documentID);
    }
    expect(readFont.mock.calls).toEqual([[language]]);
  },
);
