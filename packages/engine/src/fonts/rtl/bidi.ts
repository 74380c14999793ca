import { createClassTable, createMirrorTable } from "./bidi-classes.ts";
import { resolveLevels } from "./bidi-levels.ts";

export interface VisualText {
  readonly rtlText: string;
  /** For each place in `rtlText`, the position in the given text whose character stands there. */
  readonly orderedIndexes: Int32Array;
}

/** Turns text that mixes both writing directions from logical into visual order and back. */
export class Bidi {
  readonly #classes = createClassTable();
  readonly #mirrors = createMirrorTable();

  /** `isRtl` is the direction of the paragraph. */
  getLogicalToVisualString(text: string, isRtl: boolean): VisualText {
    const classes = new Uint8Array(text.length);
    const orderedIndexes = new Int32Array(text.length);
    for (let i = 0; i < text.length; i++) {
      classes[i] = this.#classes[text.charCodeAt(i)];
      orderedIndexes[i] = i;
    }
    const levels = resolveLevels(classes, isRtl ? 1 : 0);
    for (const level of [2, 1]) reverseRuns(orderedIndexes, levels, level);

    const units = new Uint16Array(text.length);
    orderedIndexes.forEach((from, to) => {
      const unit = text.charCodeAt(from);
      units[to] = levels[from] === 1 ? (this.#mirrors.get(unit) ?? unit) : unit;
    });
    return { rtlText: textOf(units), orderedIndexes };
  }
}

/** Reverses each stretch at or above a level. What lies above it was reversed before, within itself. */
function reverseRuns(indexes: Int32Array, levels: Uint8Array, level: number): void {
  for (let start = 0; start < levels.length; start++) {
    let end = start;
    while (levels[end] >= level) end++;
    indexes.subarray(start, end).reverse();
    start = end;
  }
}

function textOf(units: Uint16Array): string {
  let text = "";
  for (let at = 0; at < units.length; at += 0x2000) {
    text += String.fromCharCode(...units.subarray(at, at + 0x2000));
  }
  return text;
}
