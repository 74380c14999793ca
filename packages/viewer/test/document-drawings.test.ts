/*
 * Checks how drawings on a two-page document are changed, previewed, removed and written, without
 * a browser. Before a test runs, a fresh ChangeTracker and a DocumentDrawings that shares it are
 * made, so the steps of one test can't be undone in another. The first tests compare two views of
 * the same drawings: what a page shows, previews included, and what a save would take. The last
 * two put records through writeDrawings into a small file and look for the result in the saved
 * bytes.
 */
import { PdfDocument, PdfTextExtractor } from "@paperlon/engine";
import { beforeEach, expect, test } from "vitest";
import { buildFile } from "../../../tools/testing/build-file.ts";
import { makePicture, makePng } from "../../../tools/testing/make-png.ts";
import { DocumentDrawings, type DrawingRecord } from "../src/drawings/document-drawings.ts";
import { Drawing, type DrawnPicture } from "../src/drawings/drawing.ts";
import { writeDrawings } from "../src/drawings/write-drawings.ts";
import { ChangeTracker } from "../src/history.ts";

/**
 * Its blob is empty, which does as long as a test doesn't write it; the test that saves pictures
 * puts a real PNG in its place.
 */
const logo: DrawnPicture = {
  type: "picture",
  file: new Blob(),
  position: { x: 10, y: 20 },
  width: 30,
  height: 40,
  angle: 0,
  opacity: 1,
};

let history: ChangeTracker;
let drawings: DocumentDrawings;

beforeEach(() => {
  history = new ChangeTracker();
  drawings = new DocumentDrawings(history, 2);
});

const widths = () => drawings.on(1).map(({ look }) => (look as DrawnPicture).width);
const savedWidths = () => drawings.changes.map(({ look }) => (look as DrawnPicture).width);

test("a drag is one step, and nothing before it ends", () => {
  const drawing = new Drawing(1, logo);
  drawings.change(drawing);
  const { state } = history;
  for (const width of [31, 32, 33]) drawings.preview(drawing, { width });
  // The page shows the last preview, 33, while what is to be saved still has 30 and the history's
  // state is the same as before the drag.
  expect([widths(), savedWidths(), history.state]).toEqual([[33], [30], state]);
  // Ends the drag: the previewed width 33 is kept along with the new height, so one undo takes
  // back both.
  drawings.change(drawing, { height: 41 });
  expect([widths(), savedWidths()]).toEqual([[33], [33]]);
  history.undo();
  expect([widths(), drawing.look]).toEqual([[30], logo]);
  history.undo();
  expect([widths(), savedWidths(), history.canUndo]).toEqual([[], [], false]);
  history.redo();
  history.redo();
  expect(drawing.look).toEqual({ ...logo, width: 33, height: 41 });
});

test("a drag that is given up or comes back leaves no step", () => {
  const drawing = new Drawing(1, logo);
  drawings.preview(drawing, { width: 31 });
  expect(widths()).toEqual([31]);
  drawings.preview(drawing);
  expect([widths(), history.canUndo]).toEqual([[], false]);
  drawings.change(drawing, { width: 30 });
  const { state } = history;
  drawings.preview(drawing, { position: { x: 90, y: 90 } });
  // Back at the first position, though as a new object: a comparison by identity would take this
  // for a change.
  drawings.preview(drawing, { position: { x: 10, y: 20 } });
  drawings.change(drawing);
  expect(history.state).toBe(state);
});

test("what is removed comes back to where it lay between others", () => {
  // The widths 1, 2 and 3 serve as names, so the arrays show the order.
  const [first, second, third] = [1, 2, 3].map((width) => new Drawing(1, { ...logo, width }));
  for (const drawing of [first, second, third]) drawings.change(drawing);
  drawings.remove(second);
  expect([widths(), savedWidths()]).toEqual([
    [1, 3],
    [1, 3],
  ]);
  history.undo();
  expect([widths(), savedWidths()]).toEqual([
    [1, 2, 3],
    [1, 2, 3],
  ]);
});

test("ignores what would fail every save, and what lies in another document", () => {
  drawings.change(new Drawing(3, logo));
  drawings.change(new Drawing(1, { ...logo, position: { x: Number.NaN, y: 0 } }));
  drawings.change(
    new Drawing(1, {
      type: "stroke",
      path: "M1 NaNL2 2",
      lineWidth: 1,
      color: "#000000",
      opacity: 1,
    }),
  );
  // The drawing belongs to another document with a history of its own, so the change to 50 has to
  // leave it at 30.
  const other = new Drawing(1, logo);
  new DocumentDrawings(new ChangeTracker(), 2).change(other);
  drawings.change(other, { width: 50 });
  expect([drawings.changes, history.canUndo]).toEqual([[], false]);
  expect(other.look.width).toBe(30);
});

const page = "<</Type/Page/Parent 2 0 R/MediaBox[0 0 300 400]>>";
const file = buildFile([
  "<</Type/Catalog/Pages 2 0 R>>",
  "<</Type/Pages/Kids[3 0 R 4 0 R]/Count 2>>",
  page,
  page,
]);

async function write(drawings: readonly DrawingRecord[]) {
  const document = new PdfDocument({ inputBytes: file });
  await writeDrawings(document, drawings);
  const inputBytes = document.saveSync();
  return { text: new TextDecoder("latin1").decode(inputBytes), inputBytes };
}

test("a picture that is used twice is in the file once", async () => {
  const png = makePng(makePicture(2, 8)) as Uint8Array<ArrayBuffer>;
  // Three blobs with equal bytes, spread over both pages: the one image in the file can't come
  // from comparing the objects.
  for (const pageNumber of [1, 2, 2]) {
    drawings.change(new Drawing(pageNumber, { ...logo, file: new Blob([png]) }));
  }
  const { text } = await write(drawings.changes);
  expect(text.match(/\/Subtype \/Image/g)).toHaveLength(1);
});

test("plain English needs no font in the file, and is found there", async () => {
  const lines = ["Sphinx of", "black quartz"].map((text, index) => {
    return { text, parts: [], x: 0, y: 20 * (index + 1), width: 100 };
  });
  const look = {
    type: "text",
    text: "Sphinx of black quartz",
    font: "timesRoman",
    fontSize: 20,
    color: "#000000",
    alignment: "left",
    position: { x: 50, y: 50 },
    angle: -40,
    opacity: 0.5,
    ...{ lines, width: 100, height: 40 },
  } as const;
  const { text, inputBytes } = await write([{ pageNumber: 1, look }]);
  expect(text).toContain("/BaseFont /Times-Roman");
  expect(text).not.toContain("/FontFile");
  const extractor = new PdfTextExtractor(new PdfDocument({ inputBytes }));
  // The words cross the break between the two lines and begin with a small letter, so the search
  // has to join lines and overlook case.
  expect(extractor.findText(["sphinx of black"])).toHaveLength(1);
});
