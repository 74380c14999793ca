import type { PdfStreamWriter } from "../content/pdf-stream-writer.ts";
import type { PdfRectangle } from "../geometry.ts";

/** A cubic curve: the x and y of its start, its two control points and its end. */
export type BezierSegment = [number, number, number, number, number, number, number, number];

/**
 * The arc of the ellipse inside `bounds`, as curves of at most 90 degrees each. Angles are in degrees and grow
 * clockwise from the right.
 */
export function getBezierArcPoints(
  bounds: PdfRectangle,
  startAngle: number,
  sweepAngle: number,
): BezierSegment[] {
  if (sweepAngle === 0) return [];
  const centerX = bounds.x + bounds.width / 2;
  const centerY = bounds.y + bounds.height / 2;
  const radiusX = Math.abs(bounds.width / 2);
  const radiusY = Math.abs(bounds.height / 2);
  const count = Math.ceil(Math.abs(sweepAngle) / 90);
  const step = ((sweepAngle / count) * Math.PI) / 180;
  const start = (startAngle * Math.PI) / 180;
  // How far the control points stand from the ends, along the tangents. It has the sign of the step.
  const reach = (4 / 3) * Math.tan(step / 4);

  return Array.from({ length: count }, (_, index) => {
    const [cos0, sin0] = [Math.cos(start + index * step), Math.sin(start + index * step)];
    const [cos1, sin1] = [
      Math.cos(start + (index + 1) * step),
      Math.sin(start + (index + 1) * step),
    ];
    return [
      centerX + radiusX * cos0,
      centerY + radiusY * sin0,
      centerX + radiusX * (cos0 - reach * sin0),
      centerY + radiusY * (sin0 + reach * cos0),
      centerX + radiusX * (cos1 + reach * sin1),
      centerY + radiusY * (sin1 - reach * cos1),
      centerX + radiusX * cos1,
      centerY + radiusY * sin1,
    ];
  });
}

/** Begins a path that is such an arc. */
export function constructArcPath(
  writer: PdfStreamWriter,
  bounds: PdfRectangle,
  startAngle: number,
  sweepAngle: number,
): void {
  getBezierArcPoints(bounds, startAngle, sweepAngle).forEach(([x0, y0, ...rest], index) => {
    if (index === 0) writer.beginPath(x0, y0);
    writer.appendBezierSegment(...rest);
  });
}
