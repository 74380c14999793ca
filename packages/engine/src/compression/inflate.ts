// RFC 1951: the deflate format; RFC 1950: what stands around its data.

import { maxDecodedBytes } from "../limits.ts";
import { checkLimit, type DecodedBytes, growOutput, trimOutput } from "./decoded-bytes.ts";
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
} from "./deflate-format.ts";

/**
 * Decodes a zlib stream; nothing comes out when its header says that it is none.
 *
 * The trailing checksum is not looked at: many files lack it or have it wrong, and their data are wanted all the same.
 */
export function inflateZlib(data: Uint8Array, limit = maxDecodedBytes): DecodedBytes {
  if (!isZlib(data)) return { data: new Uint8Array(0), complete: false };
  return inflate(data.subarray(2), limit);
}

/** Whether data begin as a zlib stream that can be decoded. */
export function isZlib(data: Uint8Array): boolean {
  const [method, flags] = data;
  const isDeflate = (method & 15) === 8 && method >> 4 <= 7;
  const needsDictionary = (flags & 32) !== 0;
  return data.length >= 2 && isDeflate && !needsDictionary && ((method << 8) | flags) % 31 === 0;
}

/** Decodes deflate data without a header. They are complete when the end of the last block was reached. */
export function inflate(data: Uint8Array, limit = maxDecodedBytes): DecodedBytes {
  const inflater = new Inflater(data, limit);
  const complete = inflater.run();
  checkLimit(inflater.written, limit);
  return { data: trimOutput(inflater.output, inflater.written), complete };
}

/** The first `length` bytes that deflate data decode to, or fewer when there are no more. The rest is not decoded. */
export function inflatePrefix(data: Uint8Array, length: number): Uint8Array {
  const inflater = new Inflater(data, length);
  inflater.run();
  return trimOutput(inflater.output, Math.min(inflater.written, length));
}

/*
 * A table entry tells all about a code in one number:
 *   bits 0-4    the code's length; a shift by the whole entry drops just the code, since shifts count modulo 32
 *   bits 5-8    how many extra bits follow, or how many bits index the subtable
 *   bit 9       neither a literal nor a match
 *   bit 10      a subtable
 *   bits 16-30  the literal, the base of the length or distance, or where the subtable starts
 *   bit 31      a literal
 */
const literalFlag = 1 << 31;
const specialFlag = 1 << 9;
const subtableFlag = 1 << 10;
const noCode = specialFlag;
const blockEnd = specialFlag | (endOfBlock << 16);

const literalBits = 10;
const distanceBits = 8;
const codeLengthBits = 7;

const literalEntries = Int32Array.from({ length: 288 }, (_, symbol) => {
  if (symbol < endOfBlock) return literalFlag | (symbol << 16);
  if (symbol === endOfBlock) return blockEnd;
  const code = symbol - endOfBlock - 1;
  return code < lengthBases.length
    ? (lengthBases[code] << 16) | (lengthExtraBits[code] << 5)
    : noCode;
});
const distanceEntries = Int32Array.from({ length: 32 }, (_, code) =>
  code < distanceBases.length
    ? (distanceBases[code] << 16) | (distanceExtraBits[code] << 5)
    : noCode,
);
const codeLengthEntries = Int32Array.from({ length: 19 }, (_, symbol) => symbol << 16);

/** Where a long code stands, given the bits after those that led to its subtable. */
function subtableIndex(entry: number, bits: number): number {
  return (entry >> 16) + (bits & ((1 << ((entry >> 5) & 15)) - 1));
}

// Room for the worst case, in which every symbol has a subtable of its own.
const literalTable = new Int32Array((1 << literalBits) + (288 << (maxCodeLength - literalBits)));
const distanceTable = new Int32Array((1 << distanceBits) + (32 << (maxCodeLength - distanceBits)));
const codeLengthTable = new Int32Array(1 << codeLengthBits);
let fixedTables: { literals: Int32Array; distances: Int32Array } | undefined;

const codes = new Uint16Array(288);
const subtableBits = new Uint8Array(1 << literalBits);

