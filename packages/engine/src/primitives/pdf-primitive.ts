import type { PdfCompressionLevel } from "../compression/pdf-compression-level.ts";
import type { PdfReference } from "./pdf-reference.ts";
import type { PdfReferenceHolder } from "./pdf-reference-holder.ts";
import type { PdfStream } from "./pdf-stream.ts";

/** A value inside a PDF file. */
export interface IPdfPrimitive {
  /** Writes the value in PDF syntax. */
  save(writer: IPdfWriter): void;
  /** A copy for the document that owns `target`. */
  cloneObject(target: IPdfObjectTable): IPdfPrimitive;
}

/** A page, font, annotation or the like: an object of the engine backed by one PDF value. */
export interface IPdfWrapper {
  readonly element: IPdfPrimitive;
}

/** What values need of the table that owns a document's indirect objects. */
export interface IPdfObjectTable {
  getObject(reference: PdfReference): IPdfPrimitive | undefined;
  /** Told of each reference that is read from the file. */
  noteReference?(objectNumber: number): void;
  /** The one copy that this table's document holds of another document's object. */
  copyOf(source: IPdfPrimitive): IPdfPrimitive;
}

/** Where values write themselves. */
export interface IPdfWriter {
  readonly position: number;
  readonly length: number;
  /** How streams that are held plain are written. */
  readonly compressionLevel: PdfCompressionLevel;
  /** Set while an object is written that has to be encrypted. */
  encryption: IPdfObjectEncryption | undefined;
  write(data: string | number | Uint8Array): void;
  /** The reference under which a holder's object stands in this file. */
  getReference(holder: PdfReferenceHolder): PdfReference;
}

/** Encrypts what belongs to one indirect object. */
export interface IPdfObjectEncryption {
  encryptString(data: Uint8Array): Uint8Array;
  /** May replace entries of the written dictionary, such as /Filter, through `entries`. */
  encryptStream(
    stream: PdfStream,
    data: Uint8Array,
    entries: Map<string, IPdfPrimitive>,
  ): Uint8Array;
}

/** The value behind a wrapper, or the value itself. */
export function toElement(value: IPdfPrimitive | IPdfWrapper): IPdfPrimitive {
  return "element" in value ? value.element : value;
}
