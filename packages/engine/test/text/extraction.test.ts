/*
 * Checks what PdfTextExtractor makes of whole pages: the text with its order, words and lines, the
 * rectangles of glyphs, and the results of a search. A test writes page content by hand, and open
 * or textOf turns it into a one-page file through buildPage and reads that. Further tests cover
 * damaged streams, huge input, right-to-left and vertical writing, and pages that are cropped or
 * rotated. The rectangles are compared with a renderer's or with numbers that follow from the
 * fonts' widths.
 */
import { expect, onTestFinished, test, vi } from "vitest";
import { buildFile, stream } from "../../../../tools/testing/build-file.ts";
import { makePicture, makePng } from "../../../../tools/testing/make-png.ts";
import { measureProcessor } from "../../../../tools/testing/processor-time.ts";
import { RenderedFile } from "../../../../tools/testing/renderer.ts";
import { latin1Text } from "../../src/bytes.ts";
import { PdfDocument } from "../../src/document/pdf-document.ts";
import { PdfRectangle } from "../../src/geometry.ts";
import { PdfBitmap } from "../../src/graphics/images/pdf-bitmap.ts";
import { PdfStream } from "../../src/primitives/index.ts";
import { PdfTextExtractor } from "../../src/text/pdf-text-extractor.ts";
import type { TextGlyph } from "../../src/text/text-lines.ts";
import { buildPage, type PageParts, toHex } from "./build-page.ts";

function open(content: string, parts?: PageParts): PdfTextExtractor {
  return new PdfTextExtractor(new PdfDocument({ inputBytes: buildPage(content, parts) }));
}

const textOf = (content: string, parts?: PageParts) => open(content, parts).extractText(0);

/** A form in object `number`, with text one line above the page's own. */
const form = (content: string, entries = "") =>
  stream(`/Type/XObject/Subtype/Form/BBox[0 0 300 200]${entries}`, content);
/**
 * buildPage numbers further objects from 5 on, so the first one a test passes is /X and the second
 * is /Y.
 */
const drawing = { resources: "/XObject<</X 5 0 R/Y 6 0 R>>" };

test.each([
  ["every way to show text", "14 TL (a) Tj (b) ' 1 2 (c) \" [(d) 20 (e)] TJ", "a\r\nb\r\ncde"],
  ["moves by TD, T* and TL", "0 -20 TD (a) Tj T* (b) Tj", "a\r\nb"],
  ["a state saved and restored whole", "(a) Tj q /F 3 Tf 0 -50 Td (b) Tj Q (c) Tj", "a\r\nb\r\nc"],
  ["a surplus Q", "Q Q (a) Tj", "a"],
  [
    "an actual text once for its sequence",
    "/S<</ActualText(xyz)>>BDC (a) Tj [(b)(c)] TJ EMC (d) Tj",
    "xyzd",
  ],
  [
    "an actual text with its mark and escapes",
    "/S<</ActualText(\\376\\377\\0\\344)>>BDC (a) Tj EMC",
    "ä",
  ],
  [
    "an actual text within a sequence",
    "/S<</ActualText(a)>>BDC /T BMC (x) Tj EMC (y) Tj EMC (b) Tj",
    "ab",
  ],
  ["more actual text than glyphs", "/S<</ActualText(abc)>>BDC (c) Tj EMC (d) Tj", "abcd"],
  [
    "a word without the places to hyphenate it",
    "(in) Tj /S<</ActualText<FEFF00AD>>>BDC ( ) Tj EMC [278 (to)] TJ",
    "into",
  ],
  ["words around a sign that says nothing", "[(the)-300(\\001)(end)] TJ", "the end"],
  [
    "a widely spaced title",
    "[(T)-400(h)-400(e)-400( )-400(e)-400(n)-400(d)] TJ 0 -20 Td [(1)-400(2)-400(3)] TJ",
    "The end\r\n1 2 3",
  ],
  ["columns with blanks in them", "[(a b)-900(c d)-900(e f)] TJ", "a b c d e f"],
  ["accents painted over letters", "(f\\250) Tj 3.33 0 Td (ur) Tj", "für"],
  ["narrow letters that are shown one by one", "40 Tz (a) Tj (l) Tj (l) Tj", "all"],
  ["letters painted twice for weight", "(Total) Tj 1 0 0 1 20.3 100 Tm (Total) Tj", "Total"],
  [
    "a text with its shadow, in other strings",
    "(T) Tj (h) Tj (e) Tj ( ) Tj (f) Tj (i) Tj (l) Tj (l) Tj 1 0 0 1 20.5 99.5 Tm (The fi) Tj (ll) Tj",
    "The fill",
  ],
  ["a text with its shadow below and beside it", "(Fill) Tj 1 0 0 1 21 99 Tm (Fill) Tj", "Fill"],
  ["a figure and the one that covers it", "(1.23) Tj 1 0 0 1 20 100 Tm (1.53) Tj", "1.23 1.53"],
])("reads %s", (_, content, text) => {
  expect(textOf(`BT /F 12 Tf 20 100 Td ${content} ET`)).toBe(text);
});

