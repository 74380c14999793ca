// ISO 32000-2, 9.7.5 and 9.10.3: CMaps.

import { bigEndianNumber, latin1Text } from "../../bytes.ts";
import { PdfLexer } from "../../io/pdf-lexer.ts";
import { maxCharacterMapBytes, maxCodeSpaces, maxGlyphCharacters } from "../../limits.ts";
import { type PdfStream, StreamFacts } from "../../primitives/index.ts";
import { CodeTable } from "./code-table.ts";

/** Codes of one length: each of their bytes lies between those of `low` and `high`. */
export interface CodeSpace {
  readonly low: Uint8Array;
  readonly high: Uint8Array;
}

/** A CMap of a file: what its codes stand for, as text or as glyphs of a CID font. */
export class CMap {
  readonly codeSpaces: CodeSpace[] = [];
  readonly texts = new CodeTable<string>(advanceText);
  readonly glyphs = new CodeTable<number>((glyph, by) => glyph + by);
  isVertical = false;
  /** How many bytes were read. */
  readonly size: number;
  /** The name of the map that this one is built on. */
  base: string | undefined;

  /** Entries that make no sense are left out. */
  constructor(stream: PdfStream) {
    const data = stream.getReadableData().subarray(0, maxCharacterMapBytes);
    this.size = data.length;
    const lexer = new PdfLexer(data);
    let name = "";
    let section = "";
    let entry: Entry = [];
    for (let token = lexer.getNextToken(); token !== "eof"; token = lexer.getNextToken()) {
      if (token === "hexString" || token === "string") {
        entry.push(lexer.string);
      } else if (token === "number") {
        if (name === "WMode") this.isVertical = lexer.number === 1;
        name = "";
        entry.push(lexer.number);
      } else if (token === "arrayStart") {
        entry.push(readStrings(lexer));
      } else if (token === "name") {
        name = latin1Text(data, lexer.tokenStart + 1, lexer.position);
      } else {
        const word = latin1Text(data, lexer.tokenStart, lexer.position);
        if (word === "usecmap") this.base = name;
        section = word.startsWith("begin") ? word.slice(5) : "";
        entry = [];
      }
      if (entry.length === entryLengths.get(section)) {
        this.#add(section, entry);
        entry = [];
      }
    }
  }

  #add(section: string, [low, second, third]: Entry): void {
    if (!(low instanceof Uint8Array)) return;
    const isChar = section.endsWith("char");
    const high = isChar ? low : second;
    const value = isChar ? second : third;
    if (!(high instanceof Uint8Array)) return;
    if (section === "codespacerange") {
      const isSound = low.length === high.length && low.length > 0 && low.length <= maxCodeLength;
      if (isSound && this.codeSpaces.length < maxCodeSpaces) this.codeSpaces.push({ low, high });
      return;
    }
    const [first, last] = [bigEndianNumber(low), bigEndianNumber(high)];
    if (typeof value === "number") {
      if (section.startsWith("cid")) this.glyphs.set(first, last, value);
    } else if (value instanceof Uint8Array) {
      if (value.length > 0) this.texts.set(first, last, unicodeText(value));
    } else if (value) {
      value.slice(0, last - first + 1).forEach((text, index) => {
        if (text.length > 0) this.texts.set(first + index, first + index, unicodeText(text));
      });
    }
  }
}

/** Fonts may share a map that is large. */
export const cMaps = new StreamFacts((stream) => new CMap(stream));

const maxCodeLength = 4;

type Entry = (number | Uint8Array | Uint8Array[])[];

/** How many values each entry of a section has. */
const entryLengths = new Map([
  ["codespacerange", 2],
  ["bfchar", 2],
  ["bfrange", 3],
  ["cidchar", 2],
  ["cidrange", 3],
]);

function readStrings(lexer: PdfLexer): Uint8Array[] {
  const strings: Uint8Array[] = [];
  for (;;) {
    const token = lexer.getNextToken();
    if (token === "arrayEnd" || token === "eof") return strings;
    if (token === "hexString" || token === "string") strings.push(lexer.string);
  }
}

/** UTF-16BE; a single byte is a character too. */
function unicodeText(written: Uint8Array): string {
  const bytes = written.subarray(0, 2 * maxGlyphCharacters);
  let text = "";
  for (let at = bytes.length % 2; at < bytes.length; at += 2) {
    text += String.fromCharCode(bytes[at] * 256 + bytes[at + 1]);
  }
  return bytes.length % 2 === 1 ? String.fromCharCode(bytes[0]) + text : text;
}

/** In a range of codes only the last unit of the text grows. */
function advanceText(text: string, by: number): string {
  const last = text.length - 1;
  return text.slice(0, last) + String.fromCharCode(text.charCodeAt(last) + by);
}
