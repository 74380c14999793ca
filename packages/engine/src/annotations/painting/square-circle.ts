// ISO 32000-2, 12.5.6.8: square and circle annotations.

import { PdfPoint, type PdfRectangle } from "../../geometry.ts";
import type { PdfDictionary } from "../../primitives/index.ts";
import type { Appearance } from "../annotation-entries.ts";
import { drawCloud, readCloudIntensity } from "./cloud-border.ts";
import { drawAppearance, flip, inset, readAreaTools, readInsets } from "./drawing.ts";

/** The corners that a cloud around an ellipse is laid along. */
const ellipseCorners = 20;

/** A rectangle or an ellipse in the annotation's rectangle, with a plain border or a cloud's. */
export function paintSquareOrCircle(
  annotation: PdfDictionary,
  isCircle: boolean,
): Appearance | undefined {
  const rectangle = annotation.getRectangle("Rect");
  if (!rectangle) return undefined;
  const tools = readAreaTools(annotation);
  const edge = tools.width / 2;
  const intensity = readCloudIntensity(annotation);
  const given = readInsets(annotation);
  // Arcs need room around the shape.
  const room = given || intensity === 0 ? 0 : 5 * intensity + edge;
  // A negative inset grows the rectangle. With width 2, intensity 1 and no insets given, room is
  // 6, and the inset below brings the shape back to the original rectangle.
  const bounds = flip(rectangle).inset(-room);
  const insets = given ?? [room, room, room, room];
  const shape = inset(bounds, insets);
  // In that example an ellipse gets 6 - 1 = 5, a rectangle 4.25.
  const radius = isCircle ? insets[0] - edge : 4.25 * intensity;
  const appearance = drawAppearance(annotation, bounds, (graphics) => {
    // Given insets no wider than half the line leave an ellipse no radius, so it gets a plain
    // border.
    if (intensity > 0 && radius > 0) {
      drawCloud(graphics, isCircle ? aroundEllipse(shape) : cornersOf(shape), radius, tools);
    } else if (isCircle) {
      graphics.drawEllipse(shape.inset(edge), tools);
    } else {
      graphics.drawRectangle(shape.inset(edge), tools);
    }
  });
  // The grown bounds become the new Rect, so the insets must be stored with them to keep the
  // shape's place.
  return room > 0 ? { ...appearance, insets } : appearance;
}

function cornersOf({ x, y, right, bottom }: PdfRectangle): PdfPoint[] {
  return [
    new PdfPoint(x, y),
    new PdfPoint(right, y),
    new PdfPoint(right, bottom),
    new PdfPoint(x, bottom),
  ];
}

/**
 * Steps are equal in angle, not length, so points crowd at the ends of a long ellipse. Index 5
 * gives a quarter turn: x + width / 2, y + height.
 */
function aroundEllipse({ x, y, width, height }: PdfRectangle): PdfPoint[] {
  return Array.from({ length: ellipseCorners }, (_, index) => {
    const angle = (index / ellipseCorners) * 2 * Math.PI;
    return new PdfPoint(
      x + (width / 2) * (1 + Math.cos(angle)),
      y + (height / 2) * (1 + Math.sin(angle)),
    );
  });
}