test("reads text in a font that comes with other parameters", () => {
  const parts = {
    resources: "/ExtGState<</G<</Font[5 0 R 24]>>>>",
    objects: ["<</Type/Font/Subtype/Type1/BaseFont/Courier>>"],
  };
  // No Tf occurs in the content, so both the font and the size of 24 can come only from the /Font
  // entry of the graphics state.
  const [line] = open("BT /G gs 20 100 Td (ab) Tj ET", parts).extractTextLines(0);
  expect(line).toMatchObject({
    text: "ab",
    wordCollection: [{ fontName: "Courier", fontSize: 24 }],
  });
});

test("an actual text without an end stops with its page", () => {
  // The BDC has no EMC, so the sequence is still open when the content ends.
  const document = new PdfDocument({
    inputBytes: buildPage("BT /F 12 Tf 20 100 Td /S<</ActualText(x)>>BDC (a) Tj"),
  });
  document.pages.at(0).copyTo(document);
  document.pages.add();
  const extractor = new PdfTextExtractor(document);
  // One extractor reads all three pages in turn. The blank third page would show an "x" if the
  // open sequence outlived its page.
  expect([0, 1, 2].map((page) => extractor.extractText(page))).toEqual(["x", "x", ""]);
});

test.each([
  ["ends in an operator", "BT /F 12 Tf 20 120 Td (in the form) Tj"],
  ["leaves its states open", "q q /F 3 Tf BT /F 12 Tf 20 120 Td (in the form) Tj ET"],
  ["restores more than it saved", "Q Q Q BT /F 12 Tf 20 120 Td (in the form) Tj ET"],
  ["draws itself", "BT /F 12 Tf 20 120 Td (in the form) Tj ET /X Do"],
])("reads a form that %s, with the page's fonts", (_, content) => {
  // "before" and "after" share a baseline and the form's text stands 20 points higher, yet the
  // form is expected between them: the lines keep the order of drawing.
  const page = "BT /F 12 Tf 20 100 Td (before) Tj ET /X Do BT 60 100 Td (after) Tj ET";
  const objects = [form(content)];
  // The form has no resources of its own, so /F must be looked up in those of the page. The same
  // lookup finds /X within the form that draws itself, which must end after one reading.
  expect(textOf(page, { ...drawing, objects })).toBe("before\r\nin the form\r\nafter");
});

/**
 * The fault lies in the predictor, as PDF defines only 1, 2 and 10 to 15.
 */
const undecodable = stream(
  "/Subtype/Form/Filter/FlateDecode/DecodeParms<</Predictor 99>>",
  "x\x9cK\x04\0\0b\0b",
);
const cidFont = "/Subtype/Type0/DescendantFonts[<</Subtype/CIDFontType2/CIDToGIDMap 5 0 R>>]";

