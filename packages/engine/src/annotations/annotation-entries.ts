import type { PdfRectangle } from "../geometry.ts";
import { PdfColor } from "../graphics/pdf-color.ts";
import type { PdfDictionary, PdfStream } from "../primitives/index.ts";

/** A form that is fitted into a part of the page, in the file's own coordinates. */
export interface Appearance {
  readonly form: PdfStream;
  readonly bounds: PdfRectangle;
}

/** A grey, red-green-blue or CMYK colour; an empty array is no colour. */
export function readColor(dictionary: PdfDictionary, key: string): PdfColor | undefined {
  return toColor(dictionary.getArray(key)?.toNumbers() ?? []);
}

export function toColor(components: readonly number[]): PdfColor | undefined {
  const [a, b, c, d] = components.map((value) => Math.min(1, Math.max(0, value)));
  if (components.length === 1) return PdfColor.fromGray(a);
  if (components.length === 3) {
    return new PdfColor(Math.round(255 * a), Math.round(255 * b), Math.round(255 * c));
  }
  return components.length === 4 ? PdfColor.fromCMYK(a, b, c, d) : undefined;
}

/** From 0, clear, to 1, opaque. */
export function readOpacity(annotation: PdfDictionary): number {
  return Math.min(1, Math.max(0, annotation.getNumber("CA") ?? 1));
}
