import { trimOutput } from "./decoded-bytes.ts";
import {
  assignCodes,
  codeLengthOrder,
  distanceBases,
  distanceExtraBits,
  endOfBlock,
  fixedDistanceLengths,
  fixedLiteralLengths,
  lengthBases,
  lengthExtraBits,
  maxCodeLength,
  maxMatch,
  minMatch,
} from "./deflate-format.ts";
import { huffmanLengths } from "./huffman-lengths.ts";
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
const maxDistance = windowSize - maxMatch - minMatch - 1;
/** A match of three bytes farther back than this costs more than three literals. */
const farForShortMatch = 4096;
const hashBits = 15;
const symbolsPerBlock = 16384;
const maxStored = 65535;

const literalSymbols = 286;
const distanceSymbols = 30;

const lengthCodes = new Uint8Array(maxMatch + 1);
lengthBases.forEach((base, code) => {
  lengthCodes.fill(code, base);
});

function distanceCode(distance: number): number {
  const value = distance - 1;
  if (value < 2) return value;
  const bits = 31 - Math.clz32(value);
  return bits * 2 + ((value >> (bits - 1)) & 1);
}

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
  const lastIndexed = data.length - minMatch;
  let position = 0;
  while (position < data.length) {
    const match =
      position <= lastIndexed ? findMatch(data, position, index(data, position), 0, strategy) : 0;
    if (match === 0) {
      blocks.addLiteral(data[position++]);
    } else {
      const length = match & 511;
      const end = position + length;
      blocks.addMatch(match);
      if (length <= strategy.limit) {
        const indexed = Math.min(end - 1, lastIndexed);
        while (position < indexed) index(data, ++position);
      }
      position = end;
    }
    if (blocks.isFull) blocks.write(position);
  }
}

function compressLazily(data: Uint8Array, strategy: Strategy, blocks: BlockWriter): void {
  const lastIndexed = data.length - minMatch;
  let position = 0;
  /** The match at the position before this one, which waits for a longer one here. */
  let waitingMatch = 0;
  let literalWaits = false;
  while (position < data.length) {
    let match = 0;
    if (position <= lastIndexed) {
      const candidate = index(data, position);
      const waitingLength = waitingMatch & 511;
      if (waitingLength < strategy.limit) {
        match = findMatch(data, position, candidate, waitingLength, strategy);
        if ((match & 511) === minMatch && match >> 9 > farForShortMatch) match = 0;
      }
    }
    if (waitingMatch !== 0 && match === 0) {
      const end = position - 1 + (waitingMatch & 511);
      blocks.addMatch(waitingMatch);
      const indexed = Math.min(end - 1, lastIndexed);
      while (position < indexed) index(data, ++position);
      position = end;
      waitingMatch = 0;
      literalWaits = false;
    } else {
      if (literalWaits) blocks.addLiteral(data[position - 1]);
      literalWaits = true;
      waitingMatch = match;
      position++;
    }
    if (blocks.isFull) blocks.write(literalWaits ? position - 1 : position);
  }
  if (literalWaits) blocks.addLiteral(data[position - 1]);
}

/** Enters a position into the hash chains; returns the latest one with the same hash, or -1. */
function index(data: Uint8Array, position: number): number {
  const hash =
    ((data[position] << 10) ^ (data[position + 1] << 5) ^ data[position + 2]) & (heads.length - 1);
  const candidate = heads[hash];
  previous[position & windowMask] = candidate;
  heads[hash] = position;
  return candidate;
}

/** The longest match above `atLeast` bytes, as its length and its distance << 9, or 0. */
function findMatch(
  data: Uint8Array,
  position: number,
  firstCandidate: number,
  atLeast: number,
  strategy: Strategy,
): number {
  const oldest = Math.max(0, position - maxDistance);
  const longest = Math.min(maxMatch, data.length - position);
  const enough = Math.min(strategy.nice, longest);
  let bestLength = Math.max(atLeast, minMatch - 1);
  if (bestLength >= longest) return 0;
  let chain = atLeast >= strategy.good ? strategy.chain >> 2 : strategy.chain;
  let match = 0;
  for (let candidate = firstCandidate; candidate >= oldest && chain > 0; chain--) {
    if (data[candidate + bestLength] === data[position + bestLength]) {
      let length = 0;
      while (length < longest && data[candidate + length] === data[position + length]) length++;
      if (length > bestLength) {
        bestLength = length;
        match = length | ((position - candidate) << 9);
        if (length >= enough) break;
      }
    }
    candidate = previous[candidate & windowMask];
  }
  return match;
}