test.each([
  ["content", "", { entries: "/Contents[5 0 R 4 0 R 5 0 R]" }],
  ["a form", "/X Do", drawing],
  ["a map of characters", "/G 9 Tf (b) Tj", { fonts: "/Subtype/Type1/ToUnicode 5 0 R" }],
  ["a map of codes", "/G 9 Tf (b) Tj", { fonts: `${cidFont}/Encoding 5 0 R` }],
  ["a map of glyphs", "/G 9 Tf (b) Tj", { fonts: `${cidFont}/Encoding/Identity-H` }],
  ["a font program", "/G 9 Tf (b) Tj", { fonts: "/FontDescriptor<</FontFile 5 0 R>>" }],
])("reads the rest of a page where %s can't be decoded", (_, content, parts: PageParts) => {
  // The damaged object 5 hangs on /G or is drawn as /X, while /F stays sound, so that "rest" is
  // readable if the reader goes on after the failure.
  const fonts = `/F<</Subtype/Type1/BaseFont/Helvetica>>/G<<${parts.fonts ?? ""}>>`;
  const page = `BT 20 100 Td ${content} /F 12 Tf 0 -30 Td (rest) Tj ET`;
  // Only the end is compared, since what the damaged part itself yields differs between the cases.
  expect(textOf(page, { ...parts, fonts, objects: [undecodable] })).toMatch(/rest$/);
});

// Each case is small to write but grows when handled naively. The text in /P has 200,000
// characters, so 20,000 letters that each kept a copy would need 4,000,000,000. The single glyph
// with 100,000 letters, shown 20,000 times, would make 2,000,000,000.
test.each([
  ["an endless string", `(${"ab ".repeat(2_000_000)}) Tj`, ""],
  ["an array of strings", `[${"()".repeat(4_000_000)}] TJ`, ""],
  ["an array of strings in a dictionary", `/S<</A[${"()".repeat(4_000_000)}]>>BDC`, ""],
  ["a long text for each of many letters", "/S/P BDC (a) Tj EMC ".repeat(20_000), ""],
  [
    "texts within texts",
    `${"/S/P BDC ".repeat(400)}${"(a) Tj ".repeat(5000)}${"EMC ".repeat(400)}`,
    "",
  ],
  [
    "a glyph with a long text",
    `(${"a".repeat(20_000)}) Tj`,
    `1 beginbfchar <61><${"0061".repeat(100_000)}>`,
  ],
  [
    "many lengths of codes",
    `(${"a".repeat(20_000)}) Tj`,
    `1 begincodespacerange ${"<00><00>".repeat(200_000)}`,
  ],
])("ends soon with %s", (_, content, map) => {
  const font = "<</Subtype/Type0/Encoding 5 0 R/ToUnicode 5 0 R/DescendantFonts[<<>>]>>";
  // Only a case with a map brings a font of its own, which uses object 5 as encoding and as
  // /ToUnicode; the others keep buildPage's Helvetica.
  const extractor = open(`BT /F 1 Tf ${content} ET`, {
    ...(map && { fonts: `/F${font}` }),
    resources: `/Properties<</P<</ActualText(${"a ".repeat(100_000)})>>>>`,
    objects: [stream("", map)],
  });
  // The search is timed along with the reading, because it goes over the same long texts. Building
  // the file stays outside of the measurement.
  const time = measureProcessor(() => {
    extractor.extractText(0);
    extractor.findText(["no"]);
  });
  expect(time).toBeLessThan(10_000);
});

test("reads a form that shows text with the resources of its second page only", () => {
  const page =
    "<</Type/Page/Parent 2 0 R/MediaBox[0 0 300 200]/Contents 5 0 R/Resources<</XObject<<";
  // Objects 3 and 4 are the pages, 5 is their common content, and 6 and 7 are the forms. Form 6
  // draws /Y, a name that only the second page defines.
  const inputBytes = buildFile([
    "<</Type/Catalog/Pages 2 0 R>>",
    "<</Type/Pages/Count 2/Kids[3 0 R 4 0 R]>>",
    `${page}/X 6 0 R>>>>>>`,
    `${page}/X 6 0 R/Y 7 0 R>>>>>>`,
    stream("", "/X Do"),
    form("/Y Do"),
    form("BT /F 9 Tf (a) Tj ET"),
  ]);
  const extractor = new PdfTextExtractor(new PdfDocument({ inputBytes }));
  // The page without /Y is read first with the same extractor, so a form found empty there must
  // not be taken as empty for the next page.
  expect([0, 1].map((index) => extractor.extractText(index))).toEqual(["", "a"]);
});

