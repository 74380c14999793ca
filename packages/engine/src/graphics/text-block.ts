/*
 * Bundles a laid out text with its look and works out how each line fits the box. The line start
 * follows from indent and alignment, while justified lines keep their start and widen their spaces
 * instead. Both results rest on the line's measured width against the box's.
 */
import type { PdfFont } from "../fonts/font.ts";
import type { PdfStringFormat } from "../fonts/string-format.ts";
import {
  getLineIndent,
  type LineInfo,
  LineType,
  type PdfStringLayoutResult,
} from "../fonts/string-layouter.ts";
import { StringTokenizer } from "../fonts/string-tokenizer.ts";
import type { PdfRectangle } from "../geometry.ts";
import type { PdfSolidBrush } from "./pdf-brush.ts";

/** A text with everything that says how it looks. */
export interface TextBlock {
  readonly font: PdfFont;
  readonly brush: PdfSolidBrush;
  readonly format: PdfStringFormat | undefined;
  readonly layout: PdfStringLayoutResult;
  readonly box: PdfRectangle;
  /** The first line's. */
  readonly baseline: number;
}

/** Where a line starts in its box. */
export function getLineStart(line: LineInfo, { format, box }: TextBlock): number {
  const indent = getLineIndent(line, format, box.width);
  // A line of 120 in a box of 200 starts at 40 here and at 80 when aligned right; one wider than
  // the box starts left of it.
  if (format?.alignment === "center") return indent + (box.width - line.width) / 2;
  if (format?.alignment === "right") return indent + box.width - line.width;
  return indent;
}

/** Only the lines that wrapping ended are stretched, not a paragraph's last. */
export function isJustified(line: LineInfo, { format, box }: TextBlock): boolean {
  return (
    format?.alignment === "justify" &&
    (line.lineType & LineType.layoutBreak) !== 0 &&
    box.width > line.width &&
    !line.text.startsWith(" ") &&
    line.text.includes(" ")
  );
}

export function getWordSpacing(line: LineInfo, block: TextBlock): number {
  const spacing = block.format?.wordSpacing ?? 0;
  if (!isJustified(line, block)) return spacing;
  const missing = block.box.width - line.width;
  // A line with 30 missing and 5 spaces gets 6 more on each; isJustified has made sure there is a
  // space to divide by.
  return spacing + missing / StringTokenizer.getCharacterCount(line.text);
}
