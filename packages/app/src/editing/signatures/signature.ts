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
  const place = PdfRectangle.around(strokes.flatMap(({ points }) => points));
  const move = ({ x, y }: PdfPoint) => new PdfPoint(x - place.x, y - place.y);
  return {
    strokes: strokes.map((stroke) => ({ ...stroke, points: stroke.points.map(move) })),
    width: place.width,
    height: place.height,
  };
}

/** On a page a signature is small: its lines have this share of its longer side at least, or they would be hairs. */
const leastWidth = 1 / 110;

/** How a signature is shown, and what its lines cover: the widest reaches beyond the points by half of its width. */
export function inkOf({ strokes, width, height }: Signature): {
  readonly strokes: readonly Stroke[];
  readonly area: PdfRectangle;
} {
  const least = Math.max(width, height) * leastWidth;
  const inked = strokes.map((stroke) => ({ ...stroke, width: Math.max(stroke.width, least) }));
  const margin = Math.max(0, ...inked.map(lineWidth)) / 2;
  return { strokes: inked, area: new PdfRectangle(0, 0, width, height).inset(-margin) };
}
