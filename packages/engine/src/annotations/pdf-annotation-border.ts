// ISO 32000-2, 12.5.4: border styles.

import type { PdfColor } from "../graphics/pdf-color.ts";
import { PdfPen } from "../graphics/pdf-pen.ts";
import {
  type IPdfPrimitive,
  PdfArray,
  PdfDictionary,
  PdfName,
  PdfNumber,
} from "../primitives/index.ts";

const styleNames = {
  solid: "S",
  dashed: "D",
  beveled: "B",
  inset: "I",
  underline: "U",
  dot: "D",
} as const;

/** A file can't tell "dot" from "dashed": both are read as "dashed". */
export type PdfBorderStyle = keyof typeof styleNames;

/**
 * The border of an annotation or a form field, read from its dictionary on demand and written there at once. A file has
 * it as a style dictionary or as an older array; where both stand, viewers follow the dictionary.
 */
export class PdfAnnotationBorder {
  readonly #annotation: PdfDictionary;
  readonly #onChange: () => void;

  /** @internal */
  constructor(annotation: PdfDictionary, onChange = () => {}) {
    this.#annotation = annotation;
    this.#onChange = onChange;
  }

  /** In points; 0 is no border. */
  get width(): number {
    const width = this.#style ? this.#style.getNumber("W") : this.#numberAt(2);
    return Math.max(0, width ?? 1);
  }

  set width(value: number) {
    if (value === this.width) return;
    // Links are told apart by whether their array shows a border.
    if (this.#array) this.#writeArray(2, value);
    this.#writeStyle("W", new PdfNumber(value));
  }

  get borderStyle(): PdfBorderStyle {
    if (!this.#style) return this.dashArray.length > 0 ? "dashed" : "solid";
    const name = this.#style.getName("S");
    const styles = Object.keys(styleNames) as PdfBorderStyle[];
    return styles.find((style) => styleNames[style] === name) ?? "solid";
  }

  set borderStyle(value: PdfBorderStyle) {
    if (value !== this.borderStyle) this.#writeStyle("S", new PdfName(styleNames[value]));
  }

  /** Lengths of dashes and gaps in turn, in points; empty when the file names none. */
  get dashArray(): readonly number[] {
    const dashes = this.#style ? this.#style.getArray("D") : this.#array?.resolve(3);
    const lengths = (dashes instanceof PdfArray && dashes.toNumbers()) || [];
    const isUsable = lengths.every((length) => length >= 0) && lengths.some((length) => length > 0);
    return isUsable ? lengths : [];
  }

  set dashArray(value: readonly number[]) {
    this.#writeStyle("D", new PdfArray(value));
  }

  /** The rounding of the corners, which most viewers leave out. */
  get horizontalRadius(): number {
    return this.#numberAt(0) ?? 0;
  }

  set horizontalRadius(value: number) {
    if (value !== this.horizontalRadius) this.#writeArray(0, value);
  }

  get verticalRadius(): number {
    return this.#numberAt(1) ?? 0;
  }

  set verticalRadius(value: number) {
    if (value !== this.verticalRadius) this.#writeArray(1, value);
  }

  get #style(): PdfDictionary | undefined {
    return this.#annotation.getDictionary("BS");
  }

  get #array(): PdfArray | undefined {
    return this.#annotation.getArray("Border");
  }

  #numberAt(index: number): number | undefined {
    const value = this.#array?.resolve(index);
    return value instanceof PdfNumber ? value.value : undefined;
  }

  // The entries are replaced, not altered: annotations of a file may share them.

  #writeStyle(key: string, value: IPdfPrimitive): void {
    const style = new PdfDictionary(this.#style);
    if (!this.#style) {
      style.setNumber("W", this.width);
      style.setName("S", styleNames[this.borderStyle]);
      if (this.dashArray.length > 0) style.setArray("D", this.dashArray);
    }
    style.addItems(key, value);
    this.#annotation.addItems("BS", style);
    this.#onChange();
  }

  #writeArray(index: number, value: number): void {
    const numbers = [this.horizontalRadius, this.verticalRadius, this.width];
    numbers[index] = value;
    const dashes = this.#array?.elements.slice(3) ?? [];
    this.#annotation.setArray("Border", [...numbers, ...dashes]);
    this.#onChange();
  }
}

/** The pen that draws a border in a colour; undefined where there is nothing to draw. */
export function createBorderPen(
  color: PdfColor | undefined,
  {
    width,
    borderStyle,
    dashArray,
  }: Pick<PdfAnnotationBorder, "width" | "borderStyle" | "dashArray">,
): PdfPen | undefined {
  if (!color || width === 0) return undefined;
  if (borderStyle !== "dashed") return new PdfPen(color, { width });
  const dashes = dashArray.length > 0 ? dashArray : [3];
  return new PdfPen(color, {
    width,
    dashStyle: "custom",
    // A pen counts its dashes in its own width.
    dashPattern: dashes.map((length) => length / width),
  });
}
