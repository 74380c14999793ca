import { PdfPoint, PdfRectangle, type PdfTransformationMatrix } from "../geometry.ts";
import type { FontStructure } from "./decoding/font-structure.ts";

/** What the glyphs of one shown string have in common. */
export class GlyphRun {
  readonly font: FontStructure;
  /** From the size of a letter to the page as callers see it: the first axis leads along the line, the second across. */
  readonly matrix: PdfTransformationMatrix;
  /** What the file puts between all letters, as a share of a letter's size. */
  readonly letterSpacing: number;
  /** Where the line leads, as a vector of length 1. */
  readonly direction: PdfPoint;
  /** How far a letter's size leads along the line, in points. */
  readonly unit: number;
  /** How high letters are on the page, in points. */
  readonly size: number;
  /** How far letters reach to both sides of the baseline, as shares of their size. */
  readonly ascent: number;
  readonly descent: number;

  constructor(
    font: FontStructure,
    matrix: PdfTransformationMatrix,
    letterSpacing: number,
    { ascent, descent }: Pick<GlyphRun, "ascent" | "descent"> = font.codes,
  ) {
    const { a, b, c, d } = matrix;
    const length = Math.hypot(a, b);
    this.font = font;
    this.matrix = matrix;
    this.letterSpacing = letterSpacing;
    this.unit = length;
    this.direction = length > 0 ? new PdfPoint(a / length, b / length) : new PdfPoint(1, 0);
    this.size = length > 0 ? Math.abs(a * d - b * c) / length : Math.hypot(c, d);
    this.ascent = ascent;
    this.descent = descent;
  }
}

/** A glyph in its place on a page. */
export interface PlacedGlyph {
  /** What it stands for; several characters for a ligature, none where the file doesn't say it. */
  text: string;
  /** Whether the file itself says how to read it: then brackets are not as they look. */
  isAsRead?: boolean;
  readonly run: GlyphRun;
  /** Its origin on the baseline, from the top left of the page's visible box. */
  readonly x: number;
  readonly y: number;
  /** Along the line, as a share of a letter's size. */
  readonly width: number;
  /** Set on a blank that the file doesn't have: it stands for a mere gap. */
  readonly isGap?: boolean;
}

export function isBlank({ text }: PlacedGlyph): boolean {
  return text !== "" && text.trim() === "";
}

/** Whether a glyph is a mark on the letter before it. */
export function belongsToLetter({ text }: PlacedGlyph): boolean {
  return text.charCodeAt(0) >= 0x300 && /^\p{M}+$/u.test(text);
}

/** How far along a line the middle of a glyph stands. */
export function middleOf({ x, y, width, run }: PlacedGlyph, { direction }: GlyphRun): number {
  const { a, b } = run.matrix;
  return (x + (a * width) / 2) * direction.x + (y + (b * width) / 2) * direction.y;
}

/** The upright rectangle around a glyph: as wide as it moves the text on, as high as the letters of its font. */
export function boundsOf({ x, y, width, run }: PlacedGlyph): PdfRectangle {
  const { a, b, c, d } = run.matrix;
  const { ascent, descent } = run;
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
