// UAX #9, 3.3: resolving embedding levels.

import { BidiClass } from "./bidi-classes.ts";
import { resolveBrackets } from "./bracket-pairs.ts";

const { L, LRE, LRO, R, AL, RLE, RLO, PDF, EN, ES, ET, AN, CS, NSM, BN, B, S, WS, ON } = BidiClass;

type Direction = typeof L | typeof R;

/**
 * The embedding levels of characters given by their Bidi classes. Of the rules these are X9, W1 to W7, N1, N2, I1 and I2,
 * and N0 if the text is given: explicit formatting characters open no level, they share that of the character before them.
 */
export function resolveLevels(
  classes: Uint8Array,
  paragraphLevel: 0 | 1,
  text?: string,
): Uint8Array {
  const positions = Int32Array.from(classes.keys()).filter((i) => !isFormatting(classes[i]));
  const types = Uint8Array.from(positions, (position) => classes[position]);
  const direction = paragraphLevel === 1 ? R : L;
  resolveWeakTypes(types, direction);
  if (text !== undefined) resolveBrackets(types, direction, text, positions);
  resolveNeutralTypes(types, direction);

  const levels = new Uint8Array(classes.length);
  let level: number = paragraphLevel;
  let next = 0;
  for (let i = 0; i < classes.length; i++) {
    if (!isFormatting(classes[i])) level = implicitLevel(types[next++], paragraphLevel);
    levels[i] = level;
  }
  return levels;
}

function isFormatting(type: number): boolean {
  return (
    type === BN || type === LRE || type === LRO || type === RLE || type === RLO || type === PDF
  );
}

function resolveWeakTypes(types: Uint8Array, direction: Direction): void {
  const { length } = types;
  // W1
  for (let i = 0; i < length; i++) {
    if (types[i] === NSM) types[i] = i > 0 ? types[i - 1] : direction;
  }
  // W2 and W3
  let isArabic = false;
  for (let i = 0; i < length; i++) {
    const type = types[i];
    if (type === EN && isArabic) types[i] = AN;
    else if (type === L || type === R) isArabic = false;
    else if (type === AL) {
      isArabic = true;
      types[i] = R;
    }
  }
  // W4
  for (let i = 1; i < length - 1; i++) {
    const before = types[i - 1];
    if (before !== types[i + 1]) continue;
    if (types[i] === CS && (before === EN || before === AN)) types[i] = before;
    else if (types[i] === ES && before === EN) types[i] = EN;
  }
  // W5 and W6
  for (let start = 0; start < length; start++) {
    if (types[start] === ES || types[start] === CS) types[start] = ON;
    if (types[start] !== ET) continue;
    let end = start;
    while (types[end] === ET) end++;
    const isNumber = (start > 0 && types[start - 1] === EN) || types[end] === EN;
    types.fill(isNumber ? EN : ON, start, end);
    start = end - 1;
  }
  // W7
  let strong: number = direction;
  for (let i = 0; i < length; i++) {
    if (types[i] === L || types[i] === R) strong = types[i];
    else if (types[i] === EN && strong === L) types[i] = L;
  }
}

/** N1 and N2: neutrals between two runs of one direction join them. */
function resolveNeutralTypes(types: Uint8Array, direction: Direction): void {
  const directionAt = (i: number) => {
    if (i < 0 || i >= types.length) return direction;
    return types[i] === L ? L : R;
  };
  for (let start = 0; start < types.length; start++) {
    let end = start;
    while (end < types.length && isNeutral(types[end])) end++;
    if (end === start) continue;
    const leading = directionAt(start - 1);
    types.fill(leading === directionAt(end) ? leading : direction, start, end);
    start = end - 1;
  }
}

function isNeutral(type: number): boolean {
  return type === B || type === S || type === WS || type === ON;
}

/** I1 and I2 */
function implicitLevel(type: number, paragraphLevel: 0 | 1): number {
  if (paragraphLevel === 1) return type === R ? 1 : 2;
  if (type === L) return 0;
  return type === R ? 1 : 2;
}
