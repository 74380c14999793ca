/*
 * Checks how the codes of a shown string become Unicode text, depending on the entries of the
 * font. Each case goes through decode, which builds a one-page file around the font and the string
 * and extracts its text. Object 5 of that file serves as a character map, an encoding or a font
 * program, whichever the font refers to. The compact font program is put together byte by byte by
 * the helpers further down.
 */
import { expect, test } from "vitest";
import { stream } from "../../../../tools/testing/build-file.ts";
import { PdfDocument } from "../../src/document/pdf-document.ts";
import { PdfTextExtractor } from "../../src/text/pdf-text-extractor.ts";
import { buildPage } from "./build-page.ts";

/** The text that a string shows in a font, whose entries may refer to the stream in object 5. */
function decode(font: string, string: string, data = ""): string {
  // The string goes in unchanged before Tj, so a case writes its own parentheses or angle
  // brackets. Strings in parentheses pass through two rounds of escapes, JavaScript's and then
  // PDF's.
  const file = buildPage(`BT /F 12 Tf 20 100 Td ${string} Tj ET`, {
    fonts: `/F<</Type/Font${font}>>`,
    objects: [stream("", data)],
  });
  return new PdfTextExtractor(new PdfDocument({ inputBytes: file })).extractText(0);
}

const arial = "/Subtype/TrueType/BaseFont/Arial";
const wide = "/Subtype/Type0/BaseFont/Arial/DescendantFonts[<</Subtype/CIDFontType2>>]";
const identity = `${wide}/Encoding/Identity-H`;

// A /Differences array gives a first code and then names for consecutive codes, so 1/oslash/om
// makes 1 "ø" and 2 "ॐ", while \x8e still comes from the base encoding as "é". In the last case
// the glyph number plus 29 is the letter's code: 0x2B + 0x1D = 0x48, "H".
test.each([
  [
    "Windows-1252",
    `${arial}/Encoding/WinAnsiEncoding`,
    "(\x93caf\xe9\x94 \x96 \x80)",
    "“café” – €",
  ],
  ["codes without an encoding as the standard has them", arial, "(\xaa\xf1\xba \xfb')", "“æ” ß’"],
  [
    "codes of an embedded font without an encoding",
    `${arial}/FontDescriptor<</FontFile2 5 0 R>>`,
    "(\xe6)",
    "æ",
  ],
  ["Mac Roman", `${arial}/Encoding/MacRomanEncoding`, "(caf\x8e \xa5)", "café •"],
  [
    "names of glyphs over a base encoding",
    `${arial}/Encoding<</BaseEncoding/MacRomanEncoding/Differences[1/oslash/om/f_i/uni00E6/x.alt/uni00660069]>>`,
    "(\\001\\002\\003\\004\\005\\006 \x8e)",
    "øॐfiæxfi é",
  ],
  ["the first name of a code", `${arial}/Encoding<</Differences[65/b 65/c]>>`, "(A)", "b"],
  ["Symbol", "/Subtype/Type1/BaseFont/Symbol", "(ab\xb7)", "αβ•"],
  ["ZapfDingbats", "/Subtype/Type1/BaseFont/ZapfDingbats", "(!4\xac)", "✁✔①"],
  [
    "ZapfDingbats with the encoding of a text",
    "/Subtype/Type1/BaseFont/ZapfDingbats/Encoding<</BaseEncoding/WinAnsiEncoding/Differences[52/a20]>>",
    "(!4)",
    "✁✔",
  ],
  [
    "a text font with a name like Symbol's",
    "/Subtype/Type1/BaseFont/SymbolSans/Encoding/WinAnsiEncoding",
    "(ab)",
    "ab",
  ],
  ["an unknown kind of font", "", "(abc)", "abc"],
  ["Unicode in two bytes", `${wide}/Encoding/UniGB-UCS2-H`, "<4E2D6587>", "中文"],
  ["Shift JIS", `${wide}/Encoding/90ms-RKSJ-H`, "(A\x93\xfa\xb1)", "A日ｱ"],
  ["JIS", `${wide}/Encoding/H`, '($")', "あ"],
  [
    "a font with a Chinese name",
    "/Subtype/TrueType/BaseFont/#CB#CE#CC#E5/Encoding/WinAnsiEncoding",
    "(A\xc4\xbf\xc2\xbc)",
    "A目录",
  ],
  [
    "numbers of Japanese glyphs",
    "/Subtype/Type0/DescendantFonts[<</CIDSystemInfo<</Ordering(Japan1)>>>>]/Encoding/Identity-H",
    "<0022034B1ECF>",
    "Aあ、",
  ],
  ["codes that are Unicode by their map's name", `${identity}/ToUnicode/Identity-H`, "<0159>", "ř"],
  ["glyphs of a TrueType font in their usual order", identity, "<002B0048004F004F0052>", "Hello"],
])("decodes %s", (_, font, string, text) => {
  expect(decode(font, string)).toBe(text);
});

