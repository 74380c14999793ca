/*
 * Checks what drawing a string writes to a content stream: text operators, positions, word
 * spacing, and the lines under and through the text. A surface joins a graphics object to a bare
 * stream and keeps a read offset, so a test can draw several times and compare just the operators
 * added since it last looked. The graphics object remembers its settings between calls, so the
 * order of the calls in a test decides what is written. Where the text itself counts, the same
 * stream is put on a page, saved and read back.
 */
import { expect, test } from "vitest";
import { RenderedFile } from "../../../../tools/testing/renderer.ts";
import { latin1Text } from "../../src/bytes.ts";
import { PdfDocument } from "../../src/document/pdf-document.ts";
import { PdfCjkStandardFont } from "../../src/fonts/cjk-standard-font.ts";
import { FontStyleBits, type PdfFontStyle } from "../../src/fonts/font.ts";
import { PdfStandardFont } from "../../src/fonts/standard-font.ts";
import { PdfStringFormat } from "../../src/fonts/string-format.ts";
import { PdfTrueTypeFont } from "../../src/fonts/truetype/true-type-font.ts";
import { PdfPoint, PdfRectangle, PdfSize } from "../../src/geometry.ts";
import { PdfGraphics } from "../../src/graphics/pdf-graphics.ts";
import { PdfResources } from "../../src/graphics/pdf-resources.ts";
import { PdfReferenceHolder, PdfStream } from "../../src/primitives/index.ts";
import { box, buildFont, segmentMap } from "../fonts/truetype/build-font.ts";

// 6 points a character, 10.55 points a line, of which 8.05 stand above the baseline.
const courier = new PdfStandardFont("courier", 10);

/** A font in which A, b and the space are boxes 600 units wide. */
function createTrueTypeFont(multiStyle?: PdfFontStyle[]) {
  // Codes 32, 65 and 98 lead to glyphs 1 to 3. Glyph 0 is the one TrueType keeps for missing
  // characters, hence four outlines for three characters.
  const map = segmentMap({ 32: 1, 65: 2, 98: 3 });
  const cmaps = [{ platform: 3, encoding: 1, map }];
  const glyphs = Array.from({ length: 4 }, () => box(0, 0, 500, 700));
  return new PdfTrueTypeFont(buildFont({ glyphs, cmaps, widths: [600] }), 10, { multiStyle });
}

function createSurface() {
  const content = new PdfStream();
  const resources = new PdfResources();
  const graphics = new PdfGraphics({ size: new PdfSize(595, 842), content, resources });
  let read = 0;
  return {
    graphics,
    /** The lines written since the last call. */
    readLines() {
      // Each line ends in CR LF, so the last piece of the split is empty and is dropped.
      const lines = latin1Text(content.dataStream, read).split("\r\n").slice(0, -1);
      read = content.dataStream.length;
      return lines;
    },
    extractText() {
      const document = new PdfDocument();
      const { element } = document.pages.add();
      element.addItems("Contents", new PdfReferenceHolder(content));
      element.addItems("Resources", resources);
      return new RenderedFile(document.saveSync()).text(0);
    },
  };
}

/**
 * Takes the operator off the end of a line: "1 0 0 1 0 -8.05 Tm" gives "Tm", and "(a)'" gives the
 * quote sign.
 */
