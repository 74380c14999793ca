/*
 * Checks drawing on pages and their layers by saving the document and reading the colour of single
 * points from a rendering. The shared source is deliberately awkward: its two pages use the same
 * content array, and that content leaves the graphics state changed. Marks are small squares
 * placed from the top left of what a page shows, so a point tells whether position, clip, layer
 * and order came out right. One test also reads a layer's operators to see that they are balanced.
 */
import { expect, test } from "vitest";
import { buildFile, stream } from "../../../../tools/testing/build-file.ts";
import { findFaults } from "../../../../tools/testing/qpdf.ts";
import { RenderedFile } from "../../../../tools/testing/renderer.ts";
import { latin1Bytes, latin1Text } from "../../src/bytes.ts";
import { ContentReader } from "../../src/content/content-reader.ts";
import { PdfDocument } from "../../src/document/pdf-document.ts";
import { PdfRectangle, PdfSize } from "../../src/geometry.ts";
import { PdfSolidBrush } from "../../src/graphics/pdf-brush.ts";
import { PdfColor } from "../../src/graphics/pdf-color.ts";
import type { PdfGraphics } from "../../src/graphics/pdf-graphics.ts";
import type { PdfPageLayer } from "../../src/pages/pdf-page-layer.ts";
import { PdfPageSettings } from "../../src/pages/pdf-page-settings.ts";

// Two pages that share their content, which restores more than it saved and leaves everything scaled and green.
const buildSource = (end = "") =>
  buildFile([
    "<</Type/Catalog/Pages 2 0 R>>",
    "<</Type/Pages/Kids[3 0 R 4 0 R]/Count 2/MediaBox[0 0 200 300]/Resources<<>>>>",
    "<</Type/Page/Parent 2 0 R/Contents 5 0 R/CropBox[20 30 120 180]>>",
    "<</Type/Page/Parent 2 0 R/Contents 5 0 R>>",
    "[6 0 R]",
    stream("", `Q 3 0 0 3 5 5 cm 0 1 0 rg 20 20 5 5 re f${end}`),
  ]);
/**
 * The crop box makes the first page 100 by 150, while the second shows its full 200 by 300. Scaled
 * by 3 and moved by 5, the green square covers 65 to 80 in both directions, counted from the
 * bottom left.
 */
const source = buildSource();

const red = new PdfSolidBrush(new PdfColor(255, 0, 0));
const blue = new PdfSolidBrush(new PdfColor(0, 0, 255));
const mark = (graphics: PdfGraphics, x: number, y: number, brush = red) =>
  graphics.drawRectangle(new PdfRectangle(x, y, 10, 10), { brush });

/** The colour at a point of a saved page, y growing down. */
function colorAt(file: Uint8Array, page: number, x: number, y: number): string {
  const rendered = new RenderedFile(file);
  const { width, pixels } = rendered.render(page);
  rendered.close();
  // A pixel takes four bytes, of which the first three are compared. A colour without a name in
  // the table comes back as its bits, black as "000".
  const at = 4 * (y * width + x);
  const color = [...pixels.subarray(at, at + 3)].map((value) => (value > 127 ? 1 : 0)).join("");
  return { "001": "red", "010": "green", "100": "blue", "111": "white" }[color] ?? color;
}

test("drawing starts at the top left of what a page shows, and stays on that page", () => {
  const document = new PdfDocument({ inputBytes: source });
  const { graphics } = document.pages.at(0);
  mark(graphics, 0, 0);
  // This restore has no matching save. It must not undo the set-up that puts the origin at the top
  // left, on which the blue mark after the first save depends.
  graphics.restore();
  const first = document.saveSync();
  mark(graphics, 20, 0, blue);
  const second = document.saveSync();

  for (const file of [first, second]) {
    expect(findFaults(file)).toBe("");
    expect(colorAt(file, 0, 5, 5)).toBe("red");
    // Seen from the crop box's top left, the green square spans 45 to 60 across and 100 to 115
    // down.
    expect(colorAt(file, 0, 50, 110)).toBe("green");
    // This is the spot on the second page that matches the red mark: 20 + 5 across and 300 - 180 +
    // 5 down. Red here would mean that the drawing had gone into the content array both pages
    // share.
    expect(colorAt(file, 1, 25, 125)).toBe("white");
    expect(colorAt(file, 1, 70, 230)).toBe("green");
  }
  expect(colorAt(first, 0, 25, 5)).toBe("white");
  expect(colorAt(second, 0, 25, 5)).toBe("blue");
});

