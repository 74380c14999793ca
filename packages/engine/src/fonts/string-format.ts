export type PdfTextAlignment = "left" | "center" | "right" | "justify";
export type PdfVerticalAlignment = "top" | "middle";

/** Any of a format's settings; the others keep their defaults. */
export type PdfStringFormatOptions = Partial<PdfStringFormat>;

/** How a text is aligned, spaced, indented and cut off when it is measured or drawn. Spacings and indents are points. */
export class PdfStringFormat {
  alignment: PdfTextAlignment;
  lineAlignment: PdfVerticalAlignment;
  characterSpacing: number;
  wordSpacing: number;
  /** Added to the font's height to give the line height. */
  lineSpacing: number;
  /** Indent of the first line of every paragraph. */
  paragraphIndent: number;
  /** Whether layout stops at the first line that would pass the bottom of the box. */
  limitToBoundsHeight: boolean;
  measureTrailingSpaces: boolean;

  constructor({
    alignment = "left",
    lineAlignment = "top",
    characterSpacing = 0,
    wordSpacing = 0,
    lineSpacing = 0,
    paragraphIndent = 0,
    limitToBoundsHeight = true,
    measureTrailingSpaces = false,
  }: PdfStringFormatOptions = {}) {
    this.alignment = alignment;
    this.lineAlignment = lineAlignment;
    this.characterSpacing = characterSpacing;
    this.wordSpacing = wordSpacing;
    this.lineSpacing = lineSpacing;
    this.paragraphIndent = paragraphIndent;
    this.limitToBoundsHeight = limitToBoundsHeight;
    this.measureTrailingSpaces = measureTrailingSpaces;
  }
}

/** A line's width with the format's character and word spacing added. */
export function applySpacing(
  width: number,
  length: number,
  spaces: number,
  format?: PdfStringFormat,
): number {
  if (!format || width <= 0) {
    return width;
  }
  return width + (length - 1) * format.characterSpacing + spaces * format.wordSpacing;
}