const operatorsOf = (lines: string[]) => lines.map((line) => /[\w'*]+$/.exec(line)?.[0]);

test.each([
  ["a standard font", courier, "’“”–—…•€ žŸ Über déjà (vu) \\ ©"],
  ["a Japanese font", new PdfCjkStandardFont("heiseiMinchoW3", 10), "日本語 (テスト)"],
  ["a TrueType font", createTrueTypeFont(), "Ab bA"],
])("text in %s comes back as it was drawn", (_, font, text) => {
  const surface = createSurface();
  surface.graphics.drawString(text, font);
  expect(surface.extractText()).toBe(text);
});

test("writes a text's settings only when they change", () => {
  const { graphics, readLines } = createSurface();
  graphics.drawString("", courier);
  expect(readLines()).toEqual([]);

  graphics.drawString("a", courier);
  const lines = readLines();
  expect(operatorsOf(lines)).toEqual("BT CS cs rg Tf Tr Tc Tw Tz Tm ' ET".split(" "));
  // The text starts at y 0, so its baseline lies 8.05 lower. Positions down the surface are
  // written as negative numbers.
  expect(lines.slice(-3)).toEqual(["1 0 0 1 0 -8.05 Tm", "(a)'", "ET"]);

  graphics.drawString("b", courier);
  // Font, colour and spacing still hold from the text before, so only the position and the text
  // are written.
  expect(operatorsOf(readLines())).toEqual(["BT", "Tm", "'", "ET"]);
});

test("places text in its box, or around its location", () => {
  const { graphics, readLines } = createSurface();
  const positionOf = (place: PdfRectangle | PdfPoint, format?: PdfStringFormat) => {
    const options = place instanceof PdfPoint ? { location: place } : { bounds: place };
    graphics.drawString("ab", courier, { ...options, format });
    const [matrix] = readLines().filter((line) => line.endsWith("Tm"));
    return matrix.split(" ").slice(4, 6).map(Number);
  };
  const centered = new PdfStringFormat({ alignment: "center", lineAlignment: "middle" });
  const right = new PdfStringFormat({ alignment: "right" });
  // The text is 12 wide and 10.55 high, which leaves 40 by 20 in this box. Centred, it starts at
  // 100 + 20 = 120, with its baseline at 50 + 10 + 8.05 = 68.05.
  const box = new PdfRectangle(100, 50, 52, 30.55);
  expect(positionOf(box)).toEqual([100, -58.05]);
  expect(positionOf(box, centered)).toEqual([120, -68.05]);
  expect(positionOf(box, right)).toEqual([140, -58.05]);
  const location = new PdfPoint(100, 50);
  // A point has no room to share out, so the text is centred on it: 100 - 6 = 94, and 50 - 10.55 /
  // 2 + 8.05 = 52.775.
  expect(positionOf(location, centered)).toEqual([94, -52.775]);
  expect(positionOf(location, right)).toEqual([88, -58.05]);
});

test("stretches all but a paragraph's last line, and nothing after the text", () => {
  const { graphics, readLines } = createSurface();
  const format = new PdfStringFormat({ alignment: "justify" });
  const text = "a b c d e";
  // A width of 22 holds three characters, so the lines are "a b", "c d" and "e". The first two
  // have 22 - 18 = 4 to spare for their one space, and the second needs no new Tw. The height of 0
  // sets no limit.
  graphics.drawString(text, courier, { bounds: new PdfRectangle(0, 0, 22, 0), format });
  const spacings = (lines: string[]) => lines.filter((line) => line.endsWith("Tw"));
  expect(spacings(readLines())).toEqual(["0 Tw", "4 Tw", "0 Tw"]);

  // The box ends after the first line, which is stretched.
  graphics.drawString(text, courier, { bounds: new PdfRectangle(0, 0, 22, 11), format });
  expect(spacings(readLines())).toEqual(["4 Tw"]);
  graphics.drawString(text, courier);
  // The spacing of 4 was left standing by the cut text, so the next plain text has to take it
  // back.
  expect(spacings(readLines())).toEqual(["0 Tw"]);
});

test("places the words of stretched TrueType text one by one", () => {
  const surface = createSurface();
  const format = new PdfStringFormat({ alignment: "justify", paragraphIndent: 3 });
  surface.graphics.drawString("A b A b A", createTrueTypeFont(), {
    bounds: new PdfRectangle(0, 0, 43, 0),
    format,
  });
  const moves = surface.readLines().filter((line) => /T[dm]$/.test(line));
  // After the indent, 40 points hold "A b A", 30 wide. The 10 left over give 5 to each gap, so
  // every word starts 6 + 6 + 5 = 17 after the last. The second line has no indent and lies 11.50
  // lower.
  expect(moves).toEqual(["1 0 0 1 3 -9.50 Tm", "17 0 Td", "17 0 Td", "1 0 0 1 0 -21 Tm"]);
  // The indent applies to the first line only, yet the caller's format must come out of the call
  // unchanged.
  expect(format.paragraphIndent).toBe(3);
  expect(surface.extractText()).toBe("A b A\r\nb A");
});

test("imitates the styles that a font program lacks", () => {
  const { graphics, readLines } = createSurface();
  graphics.drawString("A", createTrueTypeFont(["bold", "italic"]));
  const lines = readLines();
  // Bold is imitated by stroking the outlines as well as filling them (mode 2), and italic by the
  // shear in the third number of the matrix.
  expect(lines).toContain("0.33 w");
  expect(lines).toContain("2 Tr");
  expect(lines.find((line) => line.endsWith("Tm"))).toMatch(/^1 0 0\.194\d* 1 /);
});

test("underlines and strikes out each line", () => {
  const { graphics, readLines } = createSurface();
  const font = new PdfStandardFont("courier", 20);
  font.helper.styleBits = FontStyleBits.underline | FontStyleBits.strikeOut;
  graphics.drawString("ab\nc", font, { location: new PdfPoint(10, 20) });
  // At size 20 the baselines lie at 20 + 16.10 = 36.10 and, one line of 21.10 further, at 57.20.
  // The underline runs 1.50 below each and the strike 4.05 above. With 12 points a character, "ab"
  // reaches from 10 to 34.
  expect(readLines().filter((line) => / [ml]$/.test(line))).toEqual([
    "10 -37.60 m",
    "34 -37.60 l",
    "10 -32.05 m",
    "34 -32.05 l",
    "10 -58.70 m",
    "22 -58.70 l",
    "10 -53.15 m",
    "22 -53.15 l",
  ]);
});
