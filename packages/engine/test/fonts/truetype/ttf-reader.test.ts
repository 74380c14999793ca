/*
 * Checks what the reader takes from a TrueType file: the glyph of a character, the measures in
 * thousandths of the font size, and the place of its tables. Fonts are assembled in memory, with
 * single tables replaced or left out where a case needs it. A font that can't be used has to be
 * refused by the constructor, before anything is asked of it.
 */
import { describe, expect, test } from "vitest";
import { TtfReader } from "../../../src/fonts/truetype/ttf-reader.ts";
import {
  box,
  buildFont,
  byteMap,
  type FontParts,
  groupMap,
  segmentMap,
  trimmedMap,
  words,
} from "./build-font.ts";

const glyphs = Array.from({ length: 6 }, () => box(0, 0, 500, 700));

describe("characters find their glyphs", () => {
  const mac = (map: Uint8Array) => ({ platform: 1, encoding: 0, map });
  const windows = (encoding: number, map: Uint8Array) => ({ platform: 3, encoding, map });
  // A case holds a title, the character maps in file order and the glyph expected for each
  // character. Where a map has a space, unknown characters get its glyph, as B gets 1 in the first
  // case; otherwise they get 0. The Macintosh map is asked by its own codes, so é is found at 142
  // while U+008E is not. In symbol maps A is found at 0xF041, which is 61505. Of two Windows maps
  // the Unicode one wins over the code page, and a glyph number past the font's six glyphs, such
  // as 6, becomes 0.
  const cases: [string, NonNullable<FontParts["cmaps"]>, Record<string, number>][] = [
    ["a Windows map", [windows(1, segmentMap({ 32: 1, 65: 2 }))], { A: 2, B: 1, " ": 1 }],
    [
      "a Macintosh map alone, through its own character set",
      [mac(byteMap({ 65: 2, 142: 3 }))],
      { A: 2, "\uf041": 2, é: 3, "\u008e": 0 },
    ],
    ["a trimmed Macintosh map", [mac(trimmedMap(0x40, [4, 2, 3]))], { A: 2, B: 3, C: 0, "?": 0 }],
    [
      "a map of platform 0 alone",
      [{ platform: 0, encoding: 3, map: segmentMap({ 65: 2, 8217: 3 }) }],
      { A: 2, "’": 3 },
    ],
    [
      "symbols with and without their high byte",
      [windows(0, segmentMap({ 61505: 2 })), mac(byteMap({ 65: 4 }))],
      { A: 2, "\uf041": 2 },
    ],
    [
      "letters that a symbol map lacks",
      [windows(0, segmentMap({ 61505: 2 })), windows(1, segmentMap({ 8217: 3 }))],
      { A: 2, "’": 3 },
    ],
    [
      "a code page beside the Unicode map",
      [windows(1, segmentMap({ 20013: 2 })), windows(4, segmentMap({ 20013: 5 }))],
      { 中: 2 },
    ],
    [
      "characters beyond the first plane",
      [
        windows(1, segmentMap({ 32: 1 })),
        windows(10, groupMap([0x41, 0x41, 2], [0x1f600, 0x1f601, 3])),
      ],
      { A: 2, "😀": 3, "😁": 4, "😂": 1, "\ud83d": 1 },
    ],
    [
      "a map that claims more characters than there are",
      [windows(10, groupMap([0, 0xffffffff, 0]))],
      { "\u0002": 2, "\u0006": 0, "\u{10ffff}": 0 },
    ],
    [
      "no map that stands behind more than any font has",
      [...new Array(200).fill(windows(1, segmentMap({}))), windows(1, segmentMap({ 65: 2 }))],
      { A: 0 },
    ],
  ];
  test.each(cases)("%s", (_, cmaps, expected) => {
    const reader = new TtfReader(buildFont({ glyphs, cmaps }));
    const found = Object.keys(expected).map((text) => [
      text,
      reader.getGlyph(text.codePointAt(0)!),
    ]);
    expect(Object.fromEntries(found)).toEqual(expected);
  });

  test("a segment with a list of glyphs", () => {
    const header = words(4, 40, 0, 4, 0, 0, 0);
    // Two segments: the ends, a padding word, the starts, the deltas and the range offsets. The
    // offset 4 counts from its own position and skips both offset words, so it leads to the list
    // 1, 0, 3. The delta 1 is added to entries other than 0, which gives 2, 0 and 4.
    const segments = words(0x42, 0xffff, 0, 0x40, 0xffff, 1, 1, 4, 0);
    const map = Uint8Array.from([...header, ...segments, ...words(1, 0, 3)]);
    const reader = new TtfReader(buildFont({ glyphs, cmaps: [windows(1, map)] }));
    expect([0x40, 0x41, 0x42].map((code) => reader.getGlyph(code))).toEqual([2, 0, 4]);
  });
});

