import { CrossReferenceEntries } from "../io/cross-reference-entries.ts";
import { readSection } from "../io/cross-reference-section.ts";
import { PdfParser } from "../io/pdf-parser.ts";
import { PdfReader } from "../io/pdf-reader.ts";
import {
  type IPdfObjectTable,
  type IPdfPrimitive,
  type PdfDictionary,
  PdfNull,
  PdfNumber,
  type PdfReference,
} from "../primitives/index.ts";

/** A file that can be read in parts. A part that reaches beyond its end is cut there. */
export interface PdfFileSource {
  readonly size: number;
  read(start: number, end: number): Promise<Uint8Array>;
}

/** Bytes read at first: most files say there that they are not encrypted. */
const tailLength = 2 ** 14;
const pieceLength = 2 ** 16;
/** Larger cross-reference data cost about as much as opening the file. */
const longestPiece = 2 ** 23;
const maxSections = 32;

/** Reads the objects that are asked for, and the cross-reference sections only as far as it takes to find those. */
export class FileParts implements IPdfObjectTable {
  readonly #file: PdfFileSource;
  #tail: Uint8Array = new Uint8Array();
  readonly #objects = new Map<number, IPdfPrimitive>();
  /** Objects that were asked for and are not read yet. */
  readonly #missing = new Set<number>();
  /** The newest section first. */
  readonly #sections: CrossReferenceEntries[] = [];
  #nextSection: number | undefined;

  constructor(file: PdfFileSource) {
    this.#file = file;
  }

  /** The newest trailer. */
  async readTrailer(): Promise<PdfDictionary | undefined> {
    const { size } = this.#file;
    this.#tail = await this.#file.read(Math.max(0, size - tailLength), size);
    this.#nextSection = findNewestSection(this.#tail);
    return this.#readSection();
  }

  /** What comes out of a task once all objects are there that it asks for; undefined if one can't be read. */
  async provideFor<T>(task: () => T): Promise<T | undefined> {
    for (;;) {
      this.#missing.clear();
      const result = task();
      if (this.#missing.size === 0) return result;
      for (const objectNumber of [...this.#missing]) {
        const object = await this.#readObject(objectNumber);
        if (!object) return undefined;
        this.#objects.set(objectNumber, object);
      }
    }
  }

  getObject({ objNum }: PdfReference): IPdfPrimitive | undefined {
    const object = this.#objects.get(objNum);
    if (!object) this.#missing.add(objNum);
    return object;
  }

  copyOf(): IPdfPrimitive {
    return new PdfNull();
  }

  async #readObject(objectNumber: number): Promise<IPdfPrimitive | undefined> {
    let entries = this.#sections.find((section) => section.has(objectNumber));
    while (!entries) {
      if (!(await this.#readSection())) return undefined;
      const oldest = this.#sections.at(-1)!;
      if (oldest.has(objectNumber)) entries = oldest;
    }
    const offset = entries.offset(objectNumber);
    if (offset < 0) return undefined;
    return this.#parse(offset, (parser) => {
      const object = parser.parseOffset(0);
      return object?.objectNumber === objectNumber ? object.value : undefined;
    });
  }

  /** Reads the next older section and gives its dictionary. */
  async #readSection(): Promise<PdfDictionary | undefined> {
    if (this.#nextSection === undefined || this.#sections.length === maxSections) return undefined;
    const read = await this.#parse(this.#nextSection, (parser) => {
      const entries = new CrossReferenceEntries();
      const section = readSection(parser, 0, entries, () => undefined);
      return section && { entries, trailer: section.trailer };
    });
    if (!read) return undefined;
    this.#sections.push(read.entries);
    const previous = read.trailer.get("Prev");
    this.#nextSection = previous instanceof PdfNumber ? previous.value : undefined;
    return read.trailer;
  }

  /** Parses what stands at an offset, in pieces that grow until one has it whole. */
  async #parse<T>(
    offset: number,
    parse: (parser: PdfParser) => T | undefined,
  ): Promise<T | undefined> {
    const { size } = this.#file;
    for (let length = pieceLength; length <= longestPiece; length *= 8) {
      const piece = await this.#read(offset, Math.min(offset + length, size));
      const parser = new PdfParser(piece, this);
      const result = parse(parser);
      const isWhole = parser.lexer.position < piece.length || offset + piece.length >= size;
      if (isWhole) return result;
    }
    return undefined;
  }

  async #read(start: number, end: number): Promise<Uint8Array> {
    const tailStart = this.#file.size - this.#tail.length;
    if (start < tailStart) return this.#file.read(start, end);
    return this.#tail.subarray(start - tailStart, end - tailStart);
  }
}

/** Where "startxref" leads, if the file ends as it should. */
function findNewestSection(tail: Uint8Array): number | undefined {
  const reader = new PdfReader(tail, tail.length);
  const end = reader.searchBack("%%EOF");
  if (end < 0) return undefined;
  reader.position = end + "%%EOF".length;
  if (reader.getNextToken() !== "") return undefined;
  reader.position = end;
  if (reader.searchBack("startxref") < 0) return undefined;
  reader.position += "startxref".length;
  const offset = reader.getNextToken();
  return /^\d+$/.test(offset) ? Number(offset) : undefined;
}
