import { PdfPoint, PdfRectangle } from "../../geometry.ts";
import { PdfSolidBrush } from "../../graphics/pdf-brush.ts";
import { PdfColor } from "../../graphics/pdf-color.ts";
import type { PdfGraphics, PdfShapeTools } from "../../graphics/pdf-graphics.ts";
import { PdfTemplate } from "../../graphics/pdf-template.ts";
import type { PdfBlendMode } from "../../graphics/pdf-transparency.ts";
import type { PdfArray, PdfDictionary } from "../../primitives/index.ts";
import { type Appearance, readColor, readOpacity } from "../annotation-entries.ts";
import { createBorderPen, PdfAnnotationBorder } from "../pdf-annotation-border.ts";

// What is painted here is drawn where it stands on the page. Its points count from the origin of the file's own
// coordinates, with y growing down as in all drawing: (x, y) in a file is (x, -y) here.

/** Whole pairs of numbers; none when an entry is something else. */
export function toPoints(array: PdfArray | undefined): PdfPoint[] {
  const numbers = array?.toNumbers() ?? [];
  const points = [];
  for (let i = 0; i + 1 < numbers.length; i += 2) {
    points.push(new PdfPoint(numbers[i], -numbers[i + 1]));
  }
  return points;
}

/** Turns a rectangle over, either way. */
export function flip({ x, maxY, width, height }: PdfRectangle): PdfRectangle {
  return new PdfRectangle(x, -maxY, width, height);
}

/** What an annotation's rectangle leaves free at the left, top, right and bottom of what is drawn in it. */
export function readInsets(annotation: PdfDictionary): readonly number[] | undefined {
  const insets = annotation.getArray("RD")?.toNumbers();
  const bounds = annotation.getRectangle("Rect");
  if (insets?.length !== 4 || !bounds || insets.some((inset) => inset < 0)) return undefined;
  const [left, top, right, bottom] = insets;
  const isInside = left + right < bounds.width && top + bottom < bounds.height;
  return isInside ? insets : undefined;
}

export function inset(
  { x, y, width, height }: PdfRectangle,
  [left, top, right, bottom]: readonly number[],
): PdfRectangle {
  return new PdfRectangle(x + left, y + top, width - left - right, height - top - bottom);
}

/** Draws a form for an annotation, as opaque as that is, that shows what lies inside the bounds. */
export function drawAppearance(
  annotation: PdfDictionary,
  bounds: PdfRectangle,
  draw: (graphics: PdfGraphics) => void,
  mode?: PdfBlendMode,
): Appearance {
  const place = flip(bounds);
  const template = PdfTemplate.fromRect(place);
  template.hasTopLeftOrigin = false;
  const graphics = template.graphics!;
  graphics.setTransparency(readOpacity(annotation), mode);
  draw(graphics);
  return { form: template.element, bounds: place };
}

/** What an annotation is drawn with. */
export interface DrawingTools extends PdfShapeTools {
  /** The border's. */
  readonly width: number;
}

const black = new PdfColor(0, 0, 0);

/** The tools for lines, and for the shapes at their ends. Without a colour they are black. */
export function readLineTools(annotation: PdfDictionary): DrawingTools {
  const border = new PdfAnnotationBorder(annotation);
  const pen = createBorderPen(readColor(annotation, "C") ?? black, border);
  const inside = readColor(annotation, "IC");
  return { width: border.width, pen, brush: inside && new PdfSolidBrush(inside) };
}

/** The tools for areas, which need no border where they are filled. */
export function readAreaTools(annotation: PdfDictionary): DrawingTools {
  const tools = readLineTools(annotation);
  return tools.brush && !readColor(annotation, "C") ? { ...tools, pen: undefined } : tools;
}
