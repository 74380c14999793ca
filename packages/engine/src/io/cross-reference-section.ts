// ISO 32000-2, 7.5.4 and 7.5.8: cross-reference tables and streams.

import { bigEndianNumber } from "../bytes.ts";
import { PdfArgumentError } from "../errors.ts";
import { maxObjectNumber } from "../limits.ts";
import { PdfDictionary, PdfStream } from "../primitives/index.ts";
import type { CrossReferenceEntries } from "./cross-reference-entries.ts";
import type { PdfParser } from "./pdf-parser.ts";

export interface CrossReferenceSection {
  readonly trailer: PdfDictionary;
  readonly isStream: boolean;
  /** False when its trailer breaks off: entries may be missing, and the last one be cut short. */
  readonly isClosed: boolean;
  /** What its data decoded to; 0 for a table. */
  readonly decodedBytes: number;
  /** False when data are missing that would have told of more objects. */
  readonly isWhole: boolean;
}

/** Finds the number of the object whose header an offset of the file leads to. */
type NumberLookup = (offset: number) => number | undefined;

/**
 * Reads the table or the cross-reference stream at a position into `entries`; what is there already is newer and stays.
 * Free entries are left out: files do list objects as free that they use. Undefined when no section stands there.
 */
export function readSection(
  parser: PdfParser,
  position: number,
  entries: CrossReferenceEntries,
  findNumber: NumberLookup,
): CrossReferenceSection | undefined {
  const { lexer } = parser;
  lexer.position = position;
  if (lexer.getNextToken() === "xRef") {
    return readTable(parser, entries, findNumber);
  }
  const stream = parser.parseOffset(position)?.value;
  if (!(stream instanceof PdfStream)) return undefined;
  const data = stream.getDecompressedData();
  const isWhole = readRows(stream, data, entries);
  if (isWhole === undefined) return undefined;
  const trailer = new PdfDictionary(stream);
  return { trailer, isStream: true, isClosed: true, decodedBytes: data.length, isWhole };
}

/** The same in a whole file, whose offsets may count from any of `origins`. What can't be decoded is no section. */
export function trySection(
  parser: PdfParser,
  position: number,
  entries: CrossReferenceEntries,
  origins: readonly number[],
): CrossReferenceSection | undefined {
  try {
    return readSection(parser, position, entries, (offset) => {
      for (const origin of origins) {
        const header = parser.readHeader(origin + offset);
        if (header) return header.objectNumber;
      }
      return undefined;
    });
  } catch (error) {
    // Its data decode to too much, or name a predictor that does not exist.
    if (error instanceof PdfArgumentError) return undefined;
    throw error;
  }
}

/** Reads on behind "xref". Rows are told from the lines that open a subsection by their last letter, not by counting. */
function readTable(
  parser: PdfParser,
  entries: CrossReferenceEntries,
  findNumber: NumberLookup,
): CrossReferenceSection | undefined {
  const { lexer } = parser;
  let subsection = new Subsection(0, 0);
  let isWhole = true;
  const store = () => {
    const { position } = lexer;
    subsection.store(entries, findNumber);
    isWhole &&= subsection.isWhole;
    lexer.position = position;
  };
  for (;;) {
    const token = lexer.getNextToken();
    if (token !== "number") {
      if (token === "dictionaryStart") lexer.unread();
      else if (token !== "trailer") return undefined;
      store();
      const trailer = parser.simple();
      if (!(trailer instanceof PdfDictionary)) return undefined;
      // Without its keyword it might be anything that damage made of a row.
      if (token !== "trailer" && !trailer.containsKey("Root")) return undefined;
      // What ends an open dictionary is left for others to read.
      const isClosed = lexer.position > lexer.tokenStart;
      return { trailer, isStream: false, isClosed, decodedBytes: 0, isWhole };
    }
    const first = lexer.number;
    if (lexer.getNextToken() !== "number") return undefined;
    const second = lexer.number;
    if (lexer.getNextToken() === "objectType") {
      subsection.add(first, second, lexer.data[lexer.tokenStart] === 0x6e);
    } else {
      lexer.unread();
      store();
      subsection = new Subsection(first, second);
    }
  }
}