test("forms that draw each other ten times over end soon", () => {
  // Each form shows one letter and draws the next form ten times. Followed to the end, the last of
  // the 20 would be drawn 10 to the power of 19 times, so reading has to stop at some limit.
  const names = Array.from({ length: 20 }, (_, index) => `/X${index} ${5 + index} 0 R`);
  const objects = names.map((_, index) =>
    form(`BT /F 12 Tf 9 9 Td (a) Tj ET ${`/X${index + 1} Do `.repeat(10)}`),
  );
  const resources = `/XObject<<${names.join("")}>>`;
  const time = measureProcessor(() => textOf("/X0 Do", { resources, objects }));
  expect(time).toBeLessThan(10_000);
});

test("forms are unpacked no more once a page has all that is read of it", () => {
  // The spy sits on the prototype and still calls the real method, so it counts the unpacking of
  // any stream, the page's content included.
  const unpack = vi.spyOn(PdfStream.prototype, "getReadableData");
  // Registered before anything can fail, as a spy left on the prototype would reach into the tests
  // that follow.
  onTestFinished(() => unpack.mockRestore());
  textOf("/X Do ".repeat(50_000), {
    resources: "/XObject<</X 5 0 R>>",
    objects: [stream("/Subtype/Form", "0 0 m")],
  });
  // The form is drawn 50,000 times, so a count below 20,000 proves that reading stopped before the
  // end. The form shows no text, which means that drawings without letters count towards the limit
  // too.
  expect(unpack.mock.calls.length).toBeLessThan(20_000);
});

test("parts lines and words by the size of their letters", () => {
  // Numbers in TJ are thousandths of the font size and move back when positive. At 40 points, -40
  // opens 1.6 points, which is still within a word, and -400 opens 16, which parts two words. The
  // "2" is raised by 3 points and stays in its line, while "x", 9 points lower, begins a new one.
  const [title, ...rest] = open(
    `BT /F 40 Tf 20 150 Td [(K)60(er)-40(ned)-400(T)90(itle)] TJ
    /F 8 Tf 0 -14 Td (small) Tj 30 3 Td (2) Tj 10 -3 Td /F 12 Tf (larger) Tj /F 8 Tf 0 -9 Td (x) Tj ET`,
  ).extractTextLines();
  expect(title.text).toBe("Kerned Title");
  // The blank was never shown as a letter; it comes from the gap and still forms a word of its
  // own.
  expect(title.wordCollection.map(({ text }) => text)).toEqual(["Kerned", " ", "Title"]);
  expect(title.wordCollection[2]).toMatchObject({
    fontSize: 40,
    fontName: "Helvetica",
    fontStyle: ["regular"],
  });
  expect(rest.map(({ text }) => text)).toEqual(["small 2 larger", "x"]);
});

// Glyphs are listed from left to right as painted. Read from the right, a bracket turns into its
// counterpart and "12" keeps its order, which gives "(אב) 12". A bracket with an actual text is
// already in reading order and must not be turned again. In the last case a letter is 7.2 points
// wide, so a step of 14 to the left leaves a gap of 6.8, read as a blank.
test.each([
  ["as it stands", "<0001000200030004000500060007>", "(אב) 12"],
  ["with marks before their letters", "<000500080006>", "אָב"],
  ["with marks behind their letters", "<000500080003000500060008>", "אָב בָ"],
  [
    "with an actual text for its brackets",
    "/S<</ActualText(\\))>>BDC <0004> Tj EMC <00050006> Tj /S<</ActualText(\\()>>BDC <0007>",
    "(אב)",
  ],
  [
    "with an actual text for a mark and its letter",
    "/S<</ActualText<FEFF05D005B8>>>BDC <00080006> Tj EMC <0005>",
    "באָ",
  ],
  ["from the right", "70 0 Td <0006> Tj <0008> Tj -7.2 0 Td <0005> Tj -14 0 Td <0006>", "אָב א"],
])("reads right-to-left text that is shown %s", (_, content, text) => {
  // Code 8, the vowel mark, has no width, so it is painted at the place where the next glyph
  // starts.
  const descendant = "<</DW 600/W[8[0]]>>";
  const found = textOf(`BT /F 12 Tf 20 100 Td ${content} Tj ET`, {
    fonts: `/F<</Subtype/Type0/Encoding/Identity-H/DescendantFonts[${descendant}]/ToUnicode 5 0 R>>`,
    objects: [
      stream(
        "",
        `8 beginbfchar <0001> <0031> <0002> <0032> <0003> <0020> <0004> <0028> <0005> <05D1>
        <0006> <05D0> <0007> <0029> <0008> <05B8>`,
      ),
    ],
  });
  expect(found).toBe(text);
});

