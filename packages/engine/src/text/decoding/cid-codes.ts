// ISO 32000-2, 9.7.5: CMaps.

import { bigEndianNumber, decodeBigEndian, decodeText } from "../../bytes.ts";
import { type PdfDictionary, PdfStream } from "../../primitives/index.ts";
import { type CjkCollection, firstLetter } from "./cjk-collection.ts";
import { type CMap, type CodeSpace, cMaps } from "./cmap.ts";

/** How the codes of a composite font lead to its glyphs. */
export interface CidCodes {
  readonly isVertical: boolean;
  codeLength(data: Uint8Array, at: number): number;
  /** Undefined where the CMap doesn't say it. */
  text(code: Uint8Array): string | undefined;
  glyph(code: Uint8Array): number;
}

export function readCidCodes(font: PdfDictionary, collection: CjkCollection | undefined): CidCodes {
  const encoding = font.resolve("Encoding");
  return encoding instanceof PdfStream
    ? embeddedCodes(cMaps.of(encoding), collection)
    : predefinedCodes(font.getName("Encoding") ?? "", collection);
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
