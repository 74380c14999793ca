/*
 * Pits our deflate and inflate against node:zlib on text, picture-like and random bytes. Two sizes
 * times three contents, with one unpacking and three packing levels for each pair, come to 24
 * benchmarks. The data is made in prepare(), and the closures it returns share it between the runs
 * of both sides.
 */
import { deflateSync, inflateSync } from "node:zlib";
import { deflate } from "../../packages/engine/src/compression/deflate.ts";
import { inflateZlib } from "../../packages/engine/src/compression/inflate.ts";
import { makeNumbers } from "../numbers.ts";
import type { Benchmark } from "./compare.ts";

const contents = { text: makeText, binary: makeBinary, random: makeRandom };
const levels = { bestSpeed: 1, normal: 5, best: 9 } as const;
const rival = "node:zlib";

export const compression: Benchmark[] = [1, 10].flatMap((megabytes) =>
  Object.entries(contents).flatMap(([kind, make]) => {
    const task = `${megabytes} MB of ${kind}`;
    const makeData = () => make(megabytes << 20);
    return [inflating(task, makeData), ...deflating(task, makeData)];
  }),
);

function inflating(task: string, makeData: () => Uint8Array): Benchmark {
  return {
    name: `inflate ${task}`,
    prepare() {
      // Both sides unpack the same bytes, packed by zlib, so our own deflate has no influence
      // here.
      const packed = deflateSync(makeData());
      return { rival, ours: () => inflateZlib(packed), theirs: () => inflateSync(packed) };
    },
  };
}

function deflating(task: string, makeData: () => Uint8Array): Benchmark[] {
  return Object.entries(levels).map(([name, level]) => ({
    name: `deflate ${task}, ${name}`,
    prepare() {
      const data = makeData();
      return {
        rival,
        ours: () => deflate(data, name as keyof typeof levels),
        theirs: () => deflateSync(data, { level }),
        // Speed alone would favour weak packing, so compare() also divides our packed length by
        // zlib's.
        sizeOf: (result) => (result as Uint8Array).length,
      };
    },
  }));
}

/** Words of a small language, the short ones often, with numbers between them as on a drawn page. */
function makeText(length: number): Uint8Array {
  const next = makeNumbers(1);
  const letters = "etaoinshrdlucmfwyp";
  // At rank 0 the length stays below 3, which Array.from cuts to 2, while the last ranks reach up
  // to 13 letters.
  const words = Array.from({ length: 4000 }, (_, rank) =>
    Array.from({ length: 2 + Math.log2(rank + 2) * next() }, () => {
      return letters[Math.floor(next() ** 2 * letters.length)];
    }).join(""),
  );
  const parts: string[] = [];
  for (let size = 0; size < length; size += parts[parts.length - 1].length + 1) {
    const isNumber = next() < 0.2;
    // Cubing favours the low ranks: 0.5 becomes 0.125, which picks word 500 of 4000.
    parts.push(
      isNumber ? (next() * 600).toFixed(2) : words[Math.floor(next() ** 3 * words.length)],
    );
  }
  return new TextEncoder().encode(parts.join(" ")).subarray(0, length);
}

/** The rows of a picture: each sample near its neighbour, with some noise. */
function makeBinary(length: number): Uint8Array {
  const next = makeNumbers(1);
  let value = 128;
  return new Uint8Array(length).map(() => {
    // A step lies between -3 and 3. The value may leave the range of a byte, and the array then
    // stores it modulo 256: 256 as 0, -1 as 255.
    if (next() < 0.4) value += Math.floor(next() * 7) - 3;
    return value;
  });
}

function makeRandom(length: number): Uint8Array {
  const next = makeNumbers(1);
  return new Uint8Array(length).map(() => next() * 256);
}
