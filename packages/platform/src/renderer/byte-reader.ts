import type { DocumentBytes } from "./messages.ts";

/** Asking for a part of a file takes as long as reading about so many bytes. */
const partSize = 2 ** 16;
const maxParts = 256;

/** Only workers have it. */
declare const FileReaderSync: new () => { readAsArrayBuffer(blob: Blob): ArrayBuffer };

/** A document's bytes. Those of a blob are read when they are needed, most of them never. */
export class ByteReader {
  readonly size: number;
  readonly #read: (start: number, end: number) => Uint8Array;
  /** The last parts read, by their place in the file: a document is read in many small steps. */
  readonly #parts = new Map<number, Uint8Array>();

  constructor(bytes: DocumentBytes) {
    if (bytes instanceof Uint8Array) {
      this.size = bytes.length;
      this.#read = (start, end) => bytes.subarray(start, end);
    } else {
      const reader = new FileReaderSync();
      this.size = bytes.size;
      this.#read = (start, end) =>
        new Uint8Array(reader.readAsArrayBuffer(bytes.slice(start, end)));
    }
  }

  /** Fills `target` with what the file holds from `start` on. */
  copy(start: number, target: Uint8Array): void {
    const end = start + target.length;
    if (target.length >= partSize) {
      target.set(this.#read(start, end));
      return;
    }
    for (let place = start - (start % partSize); place < end; place += partSize) {
      const part = this.#part(place).subarray(Math.max(0, start - place), end - place);
      target.set(part, Math.max(0, place - start));
    }
  }

  #part(place: number): Uint8Array {
    const known = this.#parts.get(place);
    if (known) return known;
    const part = this.#read(place, place + partSize);
    this.#parts.set(place, part);
    if (this.#parts.size > maxParts) this.#parts.delete(this.#parts.keys().next().value!);
    return part;
  }
}
