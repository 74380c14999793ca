/*
 * Checks how PdfStringLayouter breaks text into lines, and how it measures and labels them. Most
 * tests go through layout, whose fixed-width font lets widths be counted as 6 points a character.
 * The last test counts how much text is measured, to keep long texts from becoming slow.
 */
import { expect, test } from "vitest";
import { PdfCjkStandardFont } from "../../src/fonts/cjk-standard-font.ts";
import { PdfStandardFont } from "../../src/fonts/standard-font.ts";
import { PdfStringFormat } from "../../src/fonts/string-format.ts";
import { LineType, PdfStringLayouter } from "../../src/fonts/string-layouter.ts";

// Every character is 6 points wide, every line 10.55 points high.
const courier = new PdfStandardFont("courier", 10);

/**
 * A width or height of 0 sets no limit.
 */
function layout(text: string, width = 0, height = 0, settings: Partial<PdfStringFormat> = {}) {
  const format = new PdfStringFormat(settings);
  return new PdfStringLayouter().layout(text, courier, format, { width, height });
}

const linesOf = (...args: Parameters<typeof layout>) => layout(...args).lines.map((l) => l.text);

// A line break at the very end adds no empty line, one in the middle does, and a tab becomes four
// blanks.
test.each([
  ["", []],
  ["a\n", ["a"]],
  ["a\n\nb", ["a", "", "b"]],
  ["a\r\nb\rc", ["a", "b", "c"]],
  ["a\tb", ["a    b"]],
])("reads the lines of %j", (text, lines) => {
  expect(linesOf(text)).toEqual(lines);
});

// Seven characters are 42 points wide and just fit 42. They also fit 41.6, as the excess of 0.4 is
// below half a point. At width 5 not even one character fits, so one is kept and the rest of its
// paragraph is dropped: "bc" is lost, but "de" still begins a line.
test.each([
  ["between words", "one two three", 42, ["one two", "three"]],
  ["within long words", "abcdefgh ij", 18, ["abc", "def", "gh", "ij"]],
  ["and keeps a paragraph's leading blanks", "  one  two", 30, ["  one", "two"]],
  ["not for less than half a point", "seven c", 41.6, ["seven c"]],
  ["down to one character that does not fit", "abc\nde", 5, ["a", "d"]],
])("wraps %s", (_, text, width, lines) => {
  expect(linesOf(text, width)).toEqual(lines);
});

test("never splits a surrogate pair", () => {
  const font = new PdfCjkStandardFont("heiseiMinchoW3", 10);
  // An emoji is two UTF-16 units, so a break after the third unit would cut it in half.
  const { lines } = new PdfStringLayouter().layout("中中😀中", font, undefined, { width: 30 });
  expect(lines.map((line) => line.text)).toEqual(["中中", "😀中"]);
});

test("tells a paragraph's first, middle and last lines", () => {
  // Two characters fill the width of 12, so each word has a line of its own.
  const { lines } = layout("aa bb cc", 12, 0, { paragraphIndent: 0 });
  expect(lines.map((line) => line.lineType)).toEqual([
    LineType.firstParagraphLine | LineType.layoutBreak,
    LineType.layoutBreak,
    LineType.newLineBreak | LineType.lastParagraphLine,
  ]);
  expect(layout("aa").lines[0].lineType).toBe(LineType.firstParagraphLine | LineType.newLineBreak);
});

test("measures spacing, indents and trailing blanks as the format says", () => {
  // Without its trailing blank the text has four characters: 4 * 6 = 24. Character spacing counts
  // in the three gaps, 24 + 3 * 2 = 30, and word spacing at the one inner blank, 24 + 3 = 27.
  const widthOf = (settings: Partial<PdfStringFormat>) =>
    layout("ab c ", 0, 0, settings).size.width;
  expect(widthOf({})).toBe(24);
  expect(widthOf({ measureTrailingSpaces: true })).toBe(30);
  expect(widthOf({ characterSpacing: 2 })).toBe(30);
  expect(widthOf({ wordSpacing: 3 })).toBe(27);
  expect(widthOf({ paragraphIndent: 5 })).toBe(29);
});

test("stops at the bottom of the box", () => {
  const lineHeight = courier.height;
  const countLines = (height: number, settings?: Partial<PdfStringFormat>) =>
    layout("a\nb\nc", 0, height, settings).lines.length;
  // A line may stick out by a tiny rounding error: 0.0005 is allowed, 0.002 is not. With a line
  // spacing of 1, two line heights hold only one line.
  expect(countLines(lineHeight - 0.002)).toBe(0);
  expect(countLines(2 * lineHeight - 0.0005)).toBe(2);
  expect(countLines(lineHeight, { limitToBoundsHeight: false })).toBe(3);
  expect(countLines(2 * lineHeight, { lineSpacing: 1 })).toBe(1);
});

test("measures each character a few times only, however the text is broken", () => {
  let measured = 0;
  class CountingFont extends PdfStandardFont {
    /**
     * Counts on the layouter measuring text through this method.
     */
    override getTextWidth(text: string, start: number, end: number): number {
      measured += end - start;
      return super.getTextWidth(text, start, end);
    }
  }
  const font = new CountingFont("helvetica", 10);
  const length = 50_000;
  // Text with words, one word without a break and blanks alone are broken in different ways.
  for (const text of ["word ".repeat(length / 5), "x".repeat(length), " ".repeat(length)]) {
    for (const width of [10, 500, 100_000]) {
      measured = 0;
      new PdfStringLayouter().layout(text, font, undefined, { width });
      // The limit is 250,000 characters for a text of 50,000. Measuring the rest of the text again
      // for every line would go far beyond it at the narrow width.
      expect(measured).toBeLessThanOrEqual(5 * length);
    }
  }
});
