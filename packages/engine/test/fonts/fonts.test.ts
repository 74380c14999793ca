/*
 * Checks the measures and the PDF dictionaries of the standard fonts and of the Chinese, Japanese
 * and Korean ones, none of which needs a font file. Widths are kept in thousandths of the font
 * size, so at size 10 a width of 667 measures 6.67. The style given to a constructor decides the
 * face, which the tests read from the font's element.
 */
import { expect, test } from "vitest";
import { PdfCjkStandardFont } from "../../src/fonts/cjk-standard-font.ts";
import type { PdfFontStyle } from "../../src/fonts/font.ts";
import { PdfStandardFont } from "../../src/fonts/standard-font.ts";
import { PdfStringFormat } from "../../src/fonts/string-format.ts";
import { PdfArray } from "../../src/primitives/pdf-array.ts";
import type { PdfDictionary } from "../../src/primitives/pdf-dictionary.ts";

const unsupported = "The character is not supported by the font.";

// A tab is as wide as a blank. The quoted Ü adds up as 3.33 + 7.22 + 3.33 = 13.88. A soft hyphen
// has no width in Helvetica, but in Courier it takes 6 like any other character, so two characters
// make 12.
test.each([
  ["helvetica", "A", 6.67],
  ["helvetica", "\t", 2.78],
  ["helvetica", "\u00a0", 2.78],
  ["helvetica", "€", 5.56],
  ["helvetica", "\u00ad", 0],
  ["helvetica", "“Ü”", 13.88],
  ["timesRoman", "A", 7.22],
  ["courier", "\u00ad™", 12],
  ["symbol", "\u00b7", 4.6],
  ["zapfDingbats", "\u00a1", 7.32],
] as const)("measures in %s %j", (family, text, width) => {
  expect(new PdfStandardFont(family, 10).getLineWidth(text)).toBeCloseTo(width, 10);
});

test.each([
  ["helvetica", "Ā"],
  ["symbol", "Ā"],
] as const)("refuses in %s %j", (family, text) => {
  expect(() => new PdfStandardFont(family, 10).measureString(text)).toThrow(unsupported);
});

test("a font's style chooses its face", () => {
  const faceOf = (font: PdfStandardFont) => font.element.getName("BaseFont");
  const both: PdfFontStyle[] = ["bold", "italic"];
  const times = new PdfStandardFont("timesRoman", 10, { multiStyle: both });
  expect(faceOf(times)).toBe("Times-BoldItalic");
  expect(times.element.getName("Encoding")).toBe("WinAnsiEncoding");
  expect(times.height).toBeCloseTo(11.39, 10);

  const symbol = new PdfStandardFont("symbol", 10, { style: "bold" });
  expect(faceOf(symbol)).toBe("Symbol");
  // Symbol has an encoding of its own, so naming WinAnsiEncoding would choose the wrong glyphs. It
  // has no bold face either.
  expect(symbol.element.containsKey("Encoding")).toBe(false);

  const bold = new PdfStandardFont("helvetica", 10, { style: "bold" });
  expect(faceOf(PdfStandardFont.fromPrototype(bold, 8))).toBe("Helvetica-Bold");
  // A copy takes over a single style, as the bold font shows, but not styles given as a list.
  expect(faceOf(PdfStandardFont.fromPrototype(times, 8))).toBe("Times-Roman");
});

test("a single style replaces the style bits, a list adds to them", () => {
  const { helper } = new PdfStandardFont("helvetica", 10);
  // Bold is bit 1 and italic bit 2. Bold with italic in the list gives 3, italic alone then
  // replaces this by 2, and a list without a single style adds bold again and leaves style as it
  // was.
  helper.setStyle("bold", ["italic"]);
  expect(helper).toMatchObject({ style: "bold", styleBits: 3, isBold: true, isItalic: true });
  helper.setStyle("italic");
  expect(helper).toMatchObject({ style: "italic", styleBits: 2, isBold: true });
  helper.setStyle(undefined, ["bold"]);
  expect(helper).toMatchObject({ style: "italic", styleBits: 3 });
});

test("a new size changes every measure", () => {
  const font = new PdfStandardFont("helvetica", 10);
  const { width, height } = font.measureString("A\nB");
  font.helper.setSize(20);
  expect(font.measureString("A\nB")).toEqual({ width: 2 * width, height: 2 * height });
});

test("spacing never widens an empty line", () => {
  const format = new PdfStringFormat({ characterSpacing: 2 });
  // Spacing goes between characters, and neither of the two lines here has one.
  expect(new PdfStandardFont("helvetica", 10).measureString("\n", format).width).toBe(0);
});

test("Chinese, Japanese and Korean fonts measure Latin letters as narrow as readers draw them", () => {
  const song = new PdfCjkStandardFont("sinoTypeSongLight", 10, { style: "bold" });
  // The Latin letter takes half the font size and the Chinese one all of it: 5 + 10 = 15.
  expect(song.measureString("A中").width).toBe(15);
  expect(song.measureString("Tokyo ~").width).toBe(35);
  expect(new PdfCjkStandardFont("heiseiMinchoW3", 10).measureString("ｶ").width).toBe(5);

  expect(song.element.getName("BaseFont")).toBe("STSong-Light,Bold");
  const descendant = song.element.getArray("DescendantFonts")?.at(0) as PdfDictionary;
  const widths = descendant.getArray("W");
  // A width for a range is written as first, last, width: characters 1 to 95 and 814 to 939 are
  // 500 wide. For 7712 the other notation is used, in which an array of widths follows the first
  // character.
  expect(widths?.elements.slice(0, 7).map(String)).toEqual("1 95 500 814 939 500 7712".split(" "));
  expect(widths?.at(7)).toEqual(new PdfArray([500]));
  expect(descendant.getDictionary("CIDSystemInfo")?.getString("Ordering")?.value).toBe("GB1");
});

test("an italic Japanese gothic font has a taller box, unless it is bold too", () => {
  const boxOf = (multiStyle: PdfFontStyle[]) => {
    const font = new PdfCjkStandardFont("heiseiKakuGothicW5", 10, { multiStyle });
    const descendant = font.element.getArray("DescendantFonts")?.at(0) as PdfDictionary;
    return descendant.getDictionary("FontDescriptor")?.getArray("FontBBox")?.toNumbers();
  };
  // Only the top of the box differs, 1682 against 925, so the two styles can't share one
  // descriptor.
  expect(boxOf(["italic"])).toEqual([-92, -250, 1010, 1682]);
  expect(boxOf(["bold", "italic"])).toEqual([-92, -250, 1010, 925]);
});
