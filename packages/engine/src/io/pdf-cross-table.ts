import type { PdfDocument } from "../document/pdf-document.ts";
import {
  type IPdfObjectTable,
  type IPdfPrimitive,
  PdfArray,
  PdfDictionary,
  PdfNull,
  PdfReference,
} from "../primitives/index.ts";
import type { FileCipher } from "../security/file-cipher.ts";
import { decryptObject } from "../security/object-encryption.ts";
import { CrossTable } from "./cross-table.ts";
import { PdfMainObjectCollection } from "./pdf-main-object-collection.ts";

/** A document's object table: finds the objects behind references and gives new ones their numbers. */
export class PdfCrossTable implements IPdfObjectTable {
  readonly document: PdfDocument;
  readonly objects = new PdfMainObjectCollection();
  /** The loaded file, and what it says of its objects; absent for a new document. */
  readonly data: Uint8Array | undefined;
  readonly file: CrossTable | undefined;
  readonly trailer: PdfDictionary;
  #cipher: FileCipher | undefined;
  #nextObjectNumber: number | undefined;
  /** Below this every number is taken. */
  readonly #listedSize: number = 0;
  /** The numbers above that the file refers to, though it has no such objects. */
  readonly #missing = new Set<number>();
  /** Other documents' objects that were copied here: what is shared there is shared here. */
  readonly #copies = new WeakMap<IPdfPrimitive, IPdfPrimitive>();
  readonly #unfilledCopies: [source: IPdfPrimitive, copy: IPdfPrimitive][] = [];
  #isFilling = false;

  constructor(document: PdfDocument, data?: Uint8Array) {
    this.document = document;
    // A plain view: the bytes that Node reads have methods of their own.
    this.data = data && new Uint8Array(data.buffer, data.byteOffset, data.length);
    this.file = this.data && new CrossTable(this.data, this);
    this.#listedSize = this.file?.listedSize ?? 0;
    this.trailer = this.file?.trailer ?? new PdfDictionary();
  }

  /** Asked for at the first new object only: a damaged file is searched whole for its highest number. */
  get nextObjectNumber(): number {
    this.#nextObjectNumber ??= this.file?.size ?? 1;
    return this.#nextObjectNumber;
  }

  /** The first number from a given one on that nothing in the file refers to. */
  freeNumber(from: number): number {
    let number = from;
    while (this.#missing.has(number)) number++;
    return number;
  }

  noteReference(objectNumber: number): void {
    if (objectNumber >= this.#listedSize) this.#missing.add(objectNumber);
  }

  get documentCatalog(): PdfDictionary | undefined {
    return this.trailer.getDictionary("Root");
  }

  /** Holds the keys of an encrypted file; set once that is known, also when it has none. */
  get cipher(): FileCipher | undefined {
    return this.#cipher;
  }

  set cipher(cipher: FileCipher | undefined) {
    this.#cipher = cipher;
    if (this.file) this.file.cipher = cipher;
  }

  getObject({ objNum }: PdfReference): IPdfPrimitive | undefined {
    const known = this.objects.withNumber(objNum);
    if (known) return known.object;
    const object = this.file?.getObject(objNum);
    if (!object) return undefined;
    const reference = new PdfReference(objNum, this.file!.generation(objNum));
    // Known before it is decrypted: its own entries may lead back to it.
    this.objects.add(object, reference, false);
    if (this.#cipher && !this.file!.isInObjectStream(objNum)) {
      decryptObject(object, reference, this.#cipher);
    }
    return object;
  }

  /** The reference of an indirect object; one that has none yet gets the next free number. */
  getReference(object: IPdfPrimitive): PdfReference {
    const known = this.objects.lookFor(object);
    if (known) return known.reference;
    const reference = new PdfReference(this.freeNumber(this.nextObjectNumber), 0);
    this.#nextObjectNumber = reference.objNum + 1;
    this.objects.add(object, reference, true);
    return reference;
  }

  hasCopyOf(source: IPdfPrimitive): boolean {
    return this.#copies.has(source);
  }

  copyOf(source: IPdfPrimitive): IPdfPrimitive {
    const known = this.#copies.get(source);
    if (known) return known;
    if (!(source instanceof PdfDictionary || source instanceof PdfArray)) {
      const copy = source.cloneObject(this);
      this.#copies.set(source, copy);
      return copy;
    }
    if (source instanceof PdfDictionary) {
      if (source.isPage) return new PdfNull();
      if (source.getName("Type") === "Catalog") return this.document.helper.catalog;
    }
    const copy = source.createCopy();
    this.#copies.set(source, copy);
    this.#unfilledCopies.push([source, copy]);
    if (!this.#isFilling) this.#fillCopies();
    return copy;
  }

  /** A list instead of recursion: references may lead from object to object any number of times. */
  #fillCopies(): void {
    const filled = [];
    this.#isFilling = true;
    try {
      for (let next = this.#unfilledCopies.pop(); next; next = this.#unfilledCopies.pop()) {
        filled.push(next);
        const [source, copy] = next as [PdfDictionary, PdfDictionary];
        source.fillCopy(copy, this);
      }
    } catch (error) {
      // Half a copy must not stand in for its source the next time.
      for (const [source] of [...filled, ...this.#unfilledCopies]) this.#copies.delete(source);
      this.#unfilledCopies.length = 0;
      throw error;
    } finally {
      this.#isFilling = false;
    }
  }

  dispose(): void {
    this.objects.clear();
  }
}
