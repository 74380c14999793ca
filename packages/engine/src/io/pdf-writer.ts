import { ByteBuffer } from "../bytes.ts";
import type { PdfCompressionLevel } from "../compression/pdf-compression-level.ts";
import type {
  IPdfObjectEncryption,
  IPdfWriter,
  PdfReference,
  PdfReferenceHolder,
} from "../primitives/index.ts";

/** The bytes of a file, or of an object stream, while it is written. */
export class PdfWriter implements IPdfWriter {
  readonly getReference: (holder: PdfReferenceHolder) => PdfReference;
  readonly compressionLevel: PdfCompressionLevel;
  encryption: IPdfObjectEncryption | undefined;
  readonly #old: Uint8Array;
  readonly #written = new ByteBuffer();

  /** `old` is what the file already holds: it comes first and is copied only once, at the end. */
  constructor(
    getReference: (holder: PdfReferenceHolder) => PdfReference,
    compressionLevel: PdfCompressionLevel,
    old: Uint8Array = new Uint8Array(),
  ) {
    this.getReference = getReference;
    this.compressionLevel = compressionLevel;
    this.#old = old;
  }

  get length(): number {
    return this.#old.length + this.#written.length;
  }

  get position(): number {
    return this.length;
  }

  write(data: string | number | Uint8Array): void {
    if (typeof data === "object") this.#written.append(data);
    else this.#written.appendLatin1(typeof data === "string" ? data : String(data));
  }

  toBytes(): Uint8Array {
    const bytes = new Uint8Array(this.length);
    bytes.set(this.#old);
    bytes.set(this.#written.view, this.#old.length);
    return bytes;
  }
}
