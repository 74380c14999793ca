import type { PdfFontStyle } from "../fonts/font.ts";
import type { PdfRectangle } from "../geometry.ts";
import { boundsOf, isBlank, type PlacedGlyph, unionOf } from "./placed-glyph.ts";

/** A line of text on a page, from its first word to its last. Its text is that of its words, blanks included. */
export interface TextLine {
  readonly text: string;
  /** All rectangles count from the top left of the page's visible box, before the page is turned. */
  readonly bounds: PdfRectangle;
  readonly wordCollection: readonly TextWord[];
}

/** A word, or the blank between two. Its text is that of its glyphs. */
export interface TextWord {
  readonly text: string;
  readonly bounds: PdfRectangle;
  /** In points, as the word stands on the page. */
  readonly fontSize: number;
  readonly fontName: string;
  readonly fontStyle: readonly PdfFontStyle[];
  /** In the order in which they are read. */
  readonly glyphs: readonly TextGlyph[];
}

export interface TextGlyph {
  /** Several characters for a ligature; none where the file doesn't say it. */
  readonly text: string;
  readonly bounds: PdfRectangle;
}

export function toTextLine(glyphs: readonly PlacedGlyph[]): TextLine {
  const wordCollection: TextWord[] = [];
  for (let start = 0; start < glyphs.length; ) {
    let end = start + 1;
    if (!isBlank(glyphs[start])) while (end < glyphs.length && !isBlank(glyphs[end])) end++;
    wordCollection.push(toTextWord(glyphs.slice(start, end)));
    start = end;
  }
  return {
    text: wordCollection.map(({ text }) => text).join(""),
    bounds: unionOf(wordCollection.map(({ bounds }) => bounds)),
    wordCollection,
  };
}

function toTextWord(placed: readonly PlacedGlyph[]): TextWord {
  const glyphs = placed.map((glyph) => ({ text: glyph.text, bounds: boundsOf(glyph) }));
  const { font, size } = placed[0].run;
  return {
    text: glyphs.map(({ text }) => text).join(""),
    bounds: unionOf(glyphs.map(({ bounds }) => bounds)),
    fontSize: size,
    fontName: font.fontName,
    fontStyle: font.fontStyle,
    glyphs,
  };
}
