import { unspacedWriting } from "@paperlon/engine";

/**
 * The lines of a paragraph. A new one begins with each word that no longer fits, and within words that
 * are too long for any.
 */
export function breakLines(paragraph: string, fits: (line: string) => boolean): string[] {
  const lines: string[] = [];
  let line = "";
  for (const word of splitWords(paragraph)) {
    if (line !== "" && !fits((line + word).trimEnd())) {
      lines.push(line.trimEnd());
      line = "";
    }
    line += word;
    if (!fits(line.trimEnd())) line = breakWord(line, fits, lines);
  }
  return [...lines, line.trimEnd()].map((each) => keepDirection(each, paragraph));
}

const words = new Intl.Segmenter(undefined, { granularity: "word" });
const letters = new Intl.Segmenter(undefined, { granularity: "grapheme" });

/** The parts of a line between which it may break, each with the blanks behind it. */
function splitWords(line: string): string[] {
  const parts: string[] = [];
  for (const { segment, isWordLike } of words.segment(line)) {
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

/** Adds lines with as many letters as fit, one at least. Gives what is left for the last one. */
function breakWord(word: string, fits: (line: string) => boolean, lines: string[]): string {
  let line = "";
  for (const { segment } of letters.segment(word)) {
    if (line !== "" && !fits((line + segment).trimEnd())) {
      lines.push(line);
      line = "";
    }
    line += segment;
  }
  return line;
}

/** The scripts that run to the left. */
const leftward = /[\u0590-\u08ff\ufb1d-\ufefc]/;

/** Whether a text runs to the left, as its first letter does. */
export function runsLeft(text: string): boolean {
  return leftward.test(/\p{L}/u.exec(text)?.[0] ?? "");
}

/** Lines run as their first letter does. Where that of their paragraph runs another way, a mark tells them. */
function keepDirection(line: string, paragraph: string): string {
  const shouldRunLeft = runsLeft(paragraph);
  if (runsLeft(line) === shouldRunLeft) return line;
  return (shouldRunLeft ? "\u200f" : "\u200e") + line;
}
