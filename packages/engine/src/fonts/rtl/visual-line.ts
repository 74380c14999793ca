import { ArabicShapeRenderer } from "./arabic-shape-renderer.ts";
import { arrange, orderByLevels } from "./bidi.ts";
import { BidiClass, classify } from "./bidi-classes.ts";
import { resolveLevels } from "./bidi-levels.ts";

const { L, R, AL, NSM } = BidiClass;

/** The scripts that run to the left, and the marks that turn the direction. */
const rightToLeft = /[\u0590-\u08ff\u200f\u202b\u202e\u2067\ufb1d-\ufdff\ufe70-\ufefe]/;

/** Marks that say how others are laid out, and have no look of their own. */
const invisible = /\p{Cf}/gu;

const shaper = new ArabicShapeRenderer();

/** Whether a text has letters that run to the left, or marks that turn its direction. */
export function hasRightToLeft(text: string): boolean {
  return rightToLeft.test(text);
}

/** A letter and the marks on it, of which fonts have many as one. */
const markedLetters = /\P{M}\p{M}+/gu;

/** The text with as few marks as can be. */
export function composeLetters(text: string): string {
  return text.replace(markedLetters, (letter) => letter.normalize("NFC"));
}

/** The text in the letters that fonts have, the Arabic ones joined, still in the order in which it is read. */
export function joinLetters(text: string): string {
  const composed = composeLetters(text);
  return rightToLeft.test(composed) ? shaper.shape(composed) : composed.replace(invisible, "");
}

/** Whether a paragraph runs to the left, as its first letter does. */
export function isRightToLeft(paragraph: string): boolean {
  if (!rightToLeft.test(paragraph)) return false;
  return classify(paragraph).find((type) => type === L || type === R || type === AL) !== L;
}

/** A line's characters from left to right. */
export function toVisualLine(line: string, isInRightToLeft = isRightToLeft(line)): string {
  if (!isInRightToLeft && !rightToLeft.test(line)) return line;
  const { order, levels } = orderLine(line, isInRightToLeft);
  return arrange(line, order, levels).replace(invisible, "");
}

/** Letters that belong together, or a picture of some that stays whole. */
interface LinePart {
  readonly text: string;
  readonly isWhole: boolean;
}

/** A line that some parts make up, from left to right. Parts that are letters may come in pieces. */
export function arrangeParts<Part extends LinePart>(
  parts: readonly Part[],
  isInRightToLeft: boolean,
): Part[] {
  // What stays whole stands in the line as one letter that runs the same way.
  const letters = parts.map(({ text, isWhole }) => (isWhole ? findStandIn(text) : text));
  const line = letters.join("");
  if (!isInRightToLeft && !rightToLeft.test(line)) return [...parts];
  const owners = parts.flatMap((part, index) => Array<Part>(letters[index].length).fill(part));
  const { order, levels } = orderLine(line, isInRightToLeft);
  const arranged: Part[] = [];
  for (let start = 0; start < order.length; ) {
    const part = owners[order[start]];
    let end = start + 1;
    while (end < order.length && owners[order[end]] === part) end++;
    const text = arrange(line, order.subarray(start, end), levels).replace(invisible, "");
    arranged.push(part.isWhole ? part : { ...part, text });
    start = end;
  }
  return arranged;
}

function findStandIn(letters: string): string {
  if (rightToLeft.test(letters)) return "\u05d0";
  return /\p{L}/u.test(letters) ? "a" : "\ufffc";
}

function orderLine(line: string, isInRightToLeft: boolean) {
  const types = classify(line);
  const levels = resolveLevels(types, isInRightToLeft ? 1 : 0, line);
  return { order: putMarksLast(orderByLevels(levels), types, levels), levels };
}

/** Rule L3: a mark is drawn over what stands before it, so it follows its letter on the page too. */
function putMarksLast(order: Int32Array, types: Uint8Array, levels: Uint8Array): Int32Array {
  for (let start = 0; start < order.length; start++) {
    let end = start;
    while (types[order[end]] === NSM && levels[order[end]] === 1) end++;
    if (end > start && end < order.length) order.subarray(start, end + 1).reverse();
    start = end;
  }
  return order;
}
