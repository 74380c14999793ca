import { ArabicShapeRenderer } from "./arabic-shape-renderer.ts";
import { BidiClass, createClassTable, createMirrorTable } from "./bidi-classes.ts";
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

let classes: Uint8Array | undefined;
let mirrors: Map<number, number> | undefined;

function classify(text: string): Uint8Array {
  classes ??= createClassTable();
  const types = new Uint8Array(text.length);
  for (let i = 0; i < text.length; i++) types[i] = classes[text.charCodeAt(i)];
  return types;
}

/** Whether a paragraph runs to the left, as its first letter does. */
export function isRightToLeft(paragraph: string): boolean {
  if (!rightToLeft.test(paragraph)) return false;
  return classify(paragraph).find((type) => type === L || type === R || type === AL) !== L;
}

/** A line's characters from left to right. */
export function toVisualLine(line: string, isInRightToLeft = isRightToLeft(line)): string {
  if (!isInRightToLeft && !rightToLeft.test(line)) return line;
  mirrors ??= createMirrorTable();
  const types = classify(line);
  const levels = resolveLevels(types, isInRightToLeft ? 1 : 0);

  let visual = "";
  for (const index of putMarksLast(orderByLevels(levels), types, levels)) {
    const unit = line.charCodeAt(index);
    const isMirrored = levels[index] % 2 === 1;
    visual += String.fromCharCode((isMirrored && mirrors.get(unit)) || unit);
  }
  return visual.replace(invisible, "");
}

/** Rule L2: from the highest level down to 1, each run of characters at or above the level is reversed. */
function orderByLevels(levels: Uint8Array): Uint32Array {
  const order = Uint32Array.from(levels.keys());
  for (let level = levels.includes(2) ? 2 : 1; level > 0; level--) {
    for (let start = 0; start < order.length; start++) {
      let end = start;
      while (levels[order[end]] >= level) end++;
      order.subarray(start, end).reverse();
      start = end;
    }
  }
  return order;
}

/** Rule L3: a mark is drawn over what stands before it, so it follows its letter on the page too. */
function putMarksLast(order: Uint32Array, types: Uint8Array, levels: Uint8Array): Uint32Array {
  for (let start = 0; start < order.length; start++) {
    let end = start;
    while (types[order[end]] === NSM && levels[order[end]] === 1) end++;
    if (end > start && end < order.length) order.subarray(start, end + 1).reverse();
    start = end;
  }
  return order;
}
