// RFC 1951, 4: the compression algorithm; RFC 1950: what stands around its data.

import { BlockWriter } from "./deflate-blocks.ts";
import { maxMatch } from "./deflate-format.ts";
import type { PdfCompressionLevel } from "./pdf-compression-level.ts";

interface Strategy {
  /** Look whether the next position has a longer match before taking one. */
  lazy: boolean;
  /** A match of this length cuts the search for a better one to a quarter. */
  good: number;
  /** Lazy: a match of this length is taken at once. Greedy: positions inside longer ones are not indexed. */
  limit: number;
  /** A match of this length ends the search. */
  nice: number;
  /** How many candidates are tried. */
  chain: number;
  /** The second header byte, which names the level. */
  flags: number;
}

const strategies: Record<PdfCompressionLevel, Strategy> = {
  none: { lazy: true, good: 0, limit: 0, nice: 0, chain: 0, flags: 0x01 },
  bestSpeed: { lazy: false, good: 4, limit: 4, nice: 8, chain: 4, flags: 0x01 },
  belowNormal: { lazy: false, good: 4, limit: 6, nice: 32, chain: 32, flags: 0x01 },
  normal: { lazy: true, good: 8, limit: 16, nice: 32, chain: 32, flags: 0x5e },
  aboveNormal: { lazy: true, good: 8, limit: 32, nice: 128, chain: 256, flags: 0x5e },
  best: { lazy: true, good: 32, limit: 258, nice: 258, chain: 4096, flags: 0x9c },
};

const windowSize = 32768;
const windowMask = windowSize - 1;
/** Positions are found by their first four bytes: matches of three save little and take long to find. */
const indexedLength = 4;
const hashBits = 15;
/** 2 ** 32 divided by the golden ratio, which scatters neighbouring values. */
const hashFactor = 0x9e3779b1;

// The latest position of each hash, and for each position in the window the one before it with the same hash.
const heads = new Int32Array(1 << hashBits);
const previous = new Int32Array(windowSize);

/** Makes a zlib stream of the data. */
export function deflate(data: Uint8Array, level: PdfCompressionLevel): Uint8Array {
  const strategy = strategies[level];
  const blocks = new BlockWriter(data, strategy.flags);
  heads.fill(-1);
  if (strategy.lazy) compressLazily(data, strategy, blocks);
  else compressGreedily(data, strategy, blocks);
  return blocks.finish();
}

function compressGreedily(data: Uint8Array, strategy: Strategy, blocks: BlockWriter): void {
  const view = new DataView(data.buffer, data.byteOffset, data.byteLength);
  const lastIndexed = data.length - indexedLength;
  for (let position = 0; position < data.length; ) {
    let match = 0;
    if (position <= lastIndexed) {
      match = findMatch(view, position, index(view, position), 0, strategy);
    }
    if (match === 0) {
      blocks.addLiteral(data[position++]);
    } else {
      const end = position + (match & 511);
      blocks.addMatch(match);
      if (end - position <= strategy.limit)
        indexUpTo(view, position + 1, Math.min(end - 1, lastIndexed));
      position = end;
    }
    if (blocks.isFull) blocks.write(position);
  }
}

function compressLazily(data: Uint8Array, strategy: Strategy, blocks: BlockWriter): void {
  const view = new DataView(data.buffer, data.byteOffset, data.byteLength);
  const lastIndexed = data.length - indexedLength;
  /** The byte before the position waits, and the match found there, until it is known whether a longer one starts here. */
  let literalWaits = false;
  let waitingMatch = 0;
  for (let position = 0; position < data.length; ) {
    const waitingLength = waitingMatch & 511;
    let match = 0;
    if (position <= lastIndexed) {
      const candidate = index(view, position);
      if (waitingLength < strategy.limit) {
        match = findMatch(view, position, candidate, waitingLength, strategy);
      }
    }
    if (waitingMatch !== 0 && match === 0) {
      const end = position - 1 + waitingLength;
      blocks.addMatch(waitingMatch);
      indexUpTo(view, position + 1, Math.min(end - 1, lastIndexed));
      position = end;
      literalWaits = false;
      waitingMatch = 0;
    } else {
      if (literalWaits) blocks.addLiteral(data[position - 1]);
      position++;
      literalWaits = true;
      waitingMatch = match;
    }
    if (blocks.isFull) blocks.write(literalWaits ? position - 1 : position);
  }
  if (literalWaits) blocks.addLiteral(data[data.length - 1]);
}

function indexUpTo(data: DataView, first: number, last: number): void {
  for (let position = first; position <= last; position++) index(data, position);
}

/** Enters a position into the hash chains; returns the latest one with the same hash, or -1. */
function index(data: DataView, position: number): number {
  const hash = Math.imul(data.getInt32(position, true), hashFactor) >>> (32 - hashBits);
  const candidate = heads[hash];
  previous[position & windowMask] = candidate;
  heads[hash] = position;
  return candidate;
}

/** The longest match above `atLeast` bytes, as its length and its distance << 9, or 0. */
function findMatch(
  data: DataView,
  position: number,
  firstCandidate: number,
  atLeast: number,
  { good, nice, chain }: Strategy,
): number {
  const oldest = Math.max(0, position - windowMask);
  const longest = Math.min(maxMatch, data.byteLength - position);
  let bestLength = Math.max(atLeast, indexedLength - 1);
  if (firstCandidate < oldest || bestLength >= longest) return 0;
  let left = atLeast >= good ? chain >> 2 : chain;
  let match = 0;
  let candidate = firstCandidate;
  const start = data.getInt32(position, true);
  // The four bytes that a longer match must share at its end, which most candidates fail.
  let end = data.getInt32(position + bestLength - 3, true);
  for (; candidate >= oldest && left > 0; left--) {
    if (
      data.getInt32(candidate + bestLength - 3, true) === end &&
      data.getInt32(candidate, true) === start
    ) {
      const length = commonLength(data, candidate, position, longest);
      if (length > bestLength) {
        match = length | ((position - candidate) << 9);
        if (length >= nice || length === longest) break;
        bestLength = length;
        end = data.getInt32(position + bestLength - 3, true);
      }
    }
    candidate = previous[candidate & windowMask];
  }
  return match;
}

/** How many bytes are the same in both places, the first four being known to be. */
function commonLength(data: DataView, a: number, b: number, longest: number): number {
  let length = indexedLength;
  while (
    length + 4 <= longest &&
    data.getInt32(a + length, true) === data.getInt32(b + length, true)
  ) {
    length += 4;
  }
  while (length < longest && data.getUint8(a + length) === data.getUint8(b + length)) length++;
  return length;
}
