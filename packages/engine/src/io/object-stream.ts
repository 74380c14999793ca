// ISO 32000-2, 7.5.7: object streams.

import { maxObjectNumber, maxPackedReadings } from "../limits.ts";
import type { IPdfObjectTable, IPdfPrimitive, PdfStream } from "../primitives/index.ts";
import { type EntryRoom, PdfParser } from "./pdf-parser.ts";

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
