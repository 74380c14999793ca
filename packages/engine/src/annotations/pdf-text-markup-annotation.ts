// ISO 32000-2, 12.5.6.10: text markup annotations.

import { PdfArgumentError } from "../errors.ts";
import type { PdfRectangle } from "../geometry.ts";
import type { PdfColor } from "../graphics/pdf-color.ts";
import { PdfArray } from "../primitives/index.ts";
import type { PdfTextMarkupAnnotationType } from "./painting/mark-shapes.ts";
import { markNames, readLines, readMarkColor } from "./painting/markup.ts";
import { type AnnotationSource, createSource, PdfAnnotation } from "./pdf-annotation.ts";

export interface PdfTextMarkupAnnotationOptions {
  /** The line of text to mark; `boundsCollection` takes more of them. */
  readonly bounds: PdfRectangle;
  readonly text?: string;
  readonly color: PdfColor;
}

const types = Object.keys(markNames) as PdfTextMarkupAnnotationType[];

/** Marks lines of text: highlights them unless `textMarkupAnnotationType` is set. */
export class PdfTextMarkupAnnotation extends PdfAnnotation {
  constructor(options: PdfTextMarkupAnnotationOptions);
  /** @internal */
  constructor(source: AnnotationSource);
  constructor(source: PdfTextMarkupAnnotationOptions | AnnotationSource) {
    super("element" in source ? source : createSource(markNames.highlight));
    if ("element" in source) return;
    const { bounds, text = "", color } = source;
    if (color.isEmpty) throw new PdfArgumentError("TextMarkupColor is not null", { name: "color" });
    this.boundsCollection = [bounds];
    this.text = text;
    this.color = color;
  }

  get textMarkupAnnotationType(): PdfTextMarkupAnnotationType {
    const name = this.element.getName("Subtype")?.toLowerCase();
    return types.find((type) => markNames[type].toLowerCase() === name) ?? "highlight";
  }

  set textMarkupAnnotationType(value: PdfTextMarkupAnnotationType) {
    if (value === this.textMarkupAnnotationType) return;
    this.element.setName("Subtype", markNames[value]);
    this.lookChanged();
  }

  /** What the mark is painted in, also where the file names no colour. */
  get shownColor(): PdfColor {
    return readMarkColor(this.element, this.textMarkupAnnotationType);
  }

  /** The boxes of the marked lines, counted like `bounds`. */
  get boundsCollection(): readonly PdfRectangle[] {
    return readLines(this.element).map((line) => this.fromNative.transformBounds(line));
  }

  set boundsCollection(lines: readonly PdfRectangle[]) {
    if (lines.length === 0) return;
    const places = lines.map((line) => this.toNative.transformBounds(line));
    // The upper corners, then the lower ones.
    const corners = places.flatMap(({ x, y, right, maxY }) => [
      x,
      maxY,
      right,
      maxY,
      x,
      y,
      right,
      y,
    ]);
    this.element.setArray("QuadPoints", corners);
    const bounds = places.reduce((all, place) => all.union(place));
    this.element.addItems("Rect", PdfArray.fromRectangle(bounds));
    this.lookChanged();
  }
}