/** Collects literals and matches and writes them block by block, each in its shortest form. */
class BlockWriter {
  private readonly data: Uint8Array;
  /** Where in the data the current block starts. */
  private start = 0;
  private readonly symbols = new Uint32Array(symbolsPerBlock);
  private symbolCount = 0;
  private readonly literalCounts = new Uint32Array(literalSymbols);
  private readonly distanceCounts = new Uint32Array(distanceSymbols);

  private output: Uint8Array;
  private view: DataView;
  private position = 0;
  /** Up to seven bits that do not fill a byte yet. */
  private bits = 0;
  private bitCount = 0;

  constructor(data: Uint8Array, flags: number) {
    this.data = data;
    this.output = new Uint8Array((data.length >> 1) + 64);
    this.view = new DataView(this.output.buffer);
    this.output[this.position++] = 0x78;
    this.output[this.position++] = flags;
  }

  get isFull(): boolean {
    return this.symbolCount === symbolsPerBlock;
  }

  addLiteral(byte: number): void {
    this.symbols[this.symbolCount++] = byte;
    this.literalCounts[byte]++;
  }

  addMatch(match: number): void {
    this.symbols[this.symbolCount++] = match;
    this.literalCounts[endOfBlock + 1 + lengthCodes[match & 511]]++;
    this.distanceCounts[distanceCode(match >> 9)]++;
  }

  /** Ends the current block at a position of the data. */
  write(end: number, isLast = false): void {
    const { literalCounts, distanceCounts } = this;
    literalCounts[endOfBlock] = 1;
    const literalLengths = huffmanLengths(literalCounts, maxCodeLength);
    const distanceLengths = huffmanLengths(distanceCounts, maxCodeLength);
    const header = new TableHeader(literalLengths, distanceLengths);

    const extraBits =
      weigh(literalCounts.subarray(endOfBlock + 1), lengthExtraBits) +
      weigh(distanceCounts, distanceExtraBits);
    const dynamicCost =
      header.cost +
      weigh(literalCounts, literalLengths) +
      weigh(distanceCounts, distanceLengths) +
      extraBits;
    const fixedCost =
      weigh(literalCounts, fixedLiteralLengths) +
      weigh(distanceCounts, fixedDistanceLengths) +
      extraBits;
    const cost = Math.min(dynamicCost, fixedCost);
    const length = end - this.start;

    const last = isLast ? 1 : 0;
    if (length <= maxStored && length + 4 < cost >> 3) {
      this.reserve(length);
      this.writeStored(length, last);
    } else {
      this.reserve(cost >> 3);
      if (fixedCost <= dynamicCost) {
        this.put(last | 2, 3);
        this.writeSymbols(fixedLiteralLengths, fixedDistanceLengths);
      } else {
        this.put(last | 4, 3);
        header.write((value, count) => this.put(value, count));
        this.writeSymbols(literalLengths, distanceLengths);
      }
    }
    this.start = end;
    this.symbolCount = 0;
    literalCounts.fill(0);
    distanceCounts.fill(0);
  }

  /** Writes the last block and the checksum. */
  finish(): Uint8Array {
    this.write(this.data.length, true);
    this.reserve(4);
    this.alignToByte();
    this.view.setUint32(this.position, adler32(this.data));
    this.position += 4;
    return trimOutput(this.output, this.position);
  }

  private reserve(count: number): void {
    // Up to 16 bytes beyond the block itself: its header, and whole words written at its end.
    const needed = this.position + count + 16;
    if (needed <= this.output.length) return;
    const larger = new Uint8Array(Math.max(needed, this.output.length * 2));
    larger.set(this.output.subarray(0, this.position));
    this.output = larger;
    this.view = new DataView(larger.buffer);
  }

  /** Appends up to 24 bits, the lowest first. */
  private put(value: number, count: number): void {
    this.bits |= value << this.bitCount;
    this.bitCount += count;
    this.view.setUint32(this.position, this.bits, true);
    this.position += this.bitCount >> 3;
    this.bits >>>= this.bitCount & 24;
    this.bitCount &= 7;
  }

  private alignToByte(): void {
    if (this.bitCount > 0) this.put(0, 8 - this.bitCount);
  }

  private writeStored(length: number, last: number): void {
    this.put(last, 3);
    this.alignToByte();
    this.put(length, 16);
    this.put(length ^ 0xffff, 16);
    this.output.set(this.data.subarray(this.start, this.start + length), this.position);
    this.position += length;
  }

