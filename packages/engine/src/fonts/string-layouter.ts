import { PdfSize } from "../geometry.ts";
import type { PdfFont } from "./font.ts";
import { isRightToLeft } from "./rtl/visual-line.ts";
import { applySpacing, type PdfStringFormat } from "./string-format.ts";
import { StringTokenizer } from "./string-tokenizer.ts";

/** The bits of `LineInfo.lineType`. */
export const LineType = {
  none: 0,
  newLineBreak: 1,
  layoutBreak: 2,
  firstParagraphLine: 4,
  lastParagraphLine: 8,
} as const;

export interface LineInfo {
  /** In the order in which it is read, its letters joined. */
  readonly text: string;
  /** In points, with the line's indent. */
  readonly width: number;
  readonly lineType: number;
  /** Whether its paragraph runs to the left. */
  readonly isRightToLeft: boolean;
}

export class PdfStringLayoutResult {
  readonly lines: readonly LineInfo[];
  readonly lineHeight: number;
  readonly size: PdfSize;

  constructor(lines: readonly LineInfo[], lineHeight: number, size: PdfSize) {
    this.lines = lines;
    this.lineHeight = lineHeight;
    this.size = size;
  }

  get isEmpty(): boolean {
    return this.lines.length === 0;
  }
}

/** Breaks a text into the lines that a font draws inside a box. */
export class PdfStringLayouter {
  /** A width of 0 never wraps, a height of 0 never ends. Text that finds no room is left out. */
  layout(
    text: string,
    textFont: PdfFont,
    format?: PdfStringFormat,
    { width = 0, height = 0 }: { width?: number; height?: number } = {},
  ): PdfStringLayoutResult {
    const font = textFont.forText(text);
    const lineHeight = font.height + (format?.lineSpacing ?? 0);
    const limit = height > 0 && (format?.limitToBoundsHeight ?? true) ? height : Infinity;
    const lines: LineInfo[] = [];
    let textWidth = 0;
    let textHeight = 0;
    for (const line of layoutLines(font.prepareText(text), font, format, width)) {
      if (textHeight + lineHeight - limit >= 0.001) {
        break;
      }
      lines.push(line);
      textWidth = Math.max(textWidth, line.width);
      textHeight += lineHeight;
    }
    return new PdfStringLayoutResult(lines, lineHeight, new PdfSize(textWidth, textHeight));
  }
}

/** The indent of a paragraph's first line, never wider than the box. */
export function getLineIndent(
  line: WrappedLine,
  format: PdfStringFormat | undefined,
  boxWidth: number,
): number {
  return line.lineType & LineType.firstParagraphLine ? getIndent(format, boxWidth) : 0;
}

function getIndent(format: PdfStringFormat | undefined, boxWidth: number): number {
  const indent = format?.paragraphIndent ?? 0;
  return boxWidth > 0 ? Math.min(indent, boxWidth) : indent;
}

function* layoutLines(
  text: string,
  font: PdfFont,
  format: PdfStringFormat | undefined,
  boxWidth: number,
): Generator<LineInfo> {
  const tokenizer = new StringTokenizer(text);
  for (let line = tokenizer.readLine(); line !== undefined; line = tokenizer.readLine()) {
    const isToLeft = isRightToLeft(line);
    for (const wrapped of wrapLine(line.replaceAll("\t", "    "), font, format, boxWidth)) {
      yield { ...trimLine(wrapped, font, format, boxWidth), isRightToLeft: isToLeft };
    }
  }
}

type WrappedLine = Omit<LineInfo, "isRightToLeft">;

/**
 * The lines of one paragraph. They are ranges of it and their widths running sums, so that the time
 * grows with the paragraph's length alone, however long its words and however many its lines.
 */
