// ISO 32000-2, 7.5.7: object streams.

import { PdfArgumentError } from "../errors.ts";
import {
  entryAllowance,
  maxObjectNumber,
  maxObjectStreamBytes,
  maxPackedReadings,
} from "../limits.ts";
import type { IPdfObjectTable, IPdfPrimitive, PdfStream } from "../primitives/index.ts";
import { type EntryRoom, PdfParser } from "./pdf-parser.ts";

/** What reading needs of a document's encryption. */
export interface IPdfDecryptor {
  encryptsStreams(type: string): boolean;
  encryptData(
    objectNumber: number,
    generation: number,
    data: Uint8Array,
    isEncryption: boolean,
  ): Uint8Array;
}

/** Unpacks the object streams of one file, as long as there is room for what is in them. */
export class ObjectStreamUnpacker {
  cipher: IPdfDecryptor | undefined;
  readonly #table: IPdfObjectTable;
  readonly #maxBytes: number;
  #bytes = 0;
  readonly #room: EntryRoom;

  constructor(fileLength: number, table: IPdfObjectTable) {
    this.#table = table;
    this.#maxBytes = maxObjectStreamBytes(fileLength);
    this.#room = { entries: entryAllowance(fileLength) };
  }

  /** Whether something was left out since there was no more room. */
  get isFull(): boolean {
    return this.#room.entries < 0 || this.#bytes > this.#maxBytes;
  }

  /** Undefined for a stream that can't be decoded or finds no room. */
  unpack(stream: PdfStream, objectNumber: number, generation: number): ObjectStream | undefined {
    if (this.#bytes > this.#maxBytes) return undefined;
    const { cipher } = this;
    if (cipher?.encryptsStreams("ObjStm")) {
      stream.decryptWith((data) => cipher.encryptData(objectNumber, generation, data, false));
    }
    try {
      const data = stream.getDecompressedData();
      this.#bytes += data.length;
      if (this.#bytes > this.#maxBytes) return undefined;
      return new ObjectStream(stream, data, this.#table, this.#room);
    } catch (error) {
      if (error instanceof PdfArgumentError) return undefined;
      throw error;
    }
  }
}

/** The objects packed into one stream of a file. */
export class ObjectStream {
  /** The members' object numbers in order. */
  readonly objectNumbers: number[] = [];
  readonly #offsets: number[] = [];
  readonly #parser: PdfParser;
  readonly #room: EntryRoom;
  #readBytes = 0;
  /** Made when the cross-reference data and the stream disagree about an index. */
  #indexes: Map<number, number> | undefined;

  constructor(stream: PdfStream, data: Uint8Array, table: IPdfObjectTable, room: EntryRoom) {
    this.#parser = new PdfParser(data, table, undefined, room);
    this.#room = room;
    const { lexer } = this.#parser;
    const count = Math.min(stream.getInt("N"), maxObjectNumber);
    const first = stream.getInt("First");
    while (this.#offsets.length < count && lexer.getNextToken() === "number") {
      const objectNumber = lexer.number;
      if (lexer.getNextToken() !== "number") break;
      this.objectNumbers.push(objectNumber);
      this.#offsets.push(first + lexer.number);
    }
  }

  /** The member with a number, which should stand at `index`; undefined when there is none. */
  getObject(objectNumber: number, index: number): IPdfPrimitive | undefined {
    const place = this.objectNumbers[index] === objectNumber ? index : this.#indexOf(objectNumber);
    if (place === undefined || this.#room.entries < 0) return undefined;
    const { lexer } = this.#parser;
    const start = this.#offsets[place];
    lexer.position = start;
    const object = this.#parser.simple();
    this.#readBytes += lexer.position - start;
    if (this.#readBytes > maxPackedReadings * lexer.data.length) this.#room.entries = -1;
    return object;
  }

  #indexOf(objectNumber: number): number | undefined {
    this.#indexes ??= new Map(this.objectNumbers.map((number, index) => [number, index]));
    return this.#indexes.get(objectNumber);
  }
}
