import { BidiClass, createClassTable, createMirrorTable } from "./bidi-classes.ts";
import { resolveLevels } from "./bidi-levels.ts";

const leftBracket = 0x28;
const rightBracket = 0x29;

export interface VisualText {
  readonly rtlText: string;
  /** For each place in `rtlText`, the position in the given text whose character stands there. */
  readonly orderedIndexes: Int32Array;
}

/** A stretch of positions, its end not included. */
interface Run {
  start: number;
  end: number;
}

/** Turns text that mixes both writing directions from logical into visual order and back. */
export class Bidi {
  readonly #classes = createClassTable();
  readonly #mirrors = createMirrorTable();

  /**
   * Reverses right-to-left stretches in place; left-to-right runs stay where they are. `isRtl` is
   * the direction of the paragraph.
   */
  getLogicalToVisualString(text: string, isRtl: boolean): VisualText {
    const classes = new Uint8Array(text.length);
    const orderedIndexes = new Int32Array(text.length);
    for (let i = 0; i < text.length; i++) {
      classes[i] = this.#classes[text.charCodeAt(i)];
      orderedIndexes[i] = i;
    }
    const levels = resolveLevels(classes, isRtl ? 1 : 0);
    const runs = findRuns(levels);
    const widest = runs.pop();
    if (widest && runs.length === 0) {
      orderedIndexes.subarray(widest.start, widest.end).reverse();
    } else if (widest) {
      for (const run of runs) widen(run, classes);
      let end = 0;
      for (const run of runs) {
        orderedIndexes.subarray(end, run.start).reverse();
        end = run.end;
      }
      orderedIndexes.subarray(end).reverse();
    }

    const units = new Uint16Array(text.length);
    orderedIndexes.forEach((from, to) => {
      const unit = text.charCodeAt(from);
      units[to] = levels[from] === 1 ? (this.#mirrors.get(unit) ?? unit) : unit;
    });
    // Next to a left-to-right run both brackets of a pair are shown as opening ones.
    for (const { start, end } of runs) {
      for (let i = start; i < end; i++) if (units[i] === rightBracket) units[i] = leftBracket;
    }
    return { rtlText: textOf(units), orderedIndexes };
  }
}

/** The stretches at or above a level, for each level from the highest down to the lowest odd one. */
function findRuns(levels: Uint8Array): Run[] {
  const runs: Run[] = [];
  if (!levels.includes(1)) return runs;
  for (let level = levels.includes(2) ? 2 : 1; level >= 1; level--) {
    for (let start = 0; start < levels.length; start++) {
      if (levels[start] < level) continue;
      let end = start;
      while (levels[end] >= level) end++;
      runs.push({ start, end });
      start = end;
    }
  }
  return runs;
}

/** Takes in the blanks and signs on both sides of a run. */
function widen(run: Run, classes: Uint8Array): void {
  while (isSeparator(classes[run.start - 1])) run.start--;
  while (isSeparator(classes[run.end])) run.end++;
}

function isSeparator(type: number | undefined): boolean {
  return type === BidiClass.WS || type === BidiClass.ON || type === BidiClass.CS;
}

function textOf(units: Uint16Array): string {
  let text = "";
  for (let at = 0; at < units.length; at += 0x2000) {
    text += String.fromCharCode(...units.subarray(at, at + 0x2000));
  }
  return text;
}
