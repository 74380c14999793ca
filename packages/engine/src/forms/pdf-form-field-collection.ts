/*
 * Keeps a form's fields for lookup by position and for iteration, until a save removes those it
 * flattened.
 */
import { PdfArgumentError } from "../errors.ts";
import type { PdfField } from "./pdf-field.ts";

/** A form's fields in their order. */
export class PdfFormFieldCollection implements Iterable<PdfField> {
  #fields: PdfField[];

  /** @internal */
  constructor(fields: PdfField[]) {
    this.#fields = fields;
  }

  get count(): number {
    return this.#fields.length;
  }

  at(index: number): PdfField {
    const field = this.#fields[index];
    // Also for -1, which doesn't count from the end here.
    if (!field) throw new PdfArgumentError("index", { name: "index", value: index });
    return field;
  }

  [Symbol.iterator](): Iterator<PdfField> {
    return this.#fields.values();
  }

  /** @internal */
  remove(gone: readonly PdfField[]): void {
    const removed = new Set(gone);
    // Makes a new array, so a loop already under way goes on over the old one.
    this.#fields = this.#fields.filter((field) => !removed.has(field));
  }
}
