import type { PdfFontStyle } from "../fonts/font.ts";
import type { PdfRectangle } from "../geometry.ts";
import { trimBlanks } from "./line-assembly.ts";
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

/** The words of a line, and the blanks between them. */
function splitWords(glyphs: readonly PlacedGlyph[]): PlacedGlyph[][] {
  const words: PlacedGlyph[][] = [];
  for (let start = 0; start < glyphs.length; ) {
    let end = start + 1;
    if (!isBlank(glyphs[start])) while (end < glyphs.length && !isBlank(glyphs[end])) end++;
    words.push(glyphs.slice(start, end));
    start = end;
  }
  return words;
}

/** Leaves out the words that lie wholly outside of a box. */
export function keepWordsIn(box: PdfRectangle, lines: readonly PlacedGlyph[][]): PlacedGlyph[][] {
  const isSeen = (glyph: PlacedGlyph) => {
    const { x, y, right, bottom } = boundsOf(glyph);
    return x <= box.right && right >= box.x && y <= box.bottom && bottom >= box.y;
  };
  return lines
    .map((line) => {
      if (line.every(isSeen)) return line;
      const words = splitWords(line).filter((word) => isBlank(word[0]) || word.some(isSeen));
      return trimBlanks(words.flat());
    })
    .filter(({ length }) => length > 0);
}

export function toTextLine(glyphs: readonly PlacedGlyph[]): TextLine {
  const wordCollection = splitWords(glyphs).map(toTextWord);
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