// A range adds the distance from its first code to its first text: in <0041> <0043> <0061>, code
// 0043 lies 2 further and gives 0063, "c". An entry with an empty text drops only its own code, so
// the neighbours of <0002> still decode.
test.each([
  // An "Every day" whose codes hold an escaped parenthesis and a backslash.
  [
    "escapes in two-byte codes",
    "(\\000\\050\\000\\\\)",
    "2 beginbfchar <0028> <0045> <005C> <0079>",
    "Ey",
  ],
  ["a range", "<00410043>", "1 beginbfrange <0041> <0043> <0061>", "ac"],
  [
    "a range of all codes there are",
    "<00410042>",
    "1 beginbfrange <00000000> <FFFFFFFF> <0020>",
    "ab",
  ],
  ["a list", "<00010002>", "1 beginbfrange <0001> <0002> [<0066 0069> <D835DC65>]", "fi𝑥"],
  [
    "entries around a damaged one",
    "<000100020003>",
    "3 beginbfchar <0001> <0061> <0002> <> <0003> <0063>",
    "ac",
  ],
  ["joined forms", "<0001>", "1 beginbfchar <0001> <FB01>", "fi"],
  ["codes of Windows-1252", "<0001>", "1 beginbfchar <0001> <0092>", "’"],
])("decodes by a map with %s", (_, string, cmap, text) => {
  expect(decode(`${identity}/ToUnicode 5 0 R`, string, cmap)).toBe(text);
});

test("takes the letters that a font program has for its codes", () => {
  const font = "/Subtype/Type1/BaseFont/CMR10/FontDescriptor<<";
  const type1 =
    "%!PS-AdobeFont-1.0\n/Encoding 256 array dup 11 /ff put dup 123/endash put readonly def";
  // Octal \013 is code 11, named ff, and "{" is code 123, named endash. The program has no name
  // for "a", which must still come out as itself.
  expect(decode(`${font}/FontFile 5 0 R>>`, "(a\\013{)", type1)).toBe("aff–");
  // Pairs of a code and a name's number. The standard names of the format are numbered 0 to 390,
  // so 391 is the first name of the font's own, "oslash".
  const compact = compactFont([
    [11, 266],
    [123, 111],
    [65, 391],
  ]);
  expect(decode(`${font}/FontFile3 5 0 R>>`, "(a\\013{A)", compact)).toBe("aff–ø");
});

/** A font in the Compact Font Format with one own name, "oslash", and glyphs for codes by the numbers of their names. */
function compactFont(codes: readonly (readonly [code: number, name: number])[]): string {
  // Writes a count in two bytes, an offset size of one byte, the offsets and then the data.
  // Offsets count from 1 and the last one marks the end, so "oslash" gets 1 and 7. One-byte
  // offsets limit the data to 254 bytes.
  const index = (...items: string[]) => {
    const ends = items.map((_, last) => 1 + items.slice(0, last + 1).join("").length);
    return bytes(0, items.length, 1, 1, ...ends) + items.join("");
  };
  // Uses the three-byte form of a number even for small values, so that the dictionary keeps its
  // length whatever offsets it holds.
  const wordOf = (value: number) => bytes(28, value >> 8, value & 0xff);
  const dictionary = (charset: number, encoding: number, glyphs: number) =>
    `${wordOf(charset)}\x0f${wordOf(encoding)}\x10${wordOf(glyphs)}\x11`;
  const begin = (...places: [number, number, number]) =>
    bytes(1, 0, 4, 1) + index("F") + index(dictionary(...places)) + index("oslash") + bytes(0, 0);
  const charset = bytes(0, ...codes.flatMap(([, name]) => [name >> 8, name & 0xff]));
  const encoding = bytes(0, codes.length, ...codes.map(([code]) => code));
  // The offsets stand in front of what they point to, so a first pass with zeros measures the
  // length. With three codes the start is 40, the charset takes 7 bytes and the encoding 5, which
  // puts the glyphs at 52.
  const start = begin(0, 0, 0).length;
  const glyphs = start + charset.length + encoding.length;
  // One glyph more than there are codes, because glyph 0 is .notdef, which neither charset nor
  // encoding lists. Each outline is just the operator that ends it.
  return (
    begin(start, start + charset.length, glyphs) +
    charset +
    encoding +
    index(...Array.from({ length: codes.length + 1 }, () => "\x0e"))
  );
}

/**
 * Being a const, this is ready only once the module has run to here; compactFont may use it
 * because it is called from within a test.
 */
const bytes = (...values: number[]) => String.fromCharCode(...values);

test("takes codes of the lengths that an embedded map gives them", () => {
  const cmap = `2 begincodespacerange <00> <7F> <8000> <FFFF> endcodespacerange
    1 begincidrange <8140> <8150> 633 endcidrange`;
  // The one stream serves as both maps. 0x41 and 0x42 lie in the one-byte range and 0x81 opens a
  // two-byte code, so the four bytes split into 41, 8140 and 42.
  expect(
    decode(
      `${wide}/Encoding 5 0 R/ToUnicode 5 0 R`,
      "(A\x81\x40B)",
      `${cmap}
    2 beginbfchar <41> <0061> <8140> <3042> endbfchar 1 beginbfchar <42> <0062>`,
    ),
  ).toBe("aあb");
});
