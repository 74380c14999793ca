// UAX #9, 3.4: reordering resolved levels.

import { classify, mirror } from "./bidi-classes.ts";
import { resolveLevels } from "./bidi-levels.ts";

export interface VisualText {
  readonly rtlText: string;
  /** For each place in `rtlText`, the position in the given text whose character stands there. */
  readonly orderedIndexes: Int32Array;
}

/** Turns text that mixes both writing directions from logical into visual order and back. */
export class Bidi {
  /** `isRtl` is the direction of the paragraph. */
  getLogicalToVisualString(text: string, isRtl: boolean): VisualText {
    const levels = resolveLevels(classify(text), isRtl ? 1 : 0, text);
    const orderedIndexes = orderByLevels(levels);
    return { rtlText: arrange(text, orderedIndexes, levels), orderedIndexes };
  }
}

/** Rule L2: from the highest level down to 1, each run of characters at or above the level is reversed. */
export function orderByLevels(levels: Uint8Array): Int32Array {
  const order = Int32Array.from(levels.keys());
  for (const level of [2, 1]) {
    for (let start = 0; start < levels.length; start++) {
      let end = start;
      while (levels[end] >= level) end++;
      order.subarray(start, end).reverse();
      start = end;
    }
  }
  return order;
}

/** A text's characters in the given order. Those that run to the left are mirrored. */
export function arrange(text: string, order: Int32Array, levels: Uint8Array): string {
  let arranged = "";
  for (const index of order) {
    const unit = text.charCodeAt(index);
    arranged += String.fromCharCode(levels[index] === 1 ? mirror(unit) : unit);
  }
  return arranged;
}