test("content that can't be decoded is no obstacle to drawing", () => {
  // The source has a single stream, so it is this one that gets a filter nobody knows.
  const unreadable = latin1Text(source).replace("/Length", "/Filter/Unknown/Length");
  const document = new PdfDocument({ inputBytes: latin1Bytes(unreadable) });
  mark(document.pages.at(0).graphics, 0, 0);
  expect(colorAt(document.saveSync(), 0, 5, 5)).toBe("red");
});

// Each ending leaves something open that would take in the operators after it: a string, an array,
// a property list, a comment or an image. The image promises 60 × 60 = 3600 bytes and has one, so
// a reader going by size would skip the mark.
test.each([
  " BT (a(b)",
  " BT [(a) 3 <4",
  " /Span <</ActualText (a",
  " % a",
  " BI/W 60/H 60/BPC 8/CS/G ID x",
])("content that breaks off in %j swallows nothing that is drawn on it", (end) => {
  const document = new PdfDocument({ inputBytes: buildSource(end) });
  mark(document.pages.at(0).graphics, 0, 0);
  expect(colorAt(document.saveSync(), 0, 5, 5)).toBe("red");
});

test("content whose streams part a list stays sound when it is drawn on", () => {
  const file = buildFile([
    "<</Type/Catalog/Pages 2 0 R>>",
    "<</Type/Pages/Kids[3 0 R]/Count 1/MediaBox[0 0 200 300]/Resources<<>>>>",
    "<</Type/Page/Parent 2 0 R/Contents[4 0 R 5 0 R]>>",
    stream("", "[3"),
    stream("", "1] 0 d"),
  ]);
  const document = new PdfDocument({ inputBytes: file });
  mark(document.pages.at(0).graphics, 0, 0);
  expect(findFaults(document.saveSync())).toBe("");
});

test("a save leaves the surface as it was", () => {
  const document = new PdfDocument({ inputBytes: source });
  const { graphics } = document.pages.at(0);
  const state = graphics.save();
  graphics.translateTransform(30, 0);
  graphics.setClip(new PdfRectangle(0, 0, 5, 5));
  mark(graphics, 0, 0);
  document.saveSync();
  mark(graphics, 0, 0, blue);
  graphics.restore(state);
  mark(graphics, 0, 0);
  const file = document.saveSync();
  // The shifted, clipped square covers 30 to 35, so blue at 32 and white at 37 show that both the
  // shift and the clip outlasted the save. Red at 2 shows that the state saved before it can still
  // be restored.
  expect([2, 32, 37].map((x) => colorAt(file, 0, x, 2))).toEqual(["red", "blue", "white"]);
});

test.each([
  ["rotateAngle0", 200, 300],
  ["rotateAngle90", 300, 200],
  ["rotateAngle180", 200, 300],
  ["rotateAngle270", 300, 200],
] as const)("a new page of %s is drawn on upright, inside its margins", (angle, width, height) => {
  const settings = new PdfPageSettings(new PdfSize(200, 300));
  settings.setMargins(20);
  settings.rotate = angle;
  const document = new PdfDocument();
  const page = document.pages.add(settings);
  const { graphics } = page;
  expect(graphics.clientSize).toEqual(new PdfSize(width - 40, height - 40));
  expect(page.clientSize).toEqual(graphics.clientSize);
  mark(graphics, 0, 0);
  // Counted with the margin of 20, this square runs from 25 to 15 before the edge. The page is
  // clipped at 20, so it shows at 23 before the edge and is cut off at 18.
  mark(graphics, width - 45, height - 45, blue);
  const file = document.saveSync();
  expect(new RenderedFile(file).pageSize(0)).toEqual([width, height]);
  expect(colorAt(file, 0, 25, 25)).toBe("red");
  expect(colorAt(file, 0, width - 23, height - 23)).toBe("blue");
  expect(colorAt(file, 0, width - 18, height - 18)).toBe("white");
});

