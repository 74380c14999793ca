// UAX #9, rule N0: paired brackets.

import { BidiClass, mirror } from "./bidi-classes.ts";

const { L, R, EN, AN } = BidiClass;

/** Brackets inside each other that are told apart, as many as the Unicode Bidirectional Algorithm asks for. */
const maxDepth = 63;

type Pair = [opening: number, closing: number];

/**
 * Gives both brackets of a pair one direction: that of the paragraph if something between them has it, else that of what
 * stands between and before them. `positions` says where in the text each of the types stands.
 */
export function resolveBrackets(
  types: Uint8Array,
  direction: typeof L | typeof R,
  text: string,
  positions: Int32Array,
): void {
  const directionAt = (index: number) => {
    if (types[index] === EN || types[index] === AN) return R;
    return types[index] === L || types[index] === R ? types[index] : undefined;
  };
  for (const [opening, closing] of findPairs(text, positions)) {
    const inside = new Set<number | undefined>();
    for (let i = opening + 1; i < closing; i++) inside.add(directionAt(i));
    const other = direction === L ? R : L;
    if (!inside.has(direction) && !inside.has(other)) continue;
    let before = opening - 1;
    while (before >= 0 && directionAt(before) === undefined) before--;
    const isOther = !inside.has(direction) && before >= 0 && directionAt(before) === other;
    types[opening] = types[closing] = isOther ? other : direction;
  }
}

/** In the order of their opening brackets. */
function findPairs(text: string, positions: Int32Array): Pair[] {
  const pairs: Pair[] = [];
  const open: { readonly index: number; readonly closing: string }[] = [];
  for (const [index, position] of positions.entries()) {
    const character = text[position];
    if (/\p{Ps}/u.test(character)) {
      if (open.length === maxDepth) break;
      open.push({ index, closing: String.fromCharCode(mirror(character.charCodeAt(0))) });
    } else if (/\p{Pe}/u.test(character)) {
      const match = open.findLastIndex(({ closing }) => closing === character);
      if (match < 0) continue;
      pairs.push([open[match].index, index]);
      open.length = match;
    }
  }
  return pairs.sort(([a], [b]) => a - b);
}
