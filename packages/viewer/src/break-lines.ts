import { unspacedWriting } from "@paperlon/engine";

/** A part of a text: its start, and what comes behind its end. */
export interface TextRange {
  readonly start: number;
  readonly end: number;
}

/** Finds the lines of a paragraph, and has each run as the paragraph does. */
export function breakLines(paragraph: string, fits: (line: string) => boolean): string[] {
  return findLines(paragraph, (start, end) => fits(paragraph.slice(start, end))).map(
    ({ start, end }) => keepDirection(paragraph.slice(start, end), paragraph),
  );
}

/**
 * The lines of a paragraph. A new one begins with each word that no longer fits, and within words that
 * are too long for any.
 */
export function findLines(
  paragraph: string,
  fits: (start: number, end: number) => boolean,
): TextRange[] {
  const lines: TextRange[] = [];
  let line = { start: 0, end: 0 };
  let position = 0;
  for (const word of splitWords(paragraph)) {
    const end = position + word.trimEnd().length;
    if (position > line.start && !fits(line.start, end)) {
      lines.push(line);
      line = { start: position, end: position };
    }
    if (!fits(line.start, end)) line.start = breakWord(paragraph, { ...line, end }, fits, lines);
    line.end = end;
    position += word.length;
  }
  return [...lines, line];
}

const words = new Intl.Segmenter(undefined, { granularity: "word" });
const letters = new Intl.Segmenter(undefined, { granularity: "grapheme" });

/** The parts of a line between which it may break, each with the blanks behind it. */
function splitWords(line: string): string[] {
  const parts: string[] = [];
  for (const { segment, isWordLike } of segmentWords(line)) {
    const before = parts.at(-1) ?? "";
    const isAfterBlank = /\S/.test(before) && /\s$/.test(before) && /\S/.test(segment);
    const isUnspaced = [before.slice(-1), segment].some((text) => unspacedWriting.test(text));
    const isOpened = /[\p{Ps}\p{Pi}]$/u.test(before);
    if (before === "" || isAfterBlank || (isUnspaced && isWordLike && !isOpened)) {
      parts.push(segment);
    } else {
      parts[parts.length - 1] += segment;
    }
  }
  return parts;
}

/** The longer a text, the longer browsers take for each of its words. They get it in parts that end between two. */
function* segmentWords(line: string) {
  for (const [stretch] of line.matchAll(/.{1,500}[^\s。！？]*[\s。！？]*/gs))
    yield* words.segment(stretch);
}

/** Adds lines with as many letters as fit, one at least. Gives where the last one begins. */
function breakWord(
  paragraph: string,
  word: TextRange,
  fits: (start: number, end: number) => boolean,
  lines: TextRange[],
): number {
  let { start } = word;
  for (const { segment, index } of letters.segment(paragraph.slice(start, word.end))) {
    const end = word.start + index;
    if (end === start || fits(start, end + segment.length)) continue;
    lines.push({ start, end });
    start = end;
  }
  return start;
}

/** The scripts that run to the left. */
const leftward = /[\u0590-\u08ff\ufb1d-\ufefc]/;

/** Whether a text runs to the left, as its first letter does. */
export function runsLeft(text: string): boolean {
  return leftward.test(/\p{L}/u.exec(text)?.[0] ?? "");
}

/**
 * Lines, and parts of them, run as their first letter does. Where that of their paragraph runs another
 * way, a mark tells them.
 */
export function keepDirection(line: string, paragraph: string): string {
  const shouldRunLeft = runsLeft(paragraph);
  if (runsLeft(line) === shouldRunLeft) return line;
  return (shouldRunLeft ? "\u200f" : "\u200e") + line;
}