function* wrapLine(
  text: string,
  font: PdfFont,
  format: PdfStringFormat | undefined,
  boxWidth: number,
): Generator<WrappedLine> {
  let indent = getIndent(format, boxWidth);
  const fullWidth = font.getLineWidth(text, format) + indent;
  if (boxWidth <= 0 || Math.round(fullWidth) <= Math.round(boxWidth)) {
    const lineType = LineType.newLineBreak | LineType.firstParagraphLine;
    yield { text, width: fullWidth, lineType };
    return;
  }

  const scale = 0.001 * font.size;
  const tokenizer = new StringTokenizer(text);
  let lineType: number = LineType.firstParagraphLine;
  let lineWidth = indent;
  let lineStart = 0;
  // Blanks that lead a line count for its width only in a paragraph's first.
  let measuredStart = 0;
  let measuredUnits = 0;
  let measuredSpaces = 0;

  let wordEnd = 0;
  let wordUnits = 0;
  let byCharacter = false;
  const nextWord = () => {
    byCharacter = false;
    wordEnd = tokenizer.wordEnd;
    wordUnits = font.getTextWidth(text, tokenizer.position, wordEnd);
  };
  nextWord();
  if (text[0] === " ") {
    measuredUnits = wordUnits;
    measuredSpaces = 1;
    tokenizer.position = 1;
    nextWord();
  }

  while (tokenizer.position < text.length) {
    const start = tokenizer.position;
    const end = byCharacter ? characterEnd(text, start) : wordEnd;
    const units = byCharacter ? font.getTextWidth(text, start, end) : wordUnits;
    const spaces = text[start] === " " ? 1 : 0;
    const isLeadingSpace = spaces === 1 && measuredStart === start;
    let width = 0;
    if (!isLeadingSpace) {
      width = (measuredUnits + units) * scale;
      width = applySpacing(width, end - measuredStart, measuredSpaces + spaces, format) + indent;
    }

    if (width <= boxWidth) {
      lineWidth = width;
      tokenizer.position = end;
      if (isLeadingSpace) {
        measuredStart = end;
      } else {
        measuredUnits += units;
        measuredSpaces += spaces;
      }
      if (end < wordEnd) {
        wordUnits -= units;
      } else {
        nextWord();
      }
    } else if (measuredStart === start) {
      if (end === characterEnd(text, start)) {
        // Not even one character fits: it stands for all the rest.
        tokenizer.position = end;
        break;
      }
      byCharacter = true;
    } else {
      if (start - lineStart > 1 || text[lineStart] !== " ") {
        lineType |= LineType.layoutBreak;
        yield { text: text.slice(lineStart, start), width: lineWidth, lineType };
      }
      lineType = LineType.none;
      lineWidth = 0;
      indent = 0;
      lineStart = start;
      measuredStart = start;
      measuredUnits = 0;
      measuredSpaces = 0;
      byCharacter = false;
    }
  }
  if (tokenizer.position > lineStart) {
    lineType = LineType.newLineBreak | LineType.lastParagraphLine;
    yield { text: text.slice(lineStart, tokenizer.position), width: lineWidth, lineType };
  }
}

function trimLine(
  line: WrappedLine,
  font: PdfFont,
  format: PdfStringFormat | undefined,
  boxWidth: number,
): WrappedLine {
  let start = 0;
  let end = line.text.length;
  if (!(line.lineType & LineType.firstParagraphLine)) {
    while (start < end && isWhiteSpace(line.text.charCodeAt(start))) {
      start++;
    }
  }
  if (!format?.measureTrailingSpaces) {
    while (end > start && isWhiteSpace(line.text.charCodeAt(end - 1))) {
      end--;
    }
  }
  if (end - start === line.text.length) {
    return line;
  }
  const text = line.text.slice(start, end);
  const width = font.getLineWidth(text, format) + getLineIndent(line, format, boxWidth);
  return { text, width, lineType: line.lineType };
}

const markedCharacter = /.(?:[\p{M}\p{Emoji_Modifier}]|\u200d.)*/suy;

/** Where the character at the position ends, with the marks on it. */
function characterEnd(text: string, position: number): number {
  markedCharacter.lastIndex = position;
  markedCharacter.test(text);
  return markedCharacter.lastIndex;
}

function isWhiteSpace(unit: number): boolean {
  return (
    unit === 0x20 ||
    (unit >= 0x09 && unit <= 0x0d) ||
    unit === 0x85 ||
    unit === 0xa0 ||
    unit === 0x1680 ||
    (unit >= 0x2000 && unit <= 0x200a) ||
    unit === 0x2028 ||
    unit === 0x2029 ||
    unit === 0x202f ||
    unit === 0x205f ||
    unit === 0x3000 ||
    unit === 0xfeff
  );
}