test.each([
  ["%10", "خصم", "خصم 10%"],
  ["4321-765", "فاكس", "فاكس 765-4321"],
  ["a (2 B)", "קובץ", "קובץ a (2 B)"],
])("reads %j behind %j, which stands at its right", (left, right, text) => {
  // The file paints from left to right, so the right-to-left word is reversed here to stand as it
  // looks on paper.
  const line = `${left} ${Array.from(right).reverse().join("")}`;
  // The font's codes are UTF-16 units, which lets one font show Latin, Arabic and Hebrew letters
  // alike.
  const content = `BT /F 9 Tf 20 100 Td <${toHex(line)}> Tj ET`;
  expect(textOf(content, { fonts: chinese })).toBe(text);
});

test("reads a line from the right that begins or ends in the writing of its page", () => {
  const cmap = "1 beginbfchar <0001> <05D0>";
  const fonts = `/G<</Subtype/Type0/Encoding/Identity-H/DescendantFonts[<<>>]/ToUnicode 5 0 R>>
    /F<</Subtype/Type1/BaseFont/Helvetica>>`;
  const mixed = "BT /F 9 Tf 20 50 Td (a PDF ) Tj /G 9 Tf <0001> Tj ET";
  const rest = `BT /G 9 Tf 20 100 Td <${"0001".repeat(9)}> Tj ET`;
  const read = (content: string) => textOf(content, { fonts, objects: [stream("", cmap)] });
  const other = "BT /G 9 Tf 20 20 Td <0001> Tj /F 9 Tf ( a PDF) Tj ET";
  expect([mixed, other].map(read)).toEqual(["a PDF א", "א a PDF"]);
  // Nine more Hebrew letters make the page a right-to-left one, and the same two lines are then
  // read from their other end. The tested line is painted first, so it is the first in the result.
  expect([mixed, other].map((line) => read(line + rest).split("\r\n")[0])).toEqual([
    "א a PDF",
    "a PDF א",
  ]);
});

/** What the renderer paints, in the coordinates of a page of 300 by 200 points. */
function paintedBoxes(file: Uint8Array): Map<string, PdfRectangle> {
  // The renderer measures upwards from the bottom of the page and the extractor downwards from the
  // top, hence 200 - top: a letter from 60 to 72 gets y = 128 and a height of 12.
  const rendered = new RenderedFile(file);
  const boxes = rendered
    .characters(0)
    .map(({ character, left, right, bottom, top }): [string, PdfRectangle] => [
      character,
      new PdfRectangle(left, 200 - top, right - left, top - bottom),
    ]);
  rendered.close();
  // A character that occurs twice would keep only its last box, so the text shown has to consist
  // of different ones.
  return new Map(boxes);
}

test.each([
  ["upright", "1 0 0 1 40 60 Tm"],
  ["turned by a quarter", "0 1 -1 0 60 40 Tm"],
  ["slanting and stretched", "150 Tz 0.8 0.3 -0.3 0.8 40 40 Tm"],
  ["made large by its matrix", "/F 1 Tf 20 0 0 20 40 60 Tm"],
  ["spaced, raised and moved", "1 Tc 5 Tw 3 Ts 1 0 0 1 40 60 Tm"],
])("a glyph's rectangle lies on what is painted: %s", (_, operators) => {
  // The cm operator moves everything by 10 and 20, so the upright text begins at (50, 80). A
  // reader that left out the page's matrix would miss the painted letters.
  const file = buildPage(`1 0 0 1 10 20 cm BT /F 16 Tf ${operators} (Hm xk) Tj ET`);
  const painted = paintedBoxes(file);
  const [line] = new PdfTextExtractor(new PdfDocument({ inputBytes: file })).extractTextLines(0);
  const glyphs = line.wordCollection.flatMap((word): readonly TextGlyph[] => word.glyphs);
  expect(glyphs.map(({ text }) => text).join("")).toBe("Hm xk");
  for (const { text, bounds } of glyphs) {
    // A blank paints nothing that a rectangle could be compared with.
    if (text === " ") continue;
    const box = painted.get(text)!;
    const common = bounds.intersection(box);
    // At least nine tenths of the painted box must be covered. Without an overlap there is no
    // number to compare, and the check fails as well.
    expect(common && (common.width * common.height) / (box.width * box.height)).toBeGreaterThan(
      0.9,
    );
    expect(bounds.union(line.bounds).equals(line.bounds)).toBe(true);
  }
});