  private writeSymbols(literalLengths: Uint8Array, distanceLengths: Uint8Array): void {
    const literalCodes = new Uint16Array(literalLengths.length);
    const distanceCodes = new Uint16Array(distanceLengths.length);
    assignCodes(literalLengths, literalCodes);
    assignCodes(distanceLengths, distanceCodes);
    for (let i = 0; i < this.symbolCount; i++) {
      const symbol = this.symbols[i];
      const distance = symbol >> 9;
      if (distance === 0) {
        this.put(literalCodes[symbol], literalLengths[symbol]);
        continue;
      }
      const length = symbol & 511;
      const code = lengthCodes[length];
      this.put(literalCodes[endOfBlock + 1 + code], literalLengths[endOfBlock + 1 + code]);
      this.put(length - lengthBases[code], lengthExtraBits[code]);
      const farCode = distanceCode(distance);
      this.put(distanceCodes[farCode], distanceLengths[farCode]);
      this.put(distance - distanceBases[farCode], distanceExtraBits[farCode]);
    }
    this.put(literalCodes[endOfBlock], literalLengths[endOfBlock]);
  }
}

/** How many bits symbols take when each takes the given number. */
function weigh(counts: Uint32Array, bits: Uint8Array): number {
  let sum = 0;
  for (let i = 0; i < counts.length; i++) sum += counts[i] * bits[i];
  return sum;
}

/** The code lengths of a block, run-length coded and Huffman coded in turn. */
class TableHeader {
  /** In bits. */
  readonly cost: number;
  private readonly literalCount: number;
  private readonly distanceCount: number;
  private readonly orderCount: number;
  private readonly lengths: Uint8Array;
  /** Each a code length symbol and its extra bits << 5. */
  private readonly runs: number[] = [];

  constructor(literalLengths: Uint8Array, distanceLengths: Uint8Array) {
    this.literalCount = this.addRuns(literalLengths, endOfBlock + 1);
    this.distanceCount = this.addRuns(distanceLengths, 1);
    const counts = new Uint32Array(codeLengthOrder.length);
    for (const run of this.runs) counts[run & 31]++;
    this.lengths = huffmanLengths(counts, 7);
    let orderCount = codeLengthOrder.length;
    while (orderCount > 4 && this.lengths[codeLengthOrder[orderCount - 1]] === 0) orderCount--;
    this.orderCount = orderCount;
    this.cost = 14 + 3 * orderCount + weigh(counts, this.lengths) + weigh(counts, runExtraBits);
  }

  write(put: (value: number, count: number) => void): void {
    put(this.literalCount - 257, 5);
    put(this.distanceCount - 1, 5);
    put(this.orderCount - 4, 4);
    for (let i = 0; i < this.orderCount; i++) put(this.lengths[codeLengthOrder[i]], 3);
    const codes = new Uint16Array(this.lengths.length);
    assignCodes(this.lengths, codes);
    for (const run of this.runs) {
      const symbol = run & 31;
      put(codes[symbol], this.lengths[symbol]);
      put(run >> 5, runExtraBits[symbol]);
    }
  }

  /** Returns how many of the lengths are sent. */
  private addRuns(lengths: Uint8Array, atLeast: number): number {
    let count = lengths.length;
    while (count > atLeast && lengths[count - 1] === 0) count--;
    for (let i = 0; i < count; ) {
      const length = lengths[i];
      let end = i + 1;
      while (end < count && lengths[end] === length) end++;
      if (length > 0) {
        this.runs.push(length);
        i++;
      }
      while (end - i >= 3) {
        const run = Math.min(end - i, length > 0 ? 6 : 138);
        if (length > 0) this.runs.push(16 | ((run - 3) << 5));
        else if (run <= 10) this.runs.push(17 | ((run - 3) << 5));
        else this.runs.push(18 | ((run - 11) << 5));
        i += run;
      }
      for (; i < end; i++) this.runs.push(length);
    }
    return count;
  }
}

const runExtraBits = new Uint8Array(codeLengthOrder.length);
runExtraBits.set([2, 3, 7], 16);

function adler32(data: Uint8Array): number {
  let low = 1;
  let high = 0;
  // The longest run after which the sums still fit into 32 bits.
  const run = 3800;
  for (let start = 0; start < data.length; start += run) {
    const end = Math.min(start + run, data.length);
    for (let i = start; i < end; i++) {
      low += data[i];
      high += low;
    }
    low %= 65521;
    high %= 65521;
  }
  return ((high << 16) | low) >>> 0;
}
