// ISO 32000-2, 7.3.10: indirect objects.

import { PdfName } from "./pdf-name.ts";
import { PdfNull } from "./pdf-null.ts";
import { PdfNumber } from "./pdf-number.ts";
import {
  type IPdfObjectTable,
  type IPdfPrimitive,
  type IPdfWrapper,
  type IPdfWriter,
  toElement,
} from "./pdf-primitive.ts";
import type { PdfReference } from "./pdf-reference.ts";

/** Stands for an indirect object: one read from a file on demand, or one made by the engine. */
export class PdfReferenceHolder implements IPdfPrimitive {
  /** The number the file was read with; absent for an object that has none yet. */
  readonly reference: PdfReference | undefined;
  readonly #object: IPdfPrimitive | undefined;
  readonly #table: IPdfObjectTable | undefined;

  constructor(object: IPdfPrimitive | IPdfWrapper);
  constructor(object: undefined, reference: PdfReference, table: IPdfObjectTable);
  constructor(
    object: IPdfPrimitive | IPdfWrapper | undefined,
    reference?: PdfReference,
    table?: IPdfObjectTable,
  ) {
    this.#object = object && toElement(object);
    this.reference = reference;
    this.#table = table;
  }

  static fromReference(reference: PdfReference, table: IPdfObjectTable): PdfReferenceHolder {
    return new PdfReferenceHolder(undefined, reference, table);
  }

  /** The object itself; undefined when the file does not have it. */
  get object(): IPdfPrimitive | undefined {
    if (this.#object) return this.#object;
    return this.#table?.getObject(this.reference!);
  }

  save(writer: IPdfWriter): void {
    writer.write(writer.getReference(this).toString());
  }

  cloneObject(target: IPdfObjectTable): IPdfPrimitive {
    const { object } = this;
    if (!object) return new PdfNull();
    if (object instanceof PdfNumber || object instanceof PdfName) return object.cloneObject();
    const copy = target.copyOf(object);
    return copy instanceof PdfNull ? copy : new PdfReferenceHolder(copy);
  }
}

/** The object behind a reference; any other value as it is. */
export function dereference(value: IPdfPrimitive | undefined): IPdfPrimitive | undefined {
  return value instanceof PdfReferenceHolder ? value.object : value;
}
