import { PdfRectangle } from "../geometry.ts";
import type { PlacedGlyph } from "./page-glyphs.ts";

/** The upright rectangle around a glyph: as wide as it moves the text on, as high as the letters of its font. */
export function boundsOf({ x, y, width, run }: PlacedGlyph): PdfRectangle {
  const { a, b, c, d } = run.matrix;
  const { ascent, descent } = run.font.codes;
  const left = x + Math.min(0, a * width) + Math.min(c * ascent, c * descent);
  const top = y + Math.min(0, b * width) + Math.min(d * ascent, d * descent);
  const across = ascent - descent;
  return new PdfRectangle(
    left,
    top,
    Math.abs(a * width) + Math.abs(c * across),
    Math.abs(b * width) + Math.abs(d * across),
  );
}

export function unionOf(bounds: readonly PdfRectangle[]): PdfRectangle {
  return bounds.reduce((all, next) => all.union(next));
}
