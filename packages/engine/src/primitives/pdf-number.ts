// ISO 32000-2, 7.3.3: numeric objects.

import { PdfArgumentError } from "../errors.ts";
import type { IPdfPrimitive, IPdfWriter } from "./pdf-primitive.ts";

export class PdfNumber implements IPdfPrimitive {
  #value: number;

  constructor(value: number) {
    this.#value = checked(value);
  }

  get value(): number {
    return this.#value;
  }

  set value(value: number) {
    this.#value = checked(value);
  }

  /** The value truncated toward zero. */
  get intValue(): number {
    return Math.trunc(this.#value);
  }

  toString(): string {
    return formatNumber(this.#value);
  }

  save(writer: IPdfWriter): void {
    writer.write(this.toString());
  }

  cloneObject(): PdfNumber {
    return new PdfNumber(this.#value);
  }
}

function checked(value: number): number {
  if (Number.isNaN(value)) throw new PdfArgumentError("is not a number", { value });
  return bounded(value);
}

/** Beyond 1e20 the shortest text has an exponent, which PDF does not know. */
const bounded = (value: number) => Math.max(-1e20, Math.min(1e20, value));

/** A number as PDF writes it: no exponent, at most ten decimals, no trailing zeros. */
export function formatNumber(value: number): string {
  if (Number.isSafeInteger(value)) return String(value);
  const text = bounded(value).toFixed(10);
  let end = text.length;
  while (text.charCodeAt(end - 1) === 48) end--;
  if (text.charCodeAt(end - 1) === 46) end--;
  return text.slice(0, end);
}
