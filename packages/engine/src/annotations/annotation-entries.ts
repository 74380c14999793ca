// ISO 32000-2, 12.5.2: annotation dictionaries.

import { PdfPoint, type PdfRectangle, type PdfTransformationMatrix } from "../geometry.ts";
import { PdfColor } from "../graphics/pdf-color.ts";
import { dereference, PdfArray, type PdfDictionary, type PdfStream } from "../primitives/index.ts";

/** A form that is fitted into a part of the page, in the file's own coordinates. */
export interface Appearance {
  readonly form: PdfStream;
  readonly bounds: PdfRectangle;
  /** What the bounds leave free around the shape, where that differs from what the annotation says. */
  readonly insets?: readonly number[];
}

/** A grey, red-green-blue or CMYK colour; an empty array is no colour. */
export function readColor(dictionary: PdfDictionary, key: string): PdfColor | undefined {
  return PdfColor.fromComponents(dictionary.getArray(key)?.toNumbers() ?? []);
}

/** From 0, clear, to 1, opaque. */
export function readOpacity(annotation: PdfDictionary): number {
  return Math.min(1, Math.max(0, annotation.getNumber("CA") ?? 1));
}

/** The entries that hold positions on the page besides /Rect and /InkList, as pairs of numbers. */
const pointLists = ["QuadPoints", "Vertices", "L", "CL"];

/** Moves everything that an annotation says of its place. */
export function transformPlace(annotation: PdfDictionary, matrix: PdfTransformationMatrix): void {
  const bounds = annotation.getRectangle("Rect");
  if (bounds) annotation.addItems("Rect", PdfArray.fromRectangle(matrix.transformBounds(bounds)));
  for (const key of pointLists) {
    const points = annotation.getArray(key);
    if (points) annotation.addItems(key, transformPoints(points, matrix));
  }
  const lines = annotation.getArray("InkList")?.elements.map(dereference);
  const isLine = (line: unknown) => line instanceof PdfArray;
  if (lines) {
    annotation.setArray(
      "InkList",
      lines.filter(isLine).map((line) => transformPoints(line, matrix)),
    );
  }
}

function transformPoints(points: PdfArray, matrix: PdfTransformationMatrix): PdfArray {
  const numbers = points.toNumbers() ?? [];
  const moved = [];
  for (let i = 0; i + 1 < numbers.length; i += 2) {
    const { x, y } = matrix.transform(new PdfPoint(numbers[i], numbers[i + 1]));
    moved.push(x, y);
  }
  return new PdfArray(moved);
}
