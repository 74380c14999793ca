import type { PdfPoint } from "@paperlon/engine";
import type { Color } from "../colors/color.ts";

export interface Pen {
  readonly color: Color;
  readonly width: number;
}

/** A line as it was drawn, from where the pointer went down to where it went up. */
export interface Stroke extends Pen {
  /** What the line is led along by a `SmoothLine`. A dot has one. */
  readonly points: readonly PdfPoint[];
}

/** The thinnest line that every screen and file shows. */
const hairline = 1 / 3;

export function lineWidth({ width }: Pen): number {
  return Math.max(width, hairline);
}
