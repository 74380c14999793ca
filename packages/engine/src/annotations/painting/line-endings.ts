// ISO 32000-2, 12.5.6.7: line ending styles.

import { PdfPoint, PdfRectangle } from "../../geometry.ts";
import type { PdfGraphics } from "../../graphics/pdf-graphics.ts";
import { PdfPath } from "../../graphics/pdf-path.ts";
import { type PdfDictionary, PdfName } from "../../primitives/index.ts";
import type { DrawingTools } from "./drawing.ts";

const endingNames = {
  none: "None",
  square: "Square",
  circle: "Circle",
  diamond: "Diamond",
  openArrow: "OpenArrow",
  closedArrow: "ClosedArrow",
  rOpenArrow: "ROpenArrow",
  butt: "Butt",
  rClosedArrow: "RClosedArrow",
  slash: "Slash",
} as const;

export type PdfLineEndingStyle = keyof typeof endingNames;

export function readLineEndings(
  annotation: PdfDictionary,
): [begin: PdfLineEndingStyle, end: PdfLineEndingStyle] {
  const names = annotation.getArray("LE");
  const styles = Object.keys(endingNames) as PdfLineEndingStyle[];
  const read = (index: number) => {
    const name = names?.resolve(index);
    const isNamed = (style: PdfLineEndingStyle) =>
      name instanceof PdfName && name.value === endingNames[style];
    return styles.find(isNamed) ?? "none";
  };
  return [read(0), read(1)];
}

/** One end of a line: where it is, and the direction, in degrees clockwise from the right, that leads into the line. */
export interface LineEnd {
  readonly point: PdfPoint;
  readonly angle: number;
  readonly style: PdfLineEndingStyle;
}

export function move({ x, y }: PdfPoint, angle: number, distance: number): PdfPoint {
  const turn = (angle * Math.PI) / 180;
  return new PdfPoint(x + Math.cos(turn) * distance, y + Math.sin(turn) * distance);
}

/** The direction from one point to another, in degrees clockwise from the right. */
export function angleBetween(from: PdfPoint, to: PdfPoint): number {
  return (Math.atan2(to.y - from.y, to.x - from.x) * 180) / Math.PI;
}

/** The corners of an ending; those of a circle are the corners of its box. None for a plain end. */
export function shapeEnding({ point, angle, style }: LineEnd, lineWidth: number): PdfPoint[] {
  const unit = lineWidth || 1;
  const around = (distance: number, ...turns: number[]) =>
    turns.map((turn) => move(point, turn, distance * unit));
  // An arrow lies inside the line's end, a reversed one outside.
  const arrow = (side: 1 | -1) => {
    const tip = move(point, angle, side * unit);
    const wing = (turn: number) => move(tip, angle + turn, side * 9 * unit);
    return [wing(30), tip, wing(-30)];
  };
  switch (style) {
    case "none":
      return [];
    case "square":
    case "circle":
      return around(3 * Math.SQRT2, 45, 135, 225, 315);
    case "diamond":
      return around(3, 0, 90, 180, 270);
    case "openArrow":
    case "closedArrow":
      return arrow(1);
    case "rOpenArrow":
    case "rClosedArrow":
      return arrow(-1);
    case "butt":
      return around(3, angle + 90, angle - 90);
    case "slash":
      return around(9, angle - 60, angle + 120);
  }
}

const openStyles: ReadonlySet<PdfLineEndingStyle> = new Set([
  "openArrow",
  "rOpenArrow",
  "butt",
  "slash",
]);

export function drawLineEnding(
  graphics: PdfGraphics,
  end: LineEnd,
  { pen, brush, width }: DrawingTools,
): void {
  const corners = shapeEnding(end, width);
  if (end.style === "circle") {
    graphics.drawEllipse(PdfRectangle.around(corners), { pen, brush });
  } else if (!openStyles.has(end.style)) {
    graphics.drawPolygon(corners, { pen, brush });
  } else if (pen) {
    const path = new PdfPath();
    path.addLines(corners);
    graphics.drawPath(path, { pen });
  }
}
