// ISO 32000-2, 9.6 and Annex D: the encodings of simple fonts.

import { decodeText } from "../../bytes.ts";
import { windows1252Character } from "../../fonts/windows-1252.ts";
import { maxFontEntries } from "../../limits.ts";
import { onceForEach } from "../../once-for-each.ts";
import {
  type PdfArray,
  PdfDictionary,
  PdfName,
  PdfNumber,
  PdfStream,
} from "../../primitives/index.ts";
import { programEncodings } from "./embedded-font.ts";
import { standardCharacters, symbolCharacters } from "./glyph-list.ts";
import { glyphText } from "./glyph-text.ts";

/** The text of a code; empty for one that shows nothing readable. */
type Encoding = (code: number) => string;

const standardEncoding: Encoding = (code) => findCharacter(standardCharacters, code);

const encodings = new Map<string, Encoding>([
  ["WinAnsiEncoding", windows1252Character],
  ["MacRomanEncoding", (code) => decodeText(Uint8Array.of(code), "macintosh")],
  ["StandardEncoding", standardEncoding],
]);

/** What a font whose codes are single bytes shows for them, by its /Encoding, its program and its name. */
export function readEncoding(font: PdfDictionary, baseFont: string): Encoding {
  const encoding = font.resolve("Encoding");
  const isDictionary = encoding instanceof PdfDictionary;
  const named = isDictionary ? encoding.getName("BaseEncoding") : font.getName("Encoding");
  const changes = isDictionary ? encoding.getArray("Differences") : undefined;
  const differences = changes && readDifferences(changes);
  // Some programs say that their symbols have the encoding of the text around them.
  const isMislabelled = symbolFonts.test(baseFont) && font.getName("Subtype") !== "TrueType";
  const known = isMislabelled ? undefined : encodings.get(named ?? "");
  const base = known ?? symbolEncoding(baseFont) ?? ownEncoding(font);
  const descriptor = known ? undefined : font.getDictionary("FontDescriptor");
  const program = descriptor?.resolve("FontFile") ?? descriptor?.resolve("FontFile3");
  return (code) => {
    const name = differences?.get(code);
    if (name === ".notdef") return " ";
    const own = program instanceof PdfStream ? programEncodings.of(program).get(code) : undefined;
    return (name && glyphText(name)) || own || (code < 0x20 ? "" : base(code));
  };
}

/** In a list where blanks fill the places of codes that stand for nothing. */
function findCharacter(characters: string, code: number): string {
  const character = characters[code - 32] ?? "";
  return character === " " && code !== 32 ? "" : character;
}

/** Fonts that have no letters to write a text with, in any style. Others may merely have a similar name. */
const symbolFonts = /^(?:Symbol(?:MT)?|(?:Zapf)?Dingbats)(?:,|$)/;

function symbolEncoding(baseFont: string): Encoding | undefined {
  if (/^Symbol/.test(baseFont)) return (code) => findCharacter(symbolCharacters, code);
  return /^(?:Zapf)?Dingbats/.test(baseFont) ? dingbat : undefined;
}

function ownEncoding(font: PdfDictionary): Encoding {
  const descriptor = font.getDictionary("FontDescriptor");
  const isSymbolic = ((descriptor?.getInt("Flags") ?? 0) & 4) !== 0;
  const programs = ["FontFile", "FontFile2", "FontFile3"];
  const isDrawn = font.getName("Subtype") === "Type3";
  const isEmbedded = isDrawn || programs.some((program) => descriptor?.containsKey(program));
  return isSymbolic || isEmbedded ? windows1252Character : standardEncoding;
}

/** The first name that a code is given counts. */
const readDifferences = onceForEach((entries: PdfArray) => {
  const names = new Map<number, string>();
  let code = 0;
  for (let index = 0; index < Math.min(entries.count, maxFontEntries); index++) {
    const entry = entries.resolve(index);
    if (entry instanceof PdfNumber) code = entry.intValue;
    if (!(entry instanceof PdfName)) continue;
    if (!names.has(code)) names.set(code, PdfName.decodeName(entry.value));
    code++;
  }
  return names;
});

/** Where ZapfDingbats differs from Unicode's own order of dingbats. */
const otherDingbats = new Map([
  [0x20, 0x20],
  [0x25, 0x260e],
  [0x2a, 0x261b],
  [0x2b, 0x261e],
  [0x48, 0x2605],
  [0x6c, 0x25cf],
  [0x6e, 0x25a0],
  [0x73, 0x25b2],
  [0x74, 0x25bc],
  [0x75, 0x25c6],
  [0x77, 0x25d7],
  [0xa8, 0x2663],
  [0xa9, 0x2666],
  [0xaa, 0x2665],
  [0xab, 0x2660],
  [0xd5, 0x2192],
  [0xd6, 0x2194],
  [0xd7, 0x2195],
]);

function dingbat(code: number): string {
  const other = otherDingbats.get(code);
  if (other !== undefined) return String.fromCharCode(other);
  if (code > 0x20 && code < 0x7f) return String.fromCharCode(0x2700 + code - 0x20);
  if (code >= 0x80 && code < 0x8e) return String.fromCharCode(0x2768 + code - 0x80);
  if (code >= 0xac && code < 0xb6) return String.fromCharCode(0x2460 + code - 0xac);
  return code > 0xa0 && code < 0xff ? String.fromCharCode(0x2700 + code - 0x40) : "";
}
