import { decodeBigEndian, decodeText } from "../../bytes.ts";
import { PdfArray, PdfDictionary, PdfNumber, PdfStream } from "../../primitives/index.ts";
import { CMap, type CodeSpace, codeOf } from "./cmap.ts";
import { CodeTable } from "./code-table.ts";
import { readGlyphCharacters } from "./embedded-font.ts";
import type { FontCodes } from "./font-structure.ts";

/** A font for large alphabets, whose codes lead to glyphs by a CMap. */
export function readCidFont(font: PdfDictionary): FontCodes {
  const descendant = font.getArray("DescendantFonts")?.resolve(0);
  const cidFont = descendant instanceof PdfDictionary ? descendant : new PdfDictionary();
  const encoding = font.resolve("Encoding");
  const { isVertical, codeLength, text, glyph } =
    encoding instanceof PdfStream
      ? embeddedCodes(new CMap(encoding))
      : predefinedCodes(font.getName("Encoding") ?? "");
  const widths = readWidths(cidFont.getArray("W"));
  const width = cidFont.getNumber("DW") ?? 1000;
  const height = -(cidFont.getArray("DW2")?.toNumbers()?.[1] ?? -1000);
  let characters: ((glyph: number) => string) | undefined;
  return {
    isVertical,
    scale: 1,
    ...(isVertical ? { ascent: 0.5, descent: -0.5 } : { ascent: 0.75, descent: -0.25 }),
    codeLength,
    text(code) {
      const known = text(code);
      if (known !== undefined) return known;
      characters ??= readCharacters(cidFont);
      return characters(glyph(code));
    },
    width: (code) => (isVertical ? height : (widths.get(glyph(code)) ?? width)),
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
];

function predefinedCodes(name: string): CidCodes {
  const isVertical = name.endsWith("V");
  if (/UCS2|UTF16/.test(name)) {
    return { isVertical, codeLength: () => 2, text: (c) => decodeBigEndian(c), glyph: latinGlyph };
  }
  const legacy = legacyEncodings.find(([pattern]) => pattern.test(name));
  if (!legacy) return { isVertical, codeLength: () => 2, text: () => undefined, glyph: codeOf };
  const [, encoding, isLead] = legacy;
  return {
    isVertical,
    codeLength: (data, at) => (isLead(data[at]) ? 2 : 1),
    text: (code) => decodeText(code, encoding),
    glyph: latinGlyph,
  };
}

/** All of Adobe's CJK collections begin with ASCII; their other glyphs are nearly all as wide as each other. */
const firstLatin = 0x1f;

function latinGlyph(code: Uint8Array): number {
  const value = codeOf(code);
  return value >= 0x20 && value < 0x7f ? value - firstLatin : -1;
}

function embeddedCodes(map: CMap): CidCodes {
  const base = predefinedCodes(map.base ?? "");
  const { codeSpaces } = map;
  return {
    isVertical: map.isVertical,
    codeLength:
      codeSpaces.length > 0 ? (data, at) => matchCode(codeSpaces, data, at) : base.codeLength,
    text: base.text,
    glyph: (code) => map.glyphs.get(codeOf(code)) ?? base.glyph(code),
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

/** A first glyph with the widths from there on, or a first and a last glyph with one width for all between. */
function readWidths(widths = new PdfArray()): CodeTable<number> {
  const table = new CodeTable<number>((width) => width);
  for (let at = 0; at < widths.count; ) {
    const first = widths.resolve(at++);
    if (!(first instanceof PdfNumber)) continue;
    const next = widths.resolve(at++);
    if (next instanceof PdfArray) {
      for (let index = 0; index < next.count; index++) {
        const width = next.resolve(index);
        const glyph = first.value + index;
        if (width instanceof PdfNumber) table.set(glyph, glyph, width.value);
      }
    } else {
      const width = widths.resolve(at++);
      if (next instanceof PdfNumber && width instanceof PdfNumber) {
        table.set(first.value, next.value, width.value);
      }
    }
  }
  return table;
}

/** Where the usual TrueType fonts have their glyphs for ASCII and for Hebrew: first, last, and what leads to the character. */
const usualGlyphs = [
  [0x03, 0x61, 29],
  [0x99, 0xb3, 1335],
  [0x2a0, 0x2ba, 816],
];

/** What the glyphs of a font are, where no CMap says it. */
function readCharacters(cidFont: PdfDictionary): (glyph: number) => string {
  const ordering = cidFont.getDictionary("CIDSystemInfo")?.getString("Ordering")?.value;
  if (ordering !== undefined && ordering !== "Identity") {
    return (glyph) => (glyph > 0 && glyph < 0x60 ? String.fromCharCode(glyph + firstLatin) : "");
  }
  const places = cidFont.resolve("CIDToGIDMap");
  const map = places instanceof PdfStream ? places.getDecompressedData() : undefined;
  const characters = readGlyphCharacters(cidFont);
  return (glyph) => {
    const place = map ? codeOf(map.subarray(2 * glyph, 2 * glyph + 2)) : glyph;
    const usual = usualGlyphs.find(([first, last]) => glyph >= first && glyph <= last);
    return characters.get(place) ?? (usual ? String.fromCharCode(glyph + usual[2]) : "");
  };
}
