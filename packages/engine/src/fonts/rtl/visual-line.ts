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

/** The text with its Arabic letters joined, still in the order in which it is read. */
export function joinLetters(text: string): string {
  return rightToLeft.test(text) ? shaper.shape(text) : text.replace(invisible, "");
}

/** Whether a paragraph runs to the left, as its first letter does. */
export function isRightToLeft(paragraph: string): boolean {
  if (!rightToLeft.test(paragraph)) return false;
  return classify(paragraph).find((type) => type === L || type === R || type === AL) !== L;
}

/** A line's characters from left to right. */
export function toVisualLine(line: string, isInRightToLeft = isRightToLeft(line)): string {
  if (!isInRightToLeft && !rightToLeft.test(line)) return line;
  const types = classify(line);
  const levels = resolveLevels(types, isInRightToLeft ? 1 : 0);
  const order = putMarksLast(orderByLevels(levels), types, levels);
  return arrange(line, order, levels).replace(invisible, "");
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