/** False when the lengths make no code. */
function buildTable(
  table: Int32Array,
  tableBits: number,
  lengths: Uint8Array,
  entries: Int32Array,
): boolean {
  if (!assignCodes(lengths, codes)) return false;
  const size = 1 << tableBits;
  const mask = size - 1;
  table.fill(noCode, 0, size);

  let hasLongCodes = false;
  for (let symbol = 0; symbol < lengths.length; symbol++) {
    const length = lengths[symbol];
    if (length === 0) continue;
    const code = codes[symbol];
    if (length <= tableBits) {
      const entry = entries[symbol] | length;
      for (let index = code; index < size; index += 1 << length) table[index] = entry;
    } else {
      if (!hasLongCodes) subtableBits.fill(0);
      hasLongCodes = true;
      const prefix = code & mask;
      subtableBits[prefix] = Math.max(subtableBits[prefix], length - tableBits);
    }
  }
  if (!hasLongCodes) return true;

  let end = size;
  for (let symbol = 0; symbol < lengths.length; symbol++) {
    const length = lengths[symbol] - tableBits;
    if (length <= 0) continue;
    const prefix = codes[symbol] & mask;
    const bits = subtableBits[prefix];
    if (table[prefix] === noCode) {
      table[prefix] = specialFlag | subtableFlag | (end << 16) | (bits << 5) | tableBits;
      table.fill(noCode, end, end + (1 << bits));
      end += 1 << bits;
    }
    const start = table[prefix] >> 16;
    const entry = entries[symbol] | length;
    for (let index = codes[symbol] >> tableBits; index < 1 << bits; index += 1 << length) {
      table[start + index] = entry;
    }
  }
  return true;
}

function getFixedTables() {
  if (!fixedTables) {
    const literals = new Int32Array(1 << literalBits);
    const distances = new Int32Array(1 << distanceBits);
    buildTable(literals, literalBits, fixedLiteralLengths, literalEntries);
    buildTable(distances, distanceBits, fixedDistanceLengths, distanceEntries);
    fixedTables = { literals, distances };
  }
  return fixedTables;
}

// What a turn of the fast loop reads and writes at most.
const inputReserve = 16;
const outputReserve = maxMatch + 8;

class Inflater {
  output: Uint8Array;
  written = 0;
  readonly #data: Uint8Array;
  readonly #view: DataView;
  /** Decoding stops soon after this many bytes. */
  readonly #limit: number;
  #position = 0;
  /** The next input bits, the first one lowest. Those above `bitCount` are the true next ones or 0. */
  #bits = 0;
  #bitCount = 0;
  #blockEnded = false;

  constructor(data: Uint8Array, limit: number) {
    this.#data = data;
    this.#view = new DataView(data.buffer, data.byteOffset, data.byteLength);
    this.#limit = limit;
    // Data that begin with a stored block could not be made smaller.
    const growth = (data[0] & 6) === 0 ? 1 : 4;
    this.output = new Uint8Array(Math.min(data.length * growth, limit) + outputReserve);
  }

