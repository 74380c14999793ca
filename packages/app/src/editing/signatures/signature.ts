import { PdfPoint, PdfRectangle } from "@paperlon/engine";
import { lineWidth, type Stroke } from "../strokes/stroke.ts";

/** A drawing whose points begin at 0, 0 and reach to its width and height. */
export interface Signature {
  readonly strokes: readonly Stroke[];
  readonly width: number;
  readonly height: number;
}

/** Takes a drawing from wherever it was drawn. */
export function normalizeSignature(strokes: readonly Stroke[]): Signature {
  const { x: left, y: top, width, height } = boundsOf(strokes);
  const move = ({ x, y }: PdfPoint) => new PdfPoint(x - left, y - top);
  return {
    strokes: strokes.map((stroke) => ({ ...stroke, points: stroke.points.map(move) })),
    width,
    height,
  };
}

/** The place of the points. The lines are wider than that by `marginOf`. */
function boundsOf(strokes: readonly Stroke[]): PdfRectangle {
  if (strokes.length === 0) return new PdfRectangle(0, 0, 0, 0);
  return PdfRectangle.around(strokes.flatMap(({ points }) => points));
}

/** How far the widest line reaches beyond its points. */
export function marginOf({ strokes }: Pick<Signature, "strokes">): number {
  return Math.max(0, ...strokes.map(lineWidth)) / 2;
}
