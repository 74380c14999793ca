// ISO 32000-2, 7.5: file structure.

import type { PdfCompressionLevel } from "../compression/pdf-compression-level.ts";
import {
  type IPdfObjectEncryption,
  type IPdfPrimitive,
  PdfDictionary,
  PdfReference,
  PdfStream,
} from "../primitives/index.ts";
import { CrossReferenceWriter } from "./cross-reference-writer.ts";
import type { PdfCrossTable } from "./pdf-cross-table.ts";
import { PdfWriter } from "./pdf-writer.ts";
import type { SavedObjects } from "./saved-objects.ts";

/**
 * What stays the same for one run of writing. The encryption is a function because it is asked
 * anew for each indirect object, with that object's own reference.
 */
export interface FileWriterOptions {
  /** What stands after "%PDF-". */
  readonly version: string;
  readonly compressionLevel: PdfCompressionLevel;
  /** The encryption of one indirect object; absent when the file is written in clear. */
  readonly encryptionOf?: (reference: PdfReference) => IPdfObjectEncryption;
}

const objectsPerStream = 100;

export function writeWholeFile(
  trailer: PdfDictionary,
  objects: SavedObjects,
  options: FileWriterOptions,
): Uint8Array {
  // No old data are passed, so offsets count from byte 0. The objects come before the table, which
  // can list only what has been recorded by then.
  const output = new Output(objects, options);
  output.writeHeader();
  output.writeObjects();
  output.writeTable(trailer);
  return output.writer.toBytes();
}

/** Writes the loaded file as it is, followed by the given objects, or only what is added to it. */
export function writeUpdate(
  table: PdfCrossTable,
  objects: SavedObjects,
  options: FileWriterOptions,
  isAddition: boolean,
): Uint8Array {
  // Works only for a table that was loaded from a file.
  const file = table.file!;
  const output = new Output(objects, options, table.data, file.headerOffset);
  const trailer = new PdfDictionary();
  // Goes into a new dictionary, so the loaded trailer stays as it was.
  for (const [key, value] of table.trailer.entries()) {
    if (!sectionKeys.has(key)) trailer.addItems(key, value);
  }
  // Undefined when the file's own sections told everything; then "Prev" leads to them. Otherwise
  // the new section lists all objects itself and must not lead back to sections that can't be
  // relied on.
  const entries = file.completedEntries;
  if (!entries) trailer.setNumber("Prev", file.startCrossReference);
  output.writeHeader();
  if (file.isCrossReferenceStream) output.writePackedObjects(table.documentCatalog);
  else output.writeObjects();
  // Others would not find what only a search of the file brought to light.
  if (entries) output.references.addEntries(entries);
  // A plain table has no way to say that an object is packed into a stream, so one packed entry,
  // even one found by a search, calls for a cross-reference stream.
  if (file.isCrossReferenceStream || output.references.hasPacked) {
    output.writeCrossReferenceStream(trailer);
  } else {
    output.writeTable(trailer);
  }
  return output.writer.toBytes(isAddition);
}

/** What a trailer says of its own section only. */
const sectionKeys = new Set(
  "Size Prev XRefStm Type W Index Length Filter DecodeParms F FFilter FDecodeParms DL".split(" "),
);

/**
 * Writes the parts of a file in order and records in `references` where each object begins. The
 * header comes first, then the objects, and the table or cross-reference stream last, as it is
 * made from those records.
 */
class Output {
  readonly writer: PdfWriter;
  readonly #saved: SavedObjects;
  readonly #options: FileWriterOptions;
  /** The byte from which the file counts its offsets. */
  readonly #origin: number;
  readonly references = new CrossReferenceWriter();
  /**
   * One above the highest object number in use; it grows with each stream added here and ends up
   * as "Size".
   */
  #size: number;

  constructor(saved: SavedObjects, options: FileWriterOptions, old?: Uint8Array, origin = 0) {
    this.writer = new PdfWriter(saved.getReference, options.compressionLevel, old);
    this.#saved = saved;
    this.#options = options;
    this.#origin = origin;
    this.#size = saved.size;
  }