  /** False when the data end early, are damaged or go beyond the limit. */
  run(): boolean {
    for (;;) {
      const header = this.#readBits(3);
      if (header < 0) return false;
      let sound = false;
      if (header >> 1 === 0) {
        sound = this.#copyStored();
      } else if (header >> 1 === 1) {
        const { literals, distances } = getFixedTables();
        sound = this.#decodeBlock(literals, distances);
      } else if (header >> 1 === 2) {
        sound = this.#readTables() && this.#decodeBlock(literalTable, distanceTable);
      }
      if (!sound || this.written > this.#limit) return false;
      if (header & 1) return true;
    }
  }

  /** The next 0 to 16 bits, or -1 at the end of the data. */
  #readBits(count: number): number {
    while (this.#bitCount < count) {
      if (this.#position >= this.#data.length) return -1;
      this.#bits |= this.#data[this.#position++] << this.#bitCount;
      this.#bitCount += 8;
    }
    const value = this.#bits & ((1 << count) - 1);
    this.#bits >>>= count;
    this.#bitCount -= count;
    return value;
  }

  /** The table entry of the next code, or `noCode` at the end of the data as well. */
  #readEntry(table: Int32Array, tableBits: number): number {
    while (this.#bitCount < maxCodeLength && this.#position < this.#data.length) {
      this.#bits |= this.#data[this.#position++] << this.#bitCount;
      this.#bitCount += 8;
    }
    let entry = table[this.#bits & ((1 << tableBits) - 1)];
    let length = entry & 31;
    if (entry & subtableFlag) {
      entry = table[subtableIndex(entry, this.#bits >>> tableBits)];
      length += entry & 31;
    }
    if (length > this.#bitCount) return noCode;
    this.#bits >>>= length;
    this.#bitCount -= length;
    return entry;
  }

  #copyStored(): boolean {
    this.#position -= this.#bitCount >> 3;
    this.#bits = 0;
    this.#bitCount = 0;
    const length = this.#readBits(16);
    if (length < 0 || this.#readBits(16) !== (length ^ 0xffff)) return false;
    const stored = this.#data.subarray(this.#position, this.#position + length);
    if (this.written + length + outputReserve > this.output.length) {
      this.output = growOutput(this.output, this.written, length + outputReserve, this.#limit);
    }
    this.output.set(stored, this.written);
    this.written += stored.length;
    this.#position += stored.length;
    return stored.length === length;
  }

  #readTables(): boolean {
    const literalCount = this.#readBits(5) + 257;
    const distanceCount = this.#readBits(5) + 1;
    const orderCount = this.#readBits(4) + 4;
    const codeLengthLengths = new Uint8Array(19);
    for (let i = 0; i < orderCount; i++) {
      const length = this.#readBits(3);
      if (length < 0) return false;
      codeLengthLengths[codeLengthOrder[i]] = length;
    }
    if (!buildTable(codeLengthTable, codeLengthBits, codeLengthLengths, codeLengthEntries))
      return false;

    const lengths = new Uint8Array(literalCount + distanceCount);
    for (let i = 0; i < lengths.length; ) {
      const entry = this.#readEntry(codeLengthTable, codeLengthBits);
      if (entry === noCode) return false;
      const symbol = entry >> 16;
      if (symbol < 16) {
        lengths[i++] = symbol;
        continue;
      }
      if (symbol === 16 && i === 0) return false;
      const repeated = symbol === 16 ? lengths[i - 1] : 0;
      const extra = this.#readBits(symbol === 16 ? 2 : symbol === 17 ? 3 : 7);
      const end = i + extra + (symbol === 18 ? 11 : 3);
      if (extra < 0 || end > lengths.length) return false;
      lengths.fill(repeated, i, end);
      i = end;
    }
    return (
      buildTable(literalTable, literalBits, lengths.subarray(0, literalCount), literalEntries) &&
      buildTable(distanceTable, distanceBits, lengths.subarray(literalCount), distanceEntries)
    );
  }

  /** Decodes symbols up to the end of their block. */
  #decodeBlock(literals: Int32Array, distances: Int32Array): boolean {
    this.#blockEnded = false;
    while (!this.#blockEnded) {
      if (this.written + outputReserve > this.output.length) {
        if (this.written > this.#limit) return false;
        this.output = growOutput(this.output, this.written, outputReserve, this.#limit);
      }
      if (!this.#decodeFast(literals, distances)) return false;
      if (this.written + outputReserve > this.output.length) continue;
      if (!this.#decodeSymbol(literals, distances)) return false;
    }
    return true;
  }

  /** Decodes one symbol where the data or the block may end. */
  #decodeSymbol(literals: Int32Array, distances: Int32Array): boolean {
    const { output } = this;
    const entry = this.#readEntry(literals, literalBits);
    if (entry < 0) {
      output[this.written++] = entry >> 16;
      return true;
    }
    if (entry & specialFlag) {
      this.#blockEnded = entry >> 16 === endOfBlock;
      return this.#blockEnded;
    }
    const lengthExtra = this.#readBits((entry >> 5) & 15);
    const distanceEntry = this.#readEntry(distances, distanceBits);
    const distanceExtra = this.#readBits((distanceEntry >> 5) & 15);
    if (lengthExtra < 0 || distanceExtra < 0 || distanceEntry & specialFlag) return false;
    let from = this.written - (distanceEntry >> 16) - distanceExtra;
    if (from < 0) return false;
    const end = this.written + (entry >> 16) + lengthExtra;
    while (this.written < end) output[this.written++] = output[from++];
    return true;
  }

  /** Decodes symbols while neither end is near and the block does not end. */
  #decodeFast(literals: Int32Array, distances: Int32Array): boolean {
    const { output } = this;
    const data = this.#data;
    const view = this.#view;
    const target = new DataView(output.buffer);
    let { written } = this;
    let position = this.#position;
    let bits = this.#bits;
    let bitCount = this.#bitCount;
    let sound = true;

    // Far from both ends nothing needs checking. A refill ors a whole word above the bits at hand and counts the
    // bytes that fit; the rest of the word is the same again next time.
    const inputEnd = data.length - inputReserve;
    const outputEnd = output.length - outputReserve;
    while (position <= inputEnd && written <= outputEnd) {
      bits |= view.getInt32(position, true) << bitCount;
      position += (31 - bitCount) >> 3;
      bitCount |= 24;
      let entry = literals[bits & ((1 << literalBits) - 1)];
      if (entry < 0) {
        bits >>>= entry;
        bitCount -= entry & 31;
        output[written++] = entry >> 16;
        entry = literals[bits & ((1 << literalBits) - 1)];
        if (entry < 0) {
          bits >>>= entry;
          bitCount -= entry & 31;
          output[written++] = entry >> 16;
          continue;
        }
        bits |= view.getInt32(position, true) << bitCount;
        position += (31 - bitCount) >> 3;
        bitCount |= 24;
      }
      if (entry & specialFlag) {
        if (!(entry & subtableFlag)) break;
        const long = literals[subtableIndex(entry, bits >>> literalBits)];
        if (long & specialFlag) break;
        bits >>>= literalBits;
        bitCount -= literalBits;
        entry = long;
        if (entry < 0) {
          bits >>>= entry;
          bitCount -= entry & 31;
          output[written++] = entry >> 16;
          continue;
        }
      }
      bits >>>= entry;
      bitCount -= entry & 31;
      let extra = (entry >> 5) & 15;
      const length = (entry >> 16) + (bits & ((1 << extra) - 1));
      bits >>>= extra;
      bitCount -= extra;

      bits |= view.getInt32(position, true) << bitCount;
      position += (31 - bitCount) >> 3;
      bitCount |= 24;
      entry = distances[bits & ((1 << distanceBits) - 1)];
      if (entry & subtableFlag) {
        bits >>>= distanceBits;
        bitCount -= distanceBits;
        entry = distances[subtableIndex(entry, bits)];
      }
      bits >>>= entry;
      bitCount -= entry & 31;
      extra = (entry >> 5) & 15;
      if (bitCount < extra) {
        bits |= view.getInt32(position, true) << bitCount;
        position += (31 - bitCount) >> 3;
        bitCount |= 24;
      }
      const distance = (entry >> 16) + (bits & ((1 << extra) - 1));
      bits >>>= extra;
      bitCount -= extra;
      if (distance > written || entry & specialFlag) {
        sound = false;
        break;
      }
      const end = written + length;
      let from = written - distance;
      if (distance >= 4) {
        // May write three bytes too many, which the next symbols overwrite.
        do {
          target.setInt32(written, target.getInt32(from, true), true);
          written += 4;
          from += 4;
        } while (written < end);
        written = end;
      } else if (distance === 1) {
        output.fill(output[from], written, end);
        written = end;
      } else {
        do output[written++] = output[from++];
        while (written < end);
      }
    }

    this.#position = position;
    this.#bits = bits;
    this.#bitCount = bitCount;
    this.written = written;
    return sound;
  }
}
