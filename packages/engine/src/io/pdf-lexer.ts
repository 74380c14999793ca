// ISO 32000-2, 7.2: lexical conventions.

import { latin1Text } from "../bytes.ts";
import { characterKind, hexDigitValue, regularCharacter, whiteSpace } from "./characters.ts";
import { startsWith, WordSearch } from "./pdf-reader.ts";

export type PdfTokenType =
  | "arrayEnd"
  | "arrayStart"
  | "boolean"
  | "dictionaryEnd"
  | "dictionaryStart"
  | "eof"
  | "hexString"
  | "name"
  | "nullType"
  | "number"
  | "objectEnd"
  | "objectStart"
  | "objectType"
  | "real"
  | "reference"
  | "startXRef"
  | "streamEnd"
  | "streamStart"
  | "string"
  | "trailer"
  | "unknown"
  | "xRef";

/** By first letter. A keyword counts whatever follows it: files do have "endobj5 0 obj". */
const keywords = new Map<number, [word: string, type: PdfTokenType][]>();
for (const [word, type] of [
  ["endobj", "objectEnd"],
  ["endstream", "streamEnd"],
  ["false", "boolean"],
  ["f", "objectType"],
  ["null", "nullType"],
  ["n", "objectType"],
  ["obj", "objectStart"],
  ["R", "reference"],
  ["startxref", "startXRef"],
  ["stream", "streamStart"],
  ["trailer", "trailer"],
  ["true", "boolean"],
  ["xref", "xRef"],
] as const) {
  const letter = word.charCodeAt(0);
  keywords.set(letter, [...(keywords.get(letter) ?? []), [word, type]]);
}

const noBytes = new Uint8Array();
/** Digits that a double holds exactly. */
const exactDigits = 15;

const LF = 10;
const CR = 13;
const isDigit = (code: number) => code >= 48 && code <= 57;

/** Cuts a file, or a decoded object stream, into the tokens of PDF syntax. */
export class PdfLexer {
  readonly data: Uint8Array;
  /** Where the next token is looked for. */
  position = 0;
  /** Where the last token begins; it ends at `position`. */
  tokenStart = 0;
  /** The value of the last "number" or "real". */
  number = 0;
  /** The bytes of the last "string" or "hexString": a view of the data where nothing was escaped. */
  string: Uint8Array = noBytes;
  /** Whether that string has an end. */
  isClosed = true;
  #stringBytes = 0;
  /** The last run of comments, which may hold any number of places that reading starts from. */
  #commentsStart = 0;
  #commentsEnd = 0;
  #objectWords: WordSearch | undefined;

  constructor(data: Uint8Array) {
    this.data = data;
  }

  getNextToken(): PdfTokenType {
    const { data } = this;
    for (;;) {
      const start = this.#skipWhiteSpace(this.position);
      this.tokenStart = start;
      if (start >= data.length) {
        this.position = start;
        return "eof";
      }
      this.position = start + 1;
      switch (data[start]) {
        case 0x28: // (
          this.#readString();
          return "string";
        case 0x2f: // /
          this.position = this.#wordEnd(start + 1);
          return "name";
        case 0x3c: // <
          if (data[start + 1] !== 0x3c) {
            this.#readHexString();
            return "hexString";
          }
          this.position = start + 2;
          return "dictionaryStart";
        case 0x3e: // >
          if (data[start + 1] !== 0x3e) continue;
          this.position = start + 2;
          return "dictionaryEnd";
        case 0x5b:
          return "arrayStart";
        case 0x5d:
          return "arrayEnd";
        case 0x29: // ) { and } mean nothing here
        case 0x7b:
        case 0x7d:
          continue;
        case 0x2b: // + - .
        case 0x2d:
        case 0x2e:
          return this.#readNumber();
        default:
          return isDigit(data[start]) ? this.#readNumber() : this.#readWord();
      }
    }
  }

  /** Makes the last token the next one again. */
  unread(): void {
    this.position = this.tokenStart;
  }

  /** The generation, when the integer just read begins a reference; -1 and no move otherwise. */
  takeReference(): number {
    const { data } = this;
    let at = this.#skipWhiteSpace(this.position);
    const start = at;
    let generation = 0;
    while (at < data.length && isDigit(data[at])) generation = generation * 10 + data[at++] - 48;
    if (at === start || start === this.position) return -1;
    at = this.#skipWhiteSpace(at);
    if (data[at] !== 0x52) return -1;
    this.position = at + 1;
    return generation;
  }

  /** Moves from behind "stream" to the first byte of the data: behind the line's end, or else one space. */
  skipNewLine(): void {
    const { data } = this;
    const start = this.position;
    let at = start;
    while (data[at] === 32 || data[at] === 9) at++;
    if (data[at] === CR) at += data[at + 1] === LF ? 2 : 1;
    else if (data[at] === LF) at++;
    else at = Math.min(at, start + 1);
    this.position = at;
  }

