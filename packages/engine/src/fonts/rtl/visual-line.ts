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

let tables: { classes: Uint8Array; mirrors: Map<number, number> } | undefined;

/** A line's characters from left to right. It runs in the direction of its first letter. */
export function toVisualLine(line: string): string {
  if (!rightToLeft.test(line)) return line;
  tables ??= { classes: createClassTable(), mirrors: createMirrorTable() };
  const { classes, mirrors } = tables;
  const types = new Uint8Array(line.length);
  for (let i = 0; i < line.length; i++) types[i] = classes[line.charCodeAt(i)];
  const first = types.find((type) => type === L || type === R || type === AL);
  const levels = resolveLevels(types, first === L ? 0 : 1);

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
