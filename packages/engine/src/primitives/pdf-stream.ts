// ISO 32000-2, 7.3.8: stream objects.

import { ByteBuffer, isAscii, utf8Bytes } from "../bytes.ts";
import { deflate } from "../compression/deflate.ts";
import { decodeFilters, type StreamFilter } from "../compression/filters.ts";
import { PdfArgumentError } from "../errors.ts";
import { PdfArray } from "./pdf-array.ts";
import { PdfDictionary } from "./pdf-dictionary.ts";
import { PdfName } from "./pdf-name.ts";
import { PdfNull } from "./pdf-null.ts";
import { PdfNumber } from "./pdf-number.ts";
import type { IPdfObjectTable, IPdfPrimitive, IPdfWriter } from "./pdf-primitive.ts";
import { dereference } from "./pdf-reference-holder.ts";

/** A dictionary with data. Saving never alters it, so that a document can be saved again. */
export class PdfStream extends PdfDictionary {
  /** True: the data are held plain and are deflated when the stream is written. */
  compress = true;
  /** True: the stream is never encrypted when written. */
  blockEncryption = false;
  #data: Uint8Array = new Uint8Array();
  /** The buffer behind the data while the stream is being written to. */
  #buffer: ByteBuffer | undefined;
  #decrypt: ((data: Uint8Array) => Uint8Array) | undefined;

  /** A stream as a file has it; `data` may be a view into the file. */
  static fromSource(dictionary: PdfDictionary, data: Uint8Array): PdfStream {
    const stream = new PdfStream();
    stream.copyDictionary(dictionary);
    stream.#data = data;
    stream.compress = false;
    return stream;
  }

  /** The bytes as they are held: plain when `compress` is set, else coded by the stream's filters. */
  get dataStream(): Uint8Array {
    if (this.#buffer) return this.#buffer.view;
    if (this.#decrypt) {
      this.#data = this.#decrypt(this.#data);
      this.#decrypt = undefined;
    }
    return this.#data;
  }

  /** The data are encrypted as they stand; they are decrypted when first asked for. */
  decryptWith(decrypt: (data: Uint8Array) => Uint8Array): void {
    this.#decrypt = decrypt;
  }

  /** Replaces the held bytes; the entries that say how they are coded are the caller's. */
  setData(data: Uint8Array): void {
    this.#data = data;
    this.#buffer = undefined;
    this.#decrypt = undefined;
    this.modify();
  }

  /** Appends to the data; text goes in as UTF-8. */
  write(data: string | Uint8Array): void {
    if (!this.#buffer) {
      const held = this.dataStream;
      this.#buffer = new ByteBuffer(Math.max(256, 2 * held.length));
      this.#buffer.append(held);
      this.#data = new Uint8Array();
    }
    if (typeof data !== "string") this.#buffer.append(data);
    else if (isAscii(data)) this.#buffer.appendLatin1(data);
    else this.#buffer.append(utf8Bytes(data));
    this.modify();
  }

  clearStream(): void {
    this.setData(new Uint8Array());
    this.remove("Filter");
    this.remove("DecodeParms");
    this.compress = true;
  }

  /** The filters in the order in which they decode, each with its own parameters. */
  get filters(): StreamFilter[] {
    const names = listed(this.resolve("Filter"));
    const parameters = listed(this.resolve("DecodeParms"));
    return names.flatMap((name, index) => {
      if (!(name instanceof PdfName)) return [];
      const entry = parameters[index];
      return { name: name.value, params: entry instanceof PdfDictionary ? readParams(entry) : {} };
    });
  }

  /** What the filters decode to, as far as the data allow. */
  getDecompressedData(): Uint8Array {
    return this.#decode().data;
  }

  /** The same for what a reader can do without: data that can't be decoded at all are none. */
  getReadableData(): Uint8Array {
    try {
      return this.getDecompressedData();
    } catch (error) {
      if (error instanceof PdfArgumentError) return new Uint8Array();
      throw error;
    }
  }

  /** Holds the decoded data from now on, if every filter succeeds; says whether. */
  decompress(): boolean {
    if (this.compress) return true;
    const { data, complete } = this.#decode();
    if (!complete) return false;
    this.setData(data);
    this.remove("Filter");
    this.remove("DecodeParms");
    this.compress = true;
    return true;
  }

  #decode(): { data: Uint8Array; complete: boolean } {
    const data = this.dataStream;
    return this.compress ? { data, complete: true } : decodeFilters(data, this.filters);
  }

  /** Names a filter that was applied on top of the present ones. */
  addFilter(name: string): void {
    this.addItems("Filter", withFilter(name, this.resolve("Filter")));
  }

  override save(writer: IPdfWriter): void {
    const entries = new Map<string, IPdfPrimitive>();
    let data = this.dataStream;
    if (this.compress && data.length > 0 && writer.compressionLevel !== "none") {
      data = deflate(data, writer.compressionLevel);
      entries.set("Filter", withFilter("FlateDecode", this.resolve("Filter")));
      const parameters = this.resolve("DecodeParms");
      if (parameters) entries.set("DecodeParms", toArray([undefined, ...listed(parameters)]));
    }
    if (writer.encryption && !this.blockEncryption) {
      data = writer.encryption.encryptStream(this, data, entries);
    }
    entries.set("Length", new PdfNumber(data.length));
    this.saveDictionary(writer, entries);
    writer.write("stream\r\n");
    if (data.length > 0) {
      writer.write(data);
      writer.write("\r\n");
    }
    writer.write("endstream\r\n");
  }

  override createCopy(): PdfStream {
    return new PdfStream();
  }

  override fillCopy(copy: PdfStream, target: IPdfObjectTable): void {
    super.fillCopy(copy, target);
    copy.remove("Length");
    // A view would keep the whole source file in memory.
    copy.setData(this.dataStream.slice());
    copy.compress = this.compress;
    copy.blockEncryption = this.blockEncryption;
  }
}

/** /Filter and /DecodeParms hold one value or an array of them. */
export function listed(value: IPdfPrimitive | undefined): (IPdfPrimitive | undefined)[] {
  if (value instanceof PdfArray) return value.elements.map(dereference);
  return value ? [value] : [];
}

/** An array for one of these entries; what is undefined is written as null. */
export function toArray(values: readonly (IPdfPrimitive | undefined)[]): PdfArray {
  return new PdfArray(values.map((value) => value ?? new PdfNull()));
}

function withFilter(name: string, present: IPdfPrimitive | undefined): IPdfPrimitive {
  const rest = listed(present).filter((entry) => entry instanceof PdfName);
  return rest.length > 0 ? new PdfArray([new PdfName(name), ...rest]) : new PdfName(name);
}

function readParams(dictionary: PdfDictionary): NonNullable<StreamFilter["params"]> {
  return {
    predictor: dictionary.getNumber("Predictor"),
    colors: dictionary.getNumber("Colors"),
    columns: dictionary.getNumber("Columns"),
    bitsPerComponent: dictionary.getNumber("BitsPerComponent"),
    earlyChange: dictionary.getNumber("EarlyChange"),
  };
}