  /**
   * With a header at byte 10, an object at byte 5010 gets the offset 5000.
   */
  get #offset(): number {
    return this.writer.position - this.#origin;
  }

  writeHeader(): void {
    this.writer.write(`%PDF-${this.#options.version}\r\n`);
    // Bytes above 127 tell programs that copy files that this one is not text.
    this.writer.write(new Uint8Array([37, 131, 146, 250, 254, 13, 10]));
  }

  writeObjects(): void {
    for (const [object, reference] of this.#saved.references) this.#writeObject(object, reference);
  }

  /** Puts the objects that may stand there into object streams and writes the others one by one. */
  writePackedObjects(catalog: PdfDictionary | undefined): void {
    const packed: [IPdfPrimitive, PdfReference][] = [];
    for (const [object, reference] of this.#saved.references) {
      // A packed object has generation 0 by definition, and a stream can't stand inside another
      // one.
      const mayBePacked =
        reference.genNum === 0 &&
        object !== catalog &&
        !(object instanceof PdfStream) &&
        !(object instanceof PdfDictionary && !object.archive);
      if (mayBePacked) packed.push([object, reference]);
      else this.#writeObject(object, reference);
    }
    // 250 objects give streams of 100, 100 and 50; none give no stream.
    for (let start = 0; start < packed.length; start += objectsPerStream) {
      this.#writeObjectStream(packed.slice(start, start + objectsPerStream));
    }
  }

  #writeObjectStream(members: readonly (readonly [IPdfPrimitive, PdfReference])[]): void {
    const reference = this.#newReference();
    // This writer gets no encryption: the stream around the members is encrypted as a whole.
    const content = new PdfWriter(this.#saved.getReference, this.#options.compressionLevel);
    let index = "";
    members.forEach(([object, { objNum }], place) => {
      this.references.addPacked(objNum, reference.objNum, place);
      // Taken before the member is saved. If object 12 takes 20 bytes and a line end, the index
      // reads "12 0", then "15 22" for object 15.
      index += `${objNum} ${content.position}\r\n`;
      object.save(content);
      content.write("\r\n");
    });
    const stream = new PdfStream();
    stream.setName("Type", "ObjStm");
    stream.setNumber("N", members.length);
    // The index is plain ASCII, so its length in characters is its length in bytes. In that
    // example it is 6 + 7 = 13, and object 15 begins at 13 + 22 = 35.
    stream.setNumber("First", index.length);
    stream.write(index);
    stream.write(content.toBytes());
    this.#writeObject(stream, reference);
  }

  #newReference(): PdfReference {
    const reference = new PdfReference(this.#saved.freeNumber(this.#size), 0);
    this.#size = reference.objNum + 1;
    return reference;
  }

  #writeObject(object: IPdfPrimitive, reference: PdfReference): void {
    const { writer } = this;
    // Recorded before anything is written, since an entry has to lead to the object's number.
    this.references.addObject(reference.objNum, reference.genNum, this.#offset);
    writer.write(`${reference.objNum} ${reference.genNum} obj\r\n`);
    // Set after the object's header and cleared after its value, so that only the value is
    // encrypted.
    writer.encryption = this.#options.encryptionOf?.(reference);
    object.save(writer);
    writer.encryption = undefined;
    // Dictionaries and streams end their last line themselves.
    writer.write(object instanceof PdfDictionary ? "endobj\r\n" : "\r\nendobj\r\n");
  }

  writeTable(trailer: PdfDictionary): void {
    const start = this.#offset;
    // A copy keeps "Size" out of the caller's dictionary.
    const written = new PdfDictionary(trailer);
    written.setNumber("Size", this.#size);
    this.writer.write(`xref\r\n${this.references.toTable()}trailer\r\n`);
    written.save(this.writer);
    this.#writeEnd(start);
  }

  writeCrossReferenceStream(trailer: PdfDictionary): void {
    const start = this.#offset;
    const reference = this.#newReference();
    // The stream lists itself, so its entry must be there before `toStream`. Nothing is written in
    // between, so `start` is still right when the object follows.
    this.references.addObject(reference.objNum, 0, start);
    const stream = this.references.toStream(trailer);
    stream.setNumber("Size", this.#size);
    this.#writeObject(stream, reference);
    this.#writeEnd(start);
  }

  #writeEnd(start: number): void {
    this.writer.write(`\r\nstartxref\r\n${start}\r\n%%EOF\r\n`);
  }
}
