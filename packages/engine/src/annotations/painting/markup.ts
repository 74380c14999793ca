// ISO 32000-2, 12.5.6.10: text markup annotations.

import { PdfRectangle } from "../../geometry.ts";
import { PdfSolidBrush } from "../../graphics/pdf-brush.ts";
import { PdfColor } from "../../graphics/pdf-color.ts";
import type { PdfGraphics } from "../../graphics/pdf-graphics.ts";
import { PdfPath } from "../../graphics/pdf-path.ts";
import { PdfPen } from "../../graphics/pdf-pen.ts";
import type { PdfPageRotateAngle } from "../../pages/pdf-page-settings.ts";
import type { PdfDictionary } from "../../primitives/index.ts";
import { type Appearance, readColor } from "../annotation-entries.ts";
import { drawAppearance, flip, toPoints } from "./drawing.ts";
import { type PdfTextMarkupAnnotationType, shapeMark } from "./mark-shapes.ts";

/** The /Subtype of each kind of mark. */
export const markNames: Readonly<Record<PdfTextMarkupAnnotationType, string>> = {
  highlight: "Highlight",
  underline: "Underline",
  squiggly: "Squiggly",
  strikethrough: "StrikeOut",
};

const yellow = new PdfColor(255, 255, 0);
const black = new PdfColor(0, 0, 0);

/** What a mark is painted in, also where the file names no colour. */
export function readMarkColor(
  annotation: PdfDictionary,
  type: PdfTextMarkupAnnotationType,
): PdfColor {
  return readColor(annotation, "C") ?? (type === "highlight" ? yellow : black);
}

export function paintMarkup(
  annotation: PdfDictionary,
  type: PdfTextMarkupAnnotationType,
  rotation: PdfPageRotateAngle,
): Appearance | undefined {
  const lines = readLines(annotation).map(flip);
  if (lines.length === 0) return undefined;
  const color = readMarkColor(annotation, type);
  const brush = new PdfSolidBrush(color);
  const bounds = lines.reduce((all, line) => all.union(line));
  const draw = (graphics: PdfGraphics) => {
    for (const { path, lineWidth } of shapeMark(type, lines, rotation)) {
      const pen = lineWidth === undefined ? undefined : new PdfPen(color, { width: lineWidth });
      graphics.drawPath(PdfPath.fromData(path), pen ? { pen } : { brush });
    }
  };
  return drawAppearance(annotation, bounds, draw, "multiply");
}

/**
 * The boxes around the four corners that are given for each line, in the file's own coordinates. Programs list the
 * corners in different orders.
 */
export function readLines(annotation: PdfDictionary): PdfRectangle[] {
  const corners = toPoints(annotation.getArray("QuadPoints"));
  const lines = [];
  for (let at = 0; at + 4 <= corners.length; at += 4) {
    lines.push(flip(PdfRectangle.around(corners.slice(at, at + 4))));
  }
  const bounds = annotation.getRectangle("Rect");
  return lines.length > 0 || !bounds ? lines : [bounds];
}
