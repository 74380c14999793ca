export type PdfTextAlignment = "left" | "center" | "right" | "justify";
export type PdfVerticalAlignment = "top" | "middle";
export type PdfTextDirection = "none";
export type PdfWordWrapType = "word";
export type PdfSubSuperscript = "none";

export interface PdfStringFormatOptions {
  alignment?: PdfTextAlignment;
  lineAlignment?: PdfVerticalAlignment;
}

/** How a text is aligned, spaced, indented and cut off when it is measured or drawn. Spacings and indents are points. */
export class PdfStringFormat {
  alignment: PdfTextAlignment;
  lineAlignment: PdfVerticalAlignment;
  textDirection: PdfTextDirection = "none";
  characterSpacing = 0;
  wordSpacing = 0;
  /** Added to the font's height to give the line height. */
  lineSpacing = 0;
  subSuperscript: PdfSubSuperscript = "none";
  /** Whether layout stops at the first line that would pass the bottom of the box. */
  limitToBoundsHeight = true;
  measureTrailingSpaces = false;
  wordWrap: PdfWordWrapType = "word";
  /** Indent of the first line of every paragraph. */
  paragraphIndent = 0;

  constructor({ alignment = "left", lineAlignment = "top" }: PdfStringFormatOptions = {}) {
    this.alignment = alignment;
    this.lineAlignment = lineAlignment;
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