test("measures are scaled to thousandths", () => {
  const head = new Uint8Array(54);
  head.set(words(0x5f0f, 0x3cf5, 0, 2048), 12);
  // These words start at byte 36, so the 7 lands at byte 44, the style bits. Only the lowest two
  // are expected back, as 3.
  head.set(words(-100, 0, 2000, 0, 7), 36);
  // With 2048 units to the em, the ascent is 1854 * 1000 / 2048 = 905.2734375, kept as a fraction,
  // while the line gap of 67 is rounded from 32.7 to 33.
  const hhea = words(1, 0, 1854, -434, 67, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 3);
  const { metrics } = new TtfReader(buildFont({ tables: { head, hhea } }));
  expect(metrics).toMatchObject({
    familyName: "Test Boxes",
    postScriptName: "Test(Boxes)",
    macStyle: 3,
    isSymbol: false,
    italicAngle: -11.5,
    ascent: 905.2734375,
    descent: -211.9140625,
    lineGap: 33,
  });
  // Widths are cut down, not rounded: 600 units make 292.97.
  expect(metrics.widthTable[0x41]).toBe(292);
  expect(metrics.widthTable[0x42]).toBe(122);
});

describe("table offsets", () => {
  const gap = 64;
  const plain = buildFont({ gap });
  const directoryEnd = 12 + 16 * plain[5];
  // Without the gap, the tables lie 64 bytes before the places that the directory names.
  const cut = Uint8Array.from([
    ...plain.subarray(0, directoryEnd),
    ...plain.subarray(directoryEnd + gap),
  ]);
  const header = words(0x7474, 0x6366, 1, 0, 0, 1, 0, 16);
  const collection = Uint8Array.from([...header, ...plain]);
  const view = new DataView(collection.buffer);
  // Offsets in a collection count from the start of the whole file, so the 16 bytes of its header
  // are added to the offset in each table record.
  for (let at = 16 + 12 + 8; at < 16 + directoryEnd; at += 16) {
    view.setUint32(at, view.getUint32(at) + header.length);
  }
  test.each([
    ["of a collection's first font", collection],
    ["with room before the first table", plain],
    ["kept from a collection that the font was cut out of", cut],
  ])("%s", (_, data) => {
    expect(new TtfReader(data).getCharWidth(0x41)).toBe(600);
  });
});

describe("a font that could not be embedded is refused", () => {
  const cases: [string, Uint8Array][] = [
    ["no font", new Uint8Array(40)],
    ["nothing", new Uint8Array()],
    ["PostScript outlines", buildFont({ version: "OTTO", tables: { glyf: undefined } })],
    ["no outlines", buildFont({ tables: { glyf: new Uint8Array() } })],
    ["no glyph offsets", buildFont({ tables: { loca: undefined } })],
    ["no character map", buildFont({ tables: { cmap: undefined } })],
    ["no names", buildFont({ tables: { name: words(0, 0, 6) } })],
    ["no widths", buildFont({ widths: [] })],
    ["cut off", buildFont().subarray(0, 300)],
  ];
  test.each(cases)("%s", (_, data) => {
    expect(() => new TtfReader(data)).toThrow();
  });
});
