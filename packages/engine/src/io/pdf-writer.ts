import { ByteBuffer } from "../bytes.ts";
import { checkLimit } from "../compression/decoded-bytes.ts";
import type { PdfCompressionLevel } from "../compression/pdf-compression-level.ts";
import { maxFileBytes } from "../limits.ts";
import type {
  IPdfObjectEncryption,
  IPdfWriter,
  PdfReference,
  PdfReferenceHolder,
} from "../primitives/index.ts";

/** Data from this size on are not copied before the end: a file may fill much of the memory. */
const largeData = 2 ** 16;
/** Smaller ones are gathered in buffers of about this size. */
const bufferLength = 2 ** 20;

/** The bytes of a file, or of an object stream, while it is written. */
export class PdfWriter implements IPdfWriter {
  readonly getReference: (holder: PdfReferenceHolder) => PdfReference;
  readonly compressionLevel: PdfCompressionLevel;
  encryption: IPdfObjectEncryption | undefined;
  /** Copied only once, at the end. */
  readonly #pieces: Uint8Array[] = [];
  #gathered = new ByteBuffer();
  #length = 0;

  /** `old` is what the file already holds: it comes first. */
  constructor(
    getReference: (holder: PdfReferenceHolder) => PdfReference,
    compressionLevel: PdfCompressionLevel,
    old?: Uint8Array,
  ) {
    this.getReference = getReference;
    this.compressionLevel = compressionLevel;
    if (old) this.#add(old);
  }

  get length(): number {
    return this.#length + this.#gathered.length;
  }

  get position(): number {
    return this.length;
  }

  write(data: string | number | Uint8Array): void {
    if (typeof data !== "object") {
      this.#gathered.appendLatin1(typeof data === "string" ? data : String(data));
    } else if (data.length < largeData) {
      this.#gathered.append(data);
    } else {
      this.#endGathering();
      this.#add(data);
    }
    if (this.#gathered.length >= bufferLength) this.#endGathering();
  }

  #endGathering(): void {
    this.#add(this.#gathered.view);
    this.#gathered = new ByteBuffer();
  }

  #add(piece: Uint8Array): void {
    this.#pieces.push(piece);
    this.#length += piece.length;
  }

  /** @param isAddition leaves out what the file held already */
  toBytes(isAddition = false): Uint8Array {
    // Damaged streams may each reach to the end of their file.
    checkLimit(this.length, maxFileBytes);
    const pieces = [...this.#pieces, this.#gathered.view].slice(isAddition ? 1 : 0);
    const bytes = new Uint8Array(pieces.reduce((length, piece) => length + piece.length, 0));
    let at = 0;
    for (const piece of pieces) {
      bytes.set(piece, at);
      at += piece.length;
    }
    return bytes;
  }
}
