import { latin1Text } from "../bytes.ts";
import { characterKind, delimiter } from "./characters.ts";

/** Looks for words in bytes, and cuts short texts such as a default appearance into tokens. */
export class PdfReader {
  readonly #data: Uint8Array;
  position: number;

  constructor(data: Uint8Array, position = 0) {
    this.#data = data;
    this.position = position;
  }

  skipWhiteSpace(): void {
    const data = this.#data;
    while (this.position < data.length && isTextSpace(data[this.position])) this.position++;
  }

  /** A delimiter by itself, or the characters up to the next delimiter or space; "" at the end. */
  getNextToken(): string {
    this.skipWhiteSpace();
    const data = this.#data;
    const start = this.position;
    if (start >= data.length) return "";
    let end = start + 1;
    if (data[start] !== 0 && characterKind[data[start]] !== delimiter) {
      while (end < data.length && !isTextSpace(data[end]) && characterKind[data[end]] !== delimiter)
        end++;
    }
    this.position = end;
    return latin1Text(data, start, end);
  }

  /** Moves to the next occurrence of a word and returns its offset; -1 when there is none. */
  searchForward(word: string): number {
    const data = this.#data;
    const first = word.charCodeAt(0);
    let at = data.indexOf(first, this.position);
    while (at >= 0 && !isWordAt(data, word, at)) at = data.indexOf(first, at + 1);
    if (at >= 0) this.position = at;
    return at;
  }

  /** Moves to the last occurrence that ends at or before the position; -1 when there is none. */
  searchBack(word: string): number {
    const data = this.#data;
    let at = Math.min(this.position, data.length) - word.length;
    while (at >= 0 && !isWordAt(data, word, at)) at--;
    if (at < 0) return -1;
    this.position = at;
    return at;
  }
}

/** Finds the next occurrence of one word from many places, without walking over the same bytes each time. */
export class WordSearch {
  readonly #data: Uint8Array;
  readonly #word: string;
  /** The first occurrence at or after `#from`. */
  #found = -1;
  #from = Number.POSITIVE_INFINITY;

  constructor(data: Uint8Array, word: string) {
    this.#data = data;
    this.#word = word;
  }

  /** The first occurrence at or after an offset; -1 when there is none. */
  next(start: number): number {
    const isKnown = start >= this.#from && (start <= this.#found || this.#found < 0);
    if (isKnown) return this.#found;
    const isBefore = start < this.#from && this.#from < this.#data.length;
    const data = isBefore ? this.#data.subarray(0, this.#from + this.#word.length - 1) : this.#data;
    const found = new PdfReader(data, start).searchForward(this.#word);
    if (found >= 0 || !isBefore) this.#found = found;
    this.#from = start;
    return this.#found;
  }
}

/** Texts have Latin-1's white space, in which a NUL is a character like any other. */
function isTextSpace(code: number): boolean {
  return (code >= 9 && code <= 13) || code === 32 || code === 0x85 || code === 0xa0;
}

/** The end of "startxref" is no "xref". */
function isWordAt(data: Uint8Array, word: string, at: number): boolean {
  return startsWith(data, word, at) && !(word === "xref" && startsWith(data, "start", at - 5));
}

export function startsWith(data: Uint8Array, text: string, at: number): boolean {
  if (at < 0 || at + text.length > data.length) return false;
  for (let i = 0; i < text.length; i++) if (data[at + i] !== text.charCodeAt(i)) return false;
  return true;
}
