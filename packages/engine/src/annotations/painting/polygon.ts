// ISO 32000-2, 12.5.6.9: polygon and polyline annotations.

import { PdfRectangle } from "../../geometry.ts";
import { PdfPath } from "../../graphics/pdf-path.ts";
import type { PdfDictionary } from "../../primitives/index.ts";
import type { Appearance } from "../annotation-entries.ts";
import { drawCloud, readCloudIntensity } from "./cloud-border.ts";
import { drawAppearance, readAreaTools, readLineTools, toPoints } from "./drawing.ts";
import {
  angleBetween,
  drawLineEnding,
  type LineEnd,
  readLineEndings,
  shapeEnding,
} from "./line-endings.ts";

export function paintPolygon(annotation: PdfDictionary): Appearance | undefined {
  const points = toPoints(annotation.getArray("Vertices"));
  // A single point is enough to go on; only an empty list is refused.
  if (points.length === 0) return undefined;
  const tools = readAreaTools(annotation);
  // A radius of 0 selects the plain polygon below.
  const radius = 5 * readCloudIntensity(annotation);
  // The box grows to hold the border and the cloud's bulges: a width of 1 and an intensity of 2
  // give 11 on each side.
  const bounds = PdfRectangle.around(points).inset(-tools.width - radius);
  return drawAppearance(annotation, bounds, (graphics) => {
    if (radius > 0) drawCloud(graphics, points, radius, tools);
    else graphics.drawPolygon(points, tools);
  });
}

/** A polygon that is left open, whose ends may have arrows and the like. */
export function paintPolyline(annotation: PdfDictionary): Appearance | undefined {
  const points = toPoints(annotation.getArray("Vertices"));
  // The direction of an end is taken from its neighbour, so two points are the least that will do.
  if (points.length < 2) return undefined;
  const tools = readLineTools(annotation);
  const [begin, end] = readLineEndings(annotation);
  // Both angles lead into the line: for (0, 0) and (10, 0) they are 0 and 180 degrees.
  const ends: LineEnd[] = [
    { point: points[0], angle: angleBetween(points[0], points[1]), style: begin },
    { point: points.at(-1)!, angle: angleBetween(points.at(-1)!, points.at(-2)!), style: end },
  ];
  // Endings can reach well past the vertices, a slash by 9 line widths, so their corners count
  // towards the bounds.
  const corners = ends.flatMap((each) => shapeEnding(each, tools.width));
  const bounds = PdfRectangle.around([...points, ...corners]);
  return drawAppearance(annotation, bounds.inset(-tools.width), (graphics) => {
    const path = new PdfPath();
    path.addLines(points);
    // Without a pen the line is left out, but closed endings can still be filled with the brush.
    if (tools.pen) graphics.drawPath(path, { pen: tools.pen });
    for (const each of ends) drawLineEnding(graphics, each, tools);
  });
}
