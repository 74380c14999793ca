// ISO 32000-2, 12.8: signature dictionaries.

import { latin1Bytes } from "../bytes.ts";
import type { PdfDocument } from "../document/pdf-document.ts";
import {
  type IPdfPrimitive,
  type IPdfWrapper,
  type IPdfWriter,
  type PdfArray,
  type PdfDictionary,
  PdfNull,
} from "../primitives/index.ts";

/** The signature of a signed field. */
export class PdfSignature {
  /** @internal The parts of the file that the signature covers, as its dictionary lists them. */
  readonly byteRange: PdfArray | undefined;

  /** @internal */
  constructor(byteRange?: PdfArray) {
    this.byteRange = byteRange;
  }

  /** Whether a file has it where it was signed. One that was written anew since keeps only its remains. */
  isIn(file: Uint8Array): boolean {
    const [, start = 0, end = 0] = this.byteRange?.toNumbers() ?? [];
    // Some signers count the brackets around it as signed.
    const [first, last] = [file.subarray(start - 1, start + 1), file.subarray(end - 1, end + 1)];
    return start > 0 && first.includes(0x3c) && last.includes(0x3e);
  }
}

/** Text that stands for a value known only when the file is written; it remembers where it went. */
class Placeholder implements IPdfPrimitive {
  readonly #text: string;
  start = 0;

  constructor(text: string) {
    this.#text = text;
  }

  get end(): number {
    return this.start + this.#text.length;
  }

  save(writer: IPdfWriter): void {
    this.start = writer.position;
    writer.write(this.#text);
  }

  /** Another document has its own places. */
  cloneObject(): IPdfPrimitive {
    return new PdfNull();
  }
}

/**
 * A signature in a new document. Each save leaves room for its contents and says which bytes around them
 * would be signed.
 */
export class PdfSignatureDictionary implements IPdfWrapper {
  readonly element: PdfDictionary;
  readonly #contents = new Placeholder(`<${"0".repeat(32768)}>`);
  readonly #byteRange = new Placeholder(`[${" ".repeat(32)}]`);

  constructor(document: PdfDocument, dictionary: PdfDictionary) {
    this.element = dictionary;
    // In an object stream the places would not be the file's.
    dictionary.archive = false;
    dictionary.beginSaveHooks.push(() => {
      dictionary.addItems("Contents", this.#contents);
      dictionary.addItems("ByteRange", this.#byteRange);
    });
    document.helper.documentSavedHandlers.push((file) => this.#fillByteRange(file));
  }

  #fillByteRange(file: Uint8Array): void {
    // The dictionary may have been left out of this file.
    if (this.#byteRange.start === 0) return;
    const { start, end } = this.#contents;
    const range = `0 ${start} ${end} ${file.length - end}`;
    file.set(latin1Bytes(range), this.#byteRange.start + 1);
    this.#byteRange.start = 0;
  }
}