  /** Skips comments as well. */
  #skipWhiteSpace(from: number): number {
    const { data } = this;
    let at = from;
    while (characterKind[data[at]] === whiteSpace) at++;
    if (data[at] !== 0x25) return at;
    if (at < this.#commentsStart || at >= this.#commentsEnd) {
      this.#commentsStart = at;
      while (data[at] === 0x25) {
        while (at < data.length && data[at] !== LF && data[at] !== CR) at++;
        while (characterKind[data[at]] === whiteSpace) at++;
      }
      this.#commentsEnd = at;
    }
    return this.#commentsEnd;
  }

  #wordEnd(from: number): number {
    const { data } = this;
    let at = from;
    while (at < data.length && characterKind[data[at]] === regularCharacter) at++;
    return at;
  }

  #readWord(): PdfTokenType {
    const { data, tokenStart } = this;
    for (const [word, type] of keywords.get(data[tokenStart]) ?? []) {
      if (!startsWith(data, word, tokenStart)) continue;
      this.position = tokenStart + word.length;
      return type;
    }
    this.position = this.#wordEnd(tokenStart + 1);
    return "unknown";
  }

  /** Signs may be repeated and digits missing, which makes a zero. */
  #readNumber(): "number" | "real" {
    const { data } = this;
    let at = this.tokenStart;
    let isNegative = false;
    for (; data[at] === 0x2b || data[at] === 0x2d; at++) isNegative ||= data[at] === 0x2d;
    const start = at;
    let value = 0;
    while (at < data.length && isDigit(data[at])) value = value * 10 + data[at++] - 48;
    let digits = at - start;
    let type: "number" | "real" = "number";
    if (data[at] === 0x2e) {
      type = "real";
      let scale = 1;
      for (at++; at < data.length && isDigit(data[at]); at++, digits++) {
        value = value * 10 + data[at] - 48;
        scale *= 10;
      }
      value /= scale;
    }
    if (digits > exactDigits) value = Number(latin1Text(data, start, at));
    this.number = isNegative ? 0 - value : value;
    this.position = at;
    return type;
  }

  #readString(): void {
    const { data } = this;
    const start = this.position;
    const end = this.#findEnd(start, closingParenthesis);
    const written = data.subarray(start, end);
    this.isClosed = data[end] === 0x29;
    this.position = this.isClosed ? end + 1 : end;
    this.string = written.includes(0x5c) ? resolveEscapes(written) : written;
  }

  #readHexString(): void {
    const { data } = this;
    const start = this.position;
    const end = this.#findEnd(start, closingAngle);
    this.isClosed = data[end] === 0x3e;
    this.position = this.isClosed ? end + 1 : end;
    const bytes = new Uint8Array((end - start + 1) >> 1);
    let digits = 0;
    for (let at = start; at < end; at++) {
      const value = hexDigitValue[data[at]];
      if (value > 15) continue;
      bytes[digits >> 1] |= digits % 2 === 0 ? value << 4 : value;
      digits++;
    }
    this.string = bytes.subarray(0, (digits + 1) >> 1);
  }

  /**
   * Where a string is closed; one that never is ends with its object. So do all once they have taken several times the
   * bytes that there are: their ends are missing, and each would swallow the objects behind it.
   */
  #findEnd(start: number, findClosing: FindClosing): number {
    const { data } = this;
    if (this.#stringBytes <= 4 * data.length) {
      const end = findClosing(data, start, data.length);
      this.#stringBytes += (end < 0 ? data.length : end) - start;
      if (end >= 0) return end;
    }
    this.#objectWords ??= new WordSearch(data, "obj");
    const word = this.#objectWords.next(start);
    const objectEnd = word < 0 ? data.length : startsWith(data, "end", word - 3) ? word - 3 : word;
    const end = findClosing(data, start, objectEnd);
    return end < 0 ? Math.max(start, objectEnd) : end;
  }
}

type FindClosing = (data: Uint8Array, from: number, limit: number) => number;

const closingAngle: FindClosing = (data, from, limit) => {
  for (let at = from; at < limit; at++) if (data[at] === 0x3e) return at;
  return -1;
};

const closingParenthesis: FindClosing = (data, from, limit) => {
  let depth = 0;
  for (let at = from; at < limit; at++) {
    const code = data[at];
    if (code === 0x5c) at++;
    else if (code === 0x28) depth++;
    else if (code === 0x29 && depth-- === 0) return at;
  }
  return -1;
};

/** What the letters n, r, t, b and f stand for after a backslash. */
const escapedCodes = new Map([
  [0x6e, 10],
  [0x72, 13],
  [0x74, 9],
  [0x62, 8],
  [0x66, 12],
]);

function resolveEscapes(written: Uint8Array): Uint8Array {
  const bytes = new Uint8Array(written.length);
  let length = 0;
  for (let at = 0; at < written.length; at++) {
    if (written[at] !== 0x5c) {
      bytes[length++] = written[at];
      continue;
    }
    const code = written[++at];
    if (code >= 48 && code < 56) {
      let value = code - 48;
      for (let digits = 1; digits < 3 && written[at + 1] >= 48 && written[at + 1] < 56; digits++) {
        value = value * 8 + written[++at] - 48;
      }
      bytes[length++] = value;
    } else if (code === CR) {
      if (written[at + 1] === LF) at++;
    } else if (code !== LF && code !== undefined) {
      bytes[length++] = escapedCodes.get(code) ?? code;
    }
  }
  return bytes.subarray(0, length);
}
