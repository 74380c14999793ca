// ISO 32000-2, 9.7: composite fonts.

import { bigEndianNumber, decodeBigEndian, decodeText } from "../../bytes.ts";
import { maxFontEntries } from "../../limits.ts";
import { onceForEach } from "../../once-for-each.ts";
import { PdfArray, PdfDictionary, PdfNumber, PdfStream } from "../../primitives/index.ts";
import { type CjkCollection, findCjkCollection, firstLetter } from "./cjk-collection.ts";
import { type CMap, type CodeSpace, cMaps } from "./cmap.ts";
import { CodeTable } from "./code-table.ts";
import { glyphCharacters } from "./embedded-font.ts";
import type { FontCodes } from "./font-structure.ts";

/** A font for large alphabets, whose codes lead to glyphs by a CMap. */
export function readCidFont(font: PdfDictionary): FontCodes {
  const descendant = font.getArray("DescendantFonts")?.resolve(0);
  const cidFont = descendant instanceof PdfDictionary ? descendant : new PdfDictionary();
  const ordering = cidFont.getDictionary("CIDSystemInfo")?.getString("Ordering")?.value;
  const collection = findCjkCollection(ordering);
  const encoding = font.resolve("Encoding");
  const { isVertical, codeLength, text, glyph } =
    encoding instanceof PdfStream
      ? embeddedCodes(cMaps.of(encoding), collection)
      : predefinedCodes(font.getName("Encoding") ?? "", collection);
  const widthList = cidFont.getArray("W");
  const widths = widthList && readWidths(widthList);
  const width = cidFont.getNumber("DW") ?? 1000;
  const widthOf = (code: Uint8Array) => widths?.get(glyph(code)) ?? width;
  let characters: ((glyph: number) => string) | undefined;
  return {
    isVertical,
    scale: 1,
    ascent: 0.75,
    descent: -0.25,
    codeLength,
    text(code) {
      const known = text(code);
      if (known !== undefined) return known;
      characters ??= collection
        ? (place) => collection.characters.get(place) ?? ""
        : readCharacters(cidFont);
      return characters(glyph(code));
    },
    width: widthOf,
    ...(isVertical && readVerticalMetrics(cidFont, glyph, widthOf)),
  };
}

/** Where the origin of vertical writing lies in a letter, usually: at its top. */
const usualTop = 880;

/** How letters stand one below another. Some programs write heights that no letter has, and never rely on them. */
function readVerticalMetrics(
  cidFont: PdfDictionary,
  glyph: (code: Uint8Array) => number,
  widthOf: (code: Uint8Array) => number,
): Pick<FontCodes, "ascent" | "descent" | "width" | "advance" | "offset"> {
  const [top, height] = cidFont.getArray("DW2")?.toNumbers(2) ?? [usualTop, -1000];
  const heightList = cidFont.getArray("W2");
  const heights = heightList && readHeights(heightList);
  const heightOf = (code: Uint8Array) => -(heights?.get(glyph(code))?.[0] ?? height);
  return {
    ascent: 0.5,
    descent: -0.5,
    width: (code) => Math.min(heightOf(code), -height),
    advance: heightOf,
    offset(code) {
      const [, x, y] = heights?.get(glyph(code)) ?? [height, widthOf(code) / 2, top];
      return { along: y - usualTop, across: widthOf(code) / 2 - x };
    },
  };
}

interface CidCodes {
  readonly isVertical: boolean;
  codeLength(data: Uint8Array, at: number): number;
  /** Undefined where the CMap doesn't say it. */
  text(code: Uint8Array): string | undefined;
  glyph(code: Uint8Array): number;
}

/** What stands in the names of CMaps for older encodings: the Web's name for them, and their bytes that begin a pair. */
const legacyEncodings: [pattern: RegExp, encoding: string, isLead: (byte: number) => boolean][] = [
  [/RKSJ/, "shift_jis", (byte) => (byte > 0x80 && byte < 0xa0) || byte > 0xdf],
  [/^GB/, "gbk", (byte) => byte > 0x80],
  [/B5|^HKscs/, "big5", (byte) => byte > 0x80],
  [/^KSC/, "euc-kr", (byte) => byte > 0x80],
  [/^EUC/, "euc-jp", (byte) => byte > 0x80],
  [/^(78-|Add-|Ext-)?[HV]$/, "euc-jp", () => true],
];

/** CMaps whose letters of ASCII are each as wide as it is. */
const proportional = /^Uni(?!.*HW)|msp|^GBKp|^ETenms|^KSC(?!.*HW)/;

