import { type PdfFont, PdfStringFormat } from "@paperlon/engine";
import { findLines, keepDirection, runsLeft } from "@paperlon/viewer/tasks";
import type { LetterStyle, TextRun } from "./text-blocks.ts";

export interface TextLine {
  readonly parts: readonly LinePart[];
  readonly width: number;
  /** It begins at the right. */
  readonly isToLeft: boolean;
}

/** What is written in one font. */
interface LinePart {
  readonly text: string;
  readonly font: PdfFont;
  /** How far from the beginning of the line it begins. */
  readonly start: number;
  readonly width: number;
}

export type FindFont = (style: LetterStyle) => PdfFont;

/** Breaks a text into lines that are no wider than there is room. */
export function layOutLines(
  runs: readonly TextRun[],
  findFont: FindFont,
  room = Number.POSITIVE_INFINITY,
): readonly TextLine[] {
  const text = runs.map((run) => run.text).join("");
  const isToLeft = runsLeft(text);
  const measure = (part: readonly TextRun[]) =>
    part.reduce((width, run) => width + measureRun(run, findFont(run)), 0);
  const cutText = makeCutter(runs);
  let next = 0;
  return text.split("\n").flatMap((paragraph) => {
    const first = next;
    next += paragraph.length + 1;
    const cut = (start: number, end: number) => cutText(first + start, first + end);
    const measureLine = measureGrowing((start, end) => measure(cut(start, end)));
    const lines = findLines(paragraph, (start, end) => measureLine(start, end) <= room);
    return lines.map(({ start, end }) => {
      const parts: LinePart[] = [];
      let width = 0;
      for (const run of keepOrder(cut(start, end))) {
        const font = findFont(run);
        const text = keepDirection(run.text.trimEnd(), paragraph);
        parts.push({ text, font, start: width, width: font.measureString(text).width });
        width += measureRun(run, font);
      }
      return { parts, width, isToLeft };
    });
  });
}

/** Gives what stands between two places of a text. It is quick near the last place. */
function makeCutter(runs: readonly TextRun[]): (start: number, end: number) => readonly TextRun[] {
  const starts: number[] = [];
  let length = 0;
  for (const { text } of runs) {
    starts.push(length);
    length += text.length;
  }
  let first = 0;
  return (start, end) => {
    while (first > 0 && starts[first] > start) first--;
    while (starts[first + 1] <= start) first++;
    const parts: TextRun[] = [];
    for (let index = first; starts[index] < end; index++) {
      const place = starts[index];
      const text = runs[index].text.slice(Math.max(0, start - place), end - place);
      parts.push({ ...runs[index], text });
    }
    return parts;
  };
}

/** Parts stand one after the other only where all words run the same way. Else the line is one part. */
function keepOrder(line: readonly TextRun[]): readonly TextRun[] {
  const text = line.map((run) => run.text).join("");
  const directions = new Set(text.match(/[\p{L}\p{N}]+/gu)?.map(runsLeft));
  if (line.length < 2 || directions.size < 2) return line;
  return [{ text, isBold: line.every((run) => run.isBold), isItalic: false }];
}

/** With the blanks at its end, behind which the next part begins. */
function measureRun({ text }: TextRun, font: PdfFont): number {
  return font.measureString(text, withBlanks).width;
}

const withBlanks = new PdfStringFormat({ measureTrailingSpaces: true });

type Measure = (start: number, end: number) => number;

/** Measures a line as words are added to it, which takes long where that looks at all letters each time. */
function measureGrowing(measure: Measure): Measure {
  let line = { start: 0, end: 0 };
  let width = 0;
  return (start, end) => {
    if (start !== line.start || end < line.end) {
      line = { start, end: start };
      width = 0;
    }
    width += measure(line.end, end);
    line.end = end;
    return width;
  };
}