class Subsection {
  readonly #start: number;
  /** How many rows there should be. */
  readonly #count: number;
  /** The offset of each object in use, -1 for a free one. */
  readonly #offsets: number[] = [];
  readonly #generations: number[] = [];

  constructor(start: number, count: number) {
    this.#start = start;
    this.#count = count;
  }

  get isWhole(): boolean {
    const { length } = this.#offsets;
    return length >= this.#count && this.#start + length <= maxObjectNumber + 1;
  }

  add(offset: number, generation: number, isInUse: boolean): void {
    this.#offsets.push(isInUse ? offset : -1);
    this.#generations.push(generation);
  }

  store(entries: CrossReferenceEntries, findNumber: NumberLookup): void {
    const start = this.#start + this.#findShift(findNumber);
    this.#offsets.forEach((offset, row) => {
      const objectNumber = start + row;
      if (offset < 0) entries.reserve(objectNumber);
      else if (!entries.has(objectNumber)) {
        entries.setOffset(objectNumber, offset, this.#generations[row]);
      }
    });
  }

  /** Some tables count from 1 where they mean 0, or the other way round; the objects themselves know. */
  #findShift(findNumber: NumberLookup): number {
    const first = this.#offsets.findIndex((offset) => offset >= 0);
    const last = this.#offsets.findLastIndex((offset) => offset >= 0);
    // One row alone may as well have a wrong offset, unless object 0 comes before it under another number.
    const hasMisplacedHead = this.#start > 0 && first > 0 && this.#generations[0] === 65535;
    if (first === last && !hasMisplacedHead) return 0;
    const [shift, other] = [first, last].map((row) => {
      const found = findNumber(this.#offsets[row]);
      return found === undefined ? 0 : found - row - this.#start;
    });
    return shift === other ? shift : 0;
  }
}

/** Reads rows as far as the data go, and says whether those are all. Undefined when it is no cross-reference stream. */
function readRows(
  stream: PdfStream,
  data: Uint8Array,
  entries: CrossReferenceEntries,
): boolean | undefined {
  const widths = stream.getArray("W")?.toNumbers()?.map(Math.trunc);
  if (!widths || widths.length < 3 || !widths.every((width) => width >= 0)) return undefined;
  const [typeWidth, secondWidth, thirdWidth] = widths;
  const rowLength = widths.reduce((sum, width) => sum + width, 0);
  if (rowLength === 0) return undefined;

  const index = stream.getArray("Index")?.toNumbers() ?? [0, stream.getInt("Size")];
  // Short rows, each object named again and again, would take hours to read.
  const dataEnd = Math.min(data.length, maxObjectNumber * rowLength);
  let at = 0;
  for (let i = 0; i + 1 < index.length; i += 2) {
    const end = index[i] + index[i + 1];
    for (let objectNumber = index[i]; objectNumber < end; objectNumber++, at += rowLength) {
      if (at + rowLength > dataEnd) return false;
      const secondStart = at + typeWidth;
      const thirdStart = secondStart + secondWidth;
      const type = typeWidth === 0 ? 1 : bigEndianNumber(data, at, secondStart);
      const second = bigEndianNumber(data, secondStart, thirdStart);
      const third = bigEndianNumber(data, thirdStart, thirdStart + thirdWidth);
      // There is no such type: the data were not decoded.
      if (type > 2) return undefined;
      if (type === 0) entries.reserve(objectNumber);
      else if (entries.has(objectNumber)) continue;
      else if (type === 1) entries.setOffset(objectNumber, second, third);
      else entries.setMember(objectNumber, second, third);
    }
  }
  return true;
}
