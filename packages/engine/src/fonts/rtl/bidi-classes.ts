// UAX #9, 3.2: bidirectional character types.

import { bidiRuns, mirroringPairs } from "./unicode-tables.ts";

export const BidiClass = {
  L: 0,
  LRE: 1,
  LRO: 2,
  R: 3,
  AL: 4,
  RLE: 5,
  RLO: 6,
  PDF: 7,
  EN: 8,
  ES: 9,
  ET: 10,
  AN: 11,
  CS: 12,
  NSM: 13,
  BN: 14,
  B: 15,
  S: 16,
  WS: 17,
  ON: 18,
} as const;

let classes: Uint8Array | undefined;
let mirrors: Map<number, number> | undefined;

/** The Bidi class of each of a text's UTF-16 code units. */
export function classify(text: string): Uint8Array {
  classes ??= createClassTable();
  const types = new Uint8Array(text.length);
  for (let i = 0; i < text.length; i++) types[i] = classes[text.charCodeAt(i)];
  return types;
}

/** The mirror image of a UTF-16 code unit; the unit itself if it has none. */
export function mirror(unit: number): number {
  mirrors ??= createMirrorTable();
  return mirrors.get(unit) ?? unit;
}

function createClassTable(): Uint8Array {
  const table = new Uint8Array(0x10000);
  let end = 0;
  for (const [, name, count] of bidiRuns.matchAll(/([A-Z]+)(\d+)/g)) {
    const start = end;
    end += Number(count);
    table.fill(BidiClass[name as keyof typeof BidiClass], start, end);
  }
  return table;
}

function createMirrorTable(): Map<number, number> {
  const table = new Map<number, number>();
  for (let i = 0; i < mirroringPairs.length; i += 2) {
    const left = mirroringPairs.charCodeAt(i);
    const right = mirroringPairs.charCodeAt(i + 1);
    table.set(left, right).set(right, left);
  }
  return table;
}
