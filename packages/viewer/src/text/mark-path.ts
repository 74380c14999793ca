import type { PdfRectangle } from "@paperlon/engine";

type Box = Pick<PdfRectangle, "x" | "y" | "width" | "height">;

/** A rectangle as part of an SVG path: one path marks any number of places. */
export function markPath({ x, y, width, height }: Box): string {
  return `M${x} ${y}h${width}v${height}h${-width}z`;
}