test.each(["before anything is drawn", "between drawings"])(
  "a layer named %s can be hidden, and is found again",
  (time) => {
    const document = new PdfDocument({ inputBytes: source });
    const layer = document.pages.at(0).layers.add();
    // In this case the layer already has content when it gets its name, and that content has to be
    // hidden along with the rest.
    if (time === "between drawings") mark(layer.graphics, 0, 0);
    layer.name = "Notes";
    layer.visible = false;
    mark(layer.graphics, 0, 0);
    const hidden = document.saveSync();
    expect(colorAt(hidden, 0, 5, 5)).toBe("white");

    const again = new PdfDocument({ inputBytes: hidden });
    const [found] = again.pages.at(0).layers;
    expect([found.name, found.visible]).toEqual(["Notes", false]);
    found.visible = true;
    mark(found.graphics, 20, 0, blue);
    const shown = again.saveSync();
    expect(findFaults(shown)).toBe("");
    // The red mark was in the hidden file all along and appears once the layer is visible again.
    expect(colorAt(shown, 0, 5, 5)).toBe("red");
    expect(colorAt(shown, 0, 25, 5)).toBe("blue");
  },
);

test("a layer that is hidden, and left in another state, ends before the next one", () => {
  const document = new PdfDocument({ inputBytes: source });
  const page = document.pages.at(0);
  const [notes, above] = [page.layers.add(), page.layers.add()];
  notes.name = "Notes";
  notes.visible = false;
  // The save and the shift are left open on purpose. If they reached the next layer, its blue
  // square would appear 30 further right, and if the hiding did, it would not appear at all.
  notes.graphics.save();
  notes.graphics.translateTransform(30, 0);
  // The second round draws on both layers after they have been saved once, so closing a layer for
  // a file must not close its surface.
  for (const x of [0, 20]) {
    mark(notes.graphics, x, 0);
    mark(above.graphics, x, 0, blue);
    const file = document.saveSync();
    expect([x + 5, x + 35].map((at) => colorAt(file, 0, at, 5))).toEqual(["blue", "white"]);
    expect(openAtTheEnd(notes)).toEqual([]);
  }
});

/** The operators of a layer that nothing ends, or that something else ends first. */
function openAtTheEnd({ element }: PdfPageLayer): string[] {
  const reader = new ContentReader(element.getReadableData());
  const open: string[] = [];
  for (let operator = reader.next(); operator !== undefined; operator = reader.next()) {
    if (operator === "q" || operator === "BDC") open.push(operator);
    const beginning = { Q: "q", EMC: "BDC" }[operator];
    // Operators that end nothing give undefined and are passed over. An end with nothing open
    // fails too, because pop then returns undefined.
    if (beginning && open.pop() !== beginning) return [operator];
  }
  return open;
}

test("a copied page is drawn on the way it is seen", () => {
  const turned = new PdfDocument({ inputBytes: source });
  turned.pages.at(0).element.setNumber("Rotate", 90);
  const document = new PdfDocument();
  mark(turned.pages.at(0).copyTo(document).graphics, 0, 0);
  const file = document.saveSync();
  // The crop box of 100 by 150 is seen on its side. The mark has to appear at the top left of that
  // view, not of the unturned page.
  expect(new RenderedFile(file).pageSize(0)).toEqual([150, 100]);
  expect(colorAt(file, 0, 5, 5)).toBe("red");
});
