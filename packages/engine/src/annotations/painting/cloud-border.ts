// ISO 32000-2, 12.5.4: border effects.

import { PdfPoint, PdfRectangle } from "../../geometry.ts";
import type { PdfGraphics, PdfShapeTools } from "../../graphics/pdf-graphics.ts";
import { PdfPath } from "../../graphics/pdf-path.ts";
import type { PdfDictionary } from "../../primitives/index.ts";

/** How strongly a border is to look like a cloud's: 1 or 2 as a rule, 0 for a plain one. */
export function readCloudIntensity(annotation: PdfDictionary): number {
  const effect = annotation.getDictionary("BE");
  return effect?.getName("S") === "C" ? Math.max(0, effect.getNumber("I") ?? 0) : 0;
}

/** More than this many arcs are too small to be seen as such. */
const maxArcs = 5000;

/** How far the circles of two neighbours stand apart, in diameters. */
const spacing = 0.833;

/** How far an arc's line runs on into the cloud, in degrees. */
const overlap = 180 / Math.PI / 3;

/** Draws a closed outline whose border consists of arcs that bulge out. */
export function drawCloud(
  graphics: PdfGraphics,
  outline: readonly PdfPoint[],
  radius: number,
  { pen, brush }: PdfShapeTools,
): void {
  const centers = placeArcs(isClockwise(outline) ? outline : outline.toReversed(), radius);
  if (centers.length < 2) {
    graphics.drawPolygon(outline, { pen, brush });
    return;
  }
  const area = new PdfPath();
  const line = new PdfPath();
  centers.forEach((center, index) => {
    const before = centers[(index || centers.length) - 1];
    const after = centers[(index + 1) % centers.length];
    const start = crossing(center, before, radius, 1);
    const end = crossing(center, after, radius, -1);
    const sweep = (((end - start) % 360) + 360) % 360;
    const circle = PdfRectangle.around([
      new PdfPoint(center.x - radius, center.y - radius),
      new PdfPoint(center.x + radius, center.y + radius),
    ]);
    area.addArc(circle, start, sweep);
    line.addArc(circle, start, sweep + overlap);
  });
  area.closeFigure();
  line.closeFigure();
  if (brush) graphics.drawPath(area, { brush });
  if (pen) graphics.drawPath(line, { pen });
}

/** The angle, in degrees, at which a circle crosses its neighbour: on the outer side of the outline. */
function crossing(center: PdfPoint, neighbor: PdfPoint, radius: number, side: 1 | -1): number {
  const [dx, dy] = [neighbor.x - center.x, neighbor.y - center.y];
  const half = Math.min(1, Math.hypot(dx, dy) / 2 / radius);
  return ((Math.atan2(dy, dx) + side * Math.acos(half)) * 180) / Math.PI;
}

/** The centres of the arcs, along the outline; none when they would be too many. */
function placeArcs(outline: readonly PdfPoint[], radius: number): PdfPoint[] {
  const step = spacing * 2 * radius;
  const edges = outline.map((to, index) => {
    const from = outline[(index || outline.length) - 1];
    return { from, to, length: Math.hypot(to.x - from.x, to.y - from.y) };
  });
  const total = edges.reduce((sum, { length }) => sum + length, 0);
  if (!(total / step < maxArcs)) return [];
  return edges.flatMap(({ from, to, length }) => {
    const count = Math.ceil(length / step - 0.1);
    return Array.from({ length: Math.max(0, count) }, (_, index) => {
      const part = (index * step) / length;
      return new PdfPoint(from.x + part * (to.x - from.x), from.y + part * (to.y - from.y));
    });
  });
}

/** As it is seen, y growing down. */
function isClockwise(outline: readonly PdfPoint[]): boolean {
  const area = outline.reduce((sum, { x, y }, index) => {
    const before = outline[(index || outline.length) - 1];
    return sum + before.x * y - x * before.y;
  }, 0);
  return area > 0;
}
