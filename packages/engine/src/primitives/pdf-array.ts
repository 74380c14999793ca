// ISO 32000-2, 7.3.6: array objects.

import { PdfArgumentError } from "../errors.ts";
import { PdfRectangle } from "../geometry.ts";
import { PdfName } from "./pdf-name.ts";
import { PdfNumber } from "./pdf-number.ts";
import type { IPdfObjectTable, IPdfPrimitive, IPdfWriter } from "./pdf-primitive.ts";
import { dereference } from "./pdf-reference-holder.ts";

export class PdfArray implements IPdfPrimitive {
  /** The items in order, references not followed. */
  readonly elements: IPdfPrimitive[] = [];
  #changed = false;

  constructor(values: readonly (number | IPdfPrimitive)[] = []) {
    for (const value of values) {
      this.elements.push(typeof value === "number" ? new PdfNumber(value) : value);
    }
  }

  static fromRectangle(rectangle: PdfRectangle): PdfArray {
    return new PdfArray([rectangle.x, rectangle.y, rectangle.right, rectangle.bottom]);
  }

  get count(): number {
    return this.elements.length;
  }

  /** Whether the array, or a container held directly in it, changed since it was read. */
  get changed(): boolean {
    return this.#changed || this.elements.some(isChanged);
  }

  at(index: number): IPdfPrimitive | undefined {
    return this.elements[index];
  }

  /** The item behind a reference. */
  resolve(index: number): IPdfPrimitive | undefined {
    return dereference(this.elements[index]);
  }

  /** The items, or the first of them, as numbers; undefined when one of them is something else. */
  toNumbers(maxCount = this.count): number[] | undefined {
    const numbers: number[] = [];
    for (let index = 0; index < Math.min(maxCount, this.count); index++) {
      const value = this.resolve(index);
      if (!(value instanceof PdfNumber)) return undefined;
      numbers.push(value.value);
    }
    return numbers;
  }

  /** The rectangle between two opposite corners, in the file's own coordinates. */
  toRectangle(): PdfRectangle {
    const corners = this.toNumbers(4);
    if (corners?.length !== 4)
      throw new PdfArgumentError("Can't convert to rectangle.", { code: "damaged" });
    const [a, b, c, d] = corners;
    return new PdfRectangle(Math.min(a, c), Math.min(b, d), Math.abs(a - c), Math.abs(b - d));
  }

  add(element: IPdfPrimitive): void {
    this.elements.push(element);
    this.#changed = true;
  }

  insert(index: number, element: IPdfPrimitive): void {
    if (index > this.elements.length) {
      throw new PdfArgumentError(`index out of range ${index}`, { name: "index", value: index });
    }
    this.elements.splice(index, 0, element);
    this.#changed = true;
  }

  removeAt(index: number): void {
    this.elements.splice(index, 1);
    this.#changed = true;
  }

  remove(element: IPdfPrimitive): void {
    const index = this.indexOf(element);
    if (index >= 0) this.removeAt(index);
  }

  indexOf(element: IPdfPrimitive): number {
    return element instanceof PdfName
      ? this.elements.findIndex((item) => element.equals(item))
      : this.elements.indexOf(element);
  }

  contains(element: IPdfPrimitive): boolean {
    return this.indexOf(element) >= 0;
  }

  clear(): void {
    this.elements.length = 0;
    this.#changed = true;
  }

  modify(): void {
    this.#changed = true;
  }

  /** Counts the present content as unchanged. */
  freezeChanges(): void {
    this.#changed = false;
  }

  save(writer: IPdfWriter): void {
    writer.write("[");
    this.elements.forEach((element, index) => {
      if (index > 0) writer.write(" ");
      element.save(writer);
    });
    writer.write("]");
  }

  cloneObject(target: IPdfObjectTable): PdfArray {
    const copy = this.createCopy();
    this.fillCopy(copy, target);
    return copy;
  }

  /** Copying has two steps, so that a copy is known before what it refers to is copied. */
  createCopy(): PdfArray {
    return new PdfArray();
  }

  fillCopy(copy: PdfArray, target: IPdfObjectTable): void {
    for (const element of this.elements) copy.elements.push(element.cloneObject(target));
  }
}

/** Whether a directly held container changed. */
export function isChanged(value: IPdfPrimitive): boolean {
  return "changed" in value && value.changed === true;
}