/**
 * Two-byte Unicode codes in a font without widths, so each letter takes the default of 1000, a
 * full square of the font size.
 */
const chinese =
  "/F<</Subtype/Type0/Encoding/UniGB-UCS2-H/DescendantFonts[<</CIDSystemInfo<</Ordering(GB1)>>>>]>>";

// Places are x, y, width and height, with y counted from the top. A letter missing from the widths
// keeps Helvetica's 5.56 points for its rectangle but doesn't move the text, so "b" and the next
// "a" both start at 57; /MissingWidth 300 moves it by 3. In vertical writing 3 Tc shortens the
// step from 10 to 7, and 400 in the array lengthens it by 4: 80, 91, 98. In the last case, /DW2
// starting with 0 instead of the usual 880 lifts the letters by 8.8 points.
test.each([
  [
    "drawn by the file, upside down",
    `/F<</Subtype/Type3/FontMatrix[.001 0 0 -.001 0 0]/FontBBox[40 200 950 -800]/FirstChar 97
      /Widths[1000]/CharProcs<<>>/Encoding<</Differences[97/a]>>>>`,
    "1 0 0 -1 0 200 cm BT /F 10 Tf 1 0 0 -1 50 80 Tm (aa) Tj ET",
    [
      [50, 72, 10, 10],
      [60, 72, 10, 10],
    ],
  ],
  [
    "that the list of widths leaves out",
    "/F<</Subtype/Type1/BaseFont/Helvetica/FirstChar 97/LastChar 97/Widths[700 900]>>",
    "BT /F 10 Tf 50 120 Td (ab) Tj (a) Tj ET",
    [
      [50, 73, 7, 10],
      [57, 73, 6, 10],
      [57, 73, 7, 10],
    ],
  ],
  [
    "of a width that the font has for all others",
    `/F<</Subtype/Type1/BaseFont/Helvetica/FirstChar 97/Widths[700]
      /FontDescriptor<</MissingWidth 300>>>>`,
    "BT /F 10 Tf 50 120 Td (aba) Tj ET",
    [
      [50, 73, 7, 10],
      [57, 73, 3, 10],
      [60, 73, 7, 10],
    ],
  ],
  [
    "of vertical writing, moved apart and together",
    chinese.replace("-H", "-V"),
    "BT /F 10 Tf 3 Tc 50 120 Td [<4E2D> 400 <6587> <4E2D>] TJ ET",
    [
      [45, 80, 10, 10],
      [45, 91, 10, 10],
      [45, 98, 10, 10],
    ],
  ],
  [
    "of vertical writing that begins elsewhere in them",
    chinese.replace("-H", "-V").replace(">>]>>", "/DW2[0 -1000]/W2[4559[-500 0 0]]>>]>>"),
    "BT /F 10 Tf 50 120 Td <65874E2D6587> Tj ET",
    [
      [45, 71, 10, 10],
      [50, 81, 10, 5],
      [45, 86, 10, 10],
    ],
  ],
])("places letters %s", (_, fonts, content, places) => {
  const [line] = open(content, { fonts }).extractTextLines(0);
  const glyphs = line.wordCollection.flatMap((word): readonly TextGlyph[] => word.glyphs);
  expect(
    glyphs.map(({ bounds: { x, y, width, height } }) => [x, y, width, height].map(Math.round)),
  ).toEqual(places);
});

