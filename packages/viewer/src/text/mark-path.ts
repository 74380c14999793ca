import type { Box } from "../layout/box.ts";

/** A rectangle as part of an SVG path: one path marks any number of places. */
export function markPath({ x, y, width, height }: Box): string {
  return `M${x} ${y}h${width}v${height}h${-width}z`;
}
