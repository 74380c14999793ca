import type { IPdfPrimitive, PdfReference } from "../primitives/index.ts";

/** An indirect object of a document and the number it is known by. */
export interface PdfObjectInfo {
  readonly object: IPdfPrimitive;
  readonly reference: PdfReference;
  /** Made since the file was read: an update has to bring it along. */
  readonly isNew: boolean;
}

/** A document's indirect objects that were read or numbered so far. */
export class PdfMainObjectCollection {
  readonly #byNumber = new Map<number, PdfObjectInfo>();
  readonly #byObject = new Map<IPdfPrimitive, PdfObjectInfo>();

  add(object: IPdfPrimitive, reference: PdfReference, isNew: boolean): void {
    const info = { object, reference, isNew };
    this.#byNumber.set(reference.objNum, info);
    this.#byObject.set(object, info);
  }

  values(): IterableIterator<PdfObjectInfo> {
    return this.#byNumber.values();
  }

  withNumber(objectNumber: number): PdfObjectInfo | undefined {
    return this.#byNumber.get(objectNumber);
  }

  /** What is known of an object itself, not of one that equals it. */
  lookFor(object: IPdfPrimitive): PdfObjectInfo | undefined {
    return this.#byObject.get(object);
  }

  /** Puts another object in an object's place, under the same number. */
  replace(old: IPdfPrimitive, replacement: IPdfPrimitive): void {
    const info = this.#byObject.get(old);
    if (!info) return;
    this.#byObject.delete(old);
    this.add(replacement, info.reference, info.isNew);
  }

  clear(): void {
    this.#byNumber.clear();
    this.#byObject.clear();
  }
}