test("reads down where Chinese letters are set one below another, and across in a table", () => {
  // Each code gets a Tm of its own, so nothing but the distance of the rows tells whether letters
  // belong together.
  const column = (x: number, step: number, ...codes: string[]) =>
    codes.map((code, row) => `1 0 0 1 ${x} ${150 - step * row} Tm <${code}> Tj`).join(" ");
  // Letters are 10 points high. With a step of 10 they touch and read downwards; a step of 14
  // leaves gaps as in a table, so each is a line. The digits touch too, but they aren't Chinese
  // and stay apart.
  const content = `BT /F 10 Tf ${column(90, 10, "4E2D", "6587", "5B57", "3002")}
    ${column(70, 10, "4E00", "4E8C")} ${column(50, 14, "4E00", "4E8C")}
    ${column(30, 10, "0031", "0032")} ET`;
  expect(textOf(content, { fonts: chinese })).toBe(
    ["中文字。", "一二", "一", "二", "1", "2"].join("\r\n"),
  );
});

test("positions count from the corner of what is seen of the page", () => {
  const content = "BT /F 10 Tf 60 100 Td (a) Tj ET";
  // The visible corner is at (50, 180), so x = 60 - 50 = 10 and the baseline lies 180 - 100 = 80
  // below the top, with the box starting 7.5 higher at 72.5. /Rotate has no influence on these
  // numbers.
  const [line] = open(content, { entries: "/CropBox[50 20 250 180]/Rotate 90" }).extractTextLines();
  const { x, y, width, height } = line.wordCollection[0].bounds;
  expect([x, y, width, height].map((value) => Math.round(100 * value) / 100)).toEqual([
    10, 72.5, 5.56, 10,
  ]);
  expect(line.bounds).toEqual(line.wordCollection[0].glyphs[0].bounds);
});

test("leaves out words that lie outside of what is seen of the page", () => {
  const lines = "(above) Tj 0 -60 Td (left half right) Tj 0 -80 Td (below) Tj";
  const content = `BT /F 10 Tf 20 160 Td ${lines} ET`;
  // The window runs from x = 50 to 62. "half" ends near 52 and "right" starts near 55, so both are
  // cut yet kept whole, while "left" ends near 33. The letter "e" occurs only in words outside, so
  // the search finds none.
  const extractor = open(content, { entries: "/CropBox[50 40 62 150]" });
  expect([extractor.extractText(0), extractor.findText(["e"]).length]).toEqual(["half right", 0]);
});

test("refuses a page that isn't there", () => {
  const extractor = open("");
  // The file has one page, so 1 is already past the end, and 0.5 lies within the range but is no
  // index.
  for (const index of [-1, 1, 0.5]) {
    expect(() => extractor.extractText(index)).toThrow("Index out of range");
    expect(() => extractor.findText(["a"], { startPageIndex: index })).toThrow(
      "Index out of range",
    );
  }
});

test("reading and searching leaves nothing to save, and keeps a picture that was drawn before", () => {
  const inputBytes = buildPage("/X Do BT /F 12 Tf 20 100 Td (a) Tj ET", {
    ...drawing,
    objects: [form("BT /F 9 Tf (b) Tj")],
  });
  const save = (isRead: boolean, hasPicture: boolean) => {
    const document = new PdfDocument({ inputBytes });
    // An incremental save appends what has changed, so an object that reading had touched by
    // mistake would show up as additional bytes.
    document.fileStructure.incrementalUpdate = true;
    const picture = new PdfBitmap(makePng(makePicture(2, 8)));
    const place = new PdfRectangle(0, 0, 9, 9);
    // The picture is drawn before the extractor reads the page, so reading meets a page with
    // changes that are not saved yet.
    if (hasPicture) document.pages.at(0).graphics.drawImage(picture, place);
    if (isRead) {
      const extractor = new PdfTextExtractor(document);
      extractor.extractTextLines();
      expect(extractor.findText(["a"])).toHaveLength(1);
    }
    return document.saveSync();
  };
  // Without a picture the files must agree byte for byte, whether the document was read or not.
  expect(save(true, false)).toEqual(save(false, false));
  const objects = (file: Uint8Array) => latin1Text(file).match(/\d+ 0 obj|\/Image/g);
  // With a picture only the object numbers and the images are compared, in their order: reading
  // may neither drop the picture nor add an object.
  expect(objects(save(true, true))).toEqual(objects(save(false, true)));
});