function predefinedCodes(name: string, collection: CjkCollection | undefined): CidCodes {
  const isVertical = name.endsWith("V");
  const isUnicode = /UCS2|UTF16/.test(name);
  const legacy = isUnicode ? undefined : legacyEncodings.find(([pattern]) => pattern.test(name));
  if (!isUnicode && !legacy) {
    return { isVertical, codeLength: () => 2, text: () => undefined, glyph: bigEndianNumber };
  }
  const text = (code: Uint8Array) => {
    if (!legacy) return decodeBigEndian(code);
    // The pairs of JIS are those of EUC without their highest bits.
    const isJis = legacy[1] === "euc-jp" && code.length === 2;
    return decodeText(isJis ? code.map((byte) => byte | 0x80) : code, legacy[1]);
  };
  return {
    isVertical,
    codeLength: (data, at) => (legacy && !legacy[2](data[at]) ? 1 : 2),
    text,
    glyph(code) {
      const value = bigEndianNumber(code);
      const isLetter = value >= 0x20 && value < 0x7f && proportional.test(name);
      return isLetter ? value - firstLetter : (collection?.glyphs.get(text(code)) ?? -1);
    },
  };
}

function embeddedCodes(map: CMap, collection: CjkCollection | undefined): CidCodes {
  const base = predefinedCodes(map.base ?? "", collection);
  const { codeSpaces } = map;
  return {
    isVertical: map.isVertical,
    codeLength:
      codeSpaces.length > 0 ? (data, at) => matchCode(codeSpaces, data, at) : base.codeLength,
    text: base.text,
    glyph: (code) => map.glyphs.get(bigEndianNumber(code)) ?? base.glyph(code),
  };
}

/** The length of the code that fits one of the spaces, else that of the shortest code. */
function matchCode(spaces: readonly CodeSpace[], data: Uint8Array, at: number): number {
  let shortest = 4;
  for (const { low, high } of spaces) {
    if (low.every((byte, index) => data[at + index] >= byte && data[at + index] <= high[index])) {
      return low.length;
    }
    shortest = Math.min(shortest, low.length);
  }
  return shortest;
}

const readWidths = onceForEach((widths: PdfArray) => {
  const table = new CodeTable<number>((width) => width);
  readMetrics(widths, 1, (first, last, metrics) => table.set(first, last, metrics[0]));
  return table;
});

/** For vertical writing: how far a glyph moves the text on, and where in the glyph that begins. */
const readHeights = onceForEach((heights: PdfArray) => {
  const table = new CodeTable<readonly number[]>((metrics) => metrics);
  readMetrics(heights, 3, (first, last, metrics) => table.set(first, last, metrics));
  return table;
});

/** A first glyph with the numbers of each from there on, or a first and a last glyph with the same for all between. */
function readMetrics(
  list: PdfArray,
  size: number,
  set: (first: number, last: number, metrics: readonly number[]) => void,
): void {
  const numbersAt = (array: PdfArray, at: number) => {
    const numbers: number[] = [];
    for (let index = at; index < at + size; index++) {
      const number = array.resolve(index);
      if (!(number instanceof PdfNumber)) return undefined;
      numbers.push(number.value);
    }
    return numbers;
  };
  let count = 0;
  for (let at = 0; at < list.count && count < maxFontEntries; count++) {
    const first = list.resolve(at++);
    if (!(first instanceof PdfNumber)) continue;
    const next = list.resolve(at++);
    if (next instanceof PdfArray) {
      count += next.count;
      for (let index = 0; index < Math.min(next.count, maxFontEntries); index += size) {
        const metrics = numbersAt(next, index);
        const glyph = first.value + index / size;
        if (metrics) set(glyph, glyph, metrics);
      }
    } else {
      const metrics = numbersAt(list, at);
      at += size;
      if (next instanceof PdfNumber && metrics) set(first.value, next.value, metrics);
    }
  }
}

/** Where the usual TrueType fonts have their glyphs for ASCII and for Hebrew: first, last, and what leads to the character. */
const usualGlyphs = [
  [0x03, 0x61, 29],
  [0x99, 0xb3, 1335],
  [0x2a0, 0x2ba, 816],
];

/** What the glyphs of a font are, where no CMap says it. */
function readCharacters(cidFont: PdfDictionary): (glyph: number) => string {
  if (cidFont.getName("Subtype") === "CIDFontType0") return () => "";
  const places = cidFont.resolve("CIDToGIDMap");
  const map = places instanceof PdfStream ? places.getReadableData() : undefined;
  const program = cidFont.getDictionary("FontDescriptor")?.resolve("FontFile2");
  const characters = program instanceof PdfStream ? glyphCharacters.of(program) : undefined;
  return (glyph) => {
    const place = map ? bigEndianNumber(map.subarray(2 * glyph, 2 * glyph + 2)) : glyph;
    const usual = usualGlyphs.find(([first, last]) => glyph >= first && glyph <= last);
    return characters?.get(place) ?? (usual ? String.fromCharCode(glyph + usual[2]) : "");
  };
}
