// RFC 1951, 3.2: compressed block format.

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

const symbolsPerBlock = 16384;
const maxStored = 65535;
const literalSymbols = 286;
const distanceSymbols = 30;

/**
 * Each base fills the table to its end and the next one overwrites the rest, so a length keeps the
 * highest base not above it: 14 gets code 9, whose base is 13. Code 28 is left with 258 alone.
 */
const lengthCodes = new Uint8Array(maxMatch + 1);
lengthBases.forEach((base, code) => {
  lengthCodes.fill(code, base);
});

/**
 * From distance 3 on, two codes share each highest bit of the value, and the bit below it picks
 * one. Distance 10 gives value 9, whose highest bit is 3 and next bit 0, so code 6.
 */
function distanceCode(distance: number): number {
  const value = distance - 1;
  if (value < 2) return value;
  const bits = 31 - Math.clz32(value);
  return bits * 2 + ((value >> (bits - 1)) & 1);
}

/** The current block: literals as they are, matches as their length and their distance << 9. */
const symbols = new Uint32Array(symbolsPerBlock);

/** Collects literals and matches and writes them block by block, each in its shortest form. */
export class BlockWriter {
  readonly #data: Uint8Array;
  /** Where in the data the current block starts. */
  #start = 0;
  /**
   * How much of the shared symbols array is filled. That array belongs to the module, so one
   * writer has to finish before another adds anything.
   */
  #symbolCount = 0;
  readonly #literalCounts = new Uint32Array(literalSymbols);
  readonly #distanceCounts = new Uint32Array(distanceSymbols);

  #output: Uint8Array;
  #view: DataView;
  #position = 0;
  /** Up to seven bits that do not fill a byte yet. */
  #bits = 0;
  #bitCount = 0;

  constructor(data: Uint8Array, flags: number) {
    this.#data = data;
    this.#output = new Uint8Array((data.length >> 1) + 64);
    this.#view = new DataView(this.#output.buffer);
    // The two zlib header bytes. Read as one big-endian number they must be a multiple of 31, so
    // the caller's flags have to suit 0x78.
    this.#output[this.#position++] = 0x78;
    this.#output[this.#position++] = flags;
  }

  /**
   * To be asked after each added symbol: beyond this count the typed array ignores a store while
   * the counts go on rising.
   */
  get isFull(): boolean {
    return this.#symbolCount === symbolsPerBlock;
  }

  addLiteral(byte: number): void {
    symbols[this.#symbolCount++] = byte;
    this.#literalCounts[byte]++;
  }

  /**
   * The low nine bits hold the length and the rest the distance: length 5 at distance 10 is 5125,
   * counted as literal symbol 259 and distance code 6.
   */
  addMatch(match: number): void {
    symbols[this.#symbolCount++] = match;
    this.#literalCounts[endOfBlock + 1 + lengthCodes[match & 511]]++;
    this.#distanceCounts[distanceCode(match >> 9)]++;
  }

  /** Ends the current block at a position of the data. */
  write(end: number, isLast = false): void {
    const literalCounts = this.#literalCounts;
    const distanceCounts = this.#distanceCounts;
    // The end mark is no added symbol, but it is written once in every Huffman block and so needs
    // a code.
    literalCounts[endOfBlock] = 1;
    const literalLengths = huffmanLengths(literalCounts, maxCodeLength);
    const distanceLengths = huffmanLengths(distanceCounts, maxCodeLength);
    const header = new TableHeader(literalLengths, distanceLengths);

    // Extra bits cost the same with fixed and with dynamic codes, so they are weighed once.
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
    // The symbols added since the last write must stand for exactly these bytes, because a stored
    // block copies the bytes and ignores the symbols.
    const length = end - this.#start;

    const last = isLast ? 1 : 0;
    // The stored length is a 16-bit field, which sets the upper bound. The 4 counts that field and
    // its complement, in bytes like the cost after the shift.
    if (length <= maxStored && length + 4 < cost >> 3) {
      this.#reserve(length);
      this.#writeStored(length, last);
    } else {
      this.#reserve(cost >> 3);
      if (fixedCost <= dynamicCost) {
        // The lowest bit marks the last block and the two above it give the type: 1 here for fixed
        // codes, 2 below for dynamic ones, 0 for stored.
        this.#put(last | 2, 3);
        this.#writeSymbols(fixedLiteralLengths, fixedDistanceLengths);
      } else {
        this.#put(last | 4, 3);
        header.write((value, count) => this.#put(value, count));
        this.#writeSymbols(literalLengths, distanceLengths);
      }
    }
    this.#start = end;
    this.#symbolCount = 0;
    literalCounts.fill(0);
    distanceCounts.fill(0);
  }

  /** Writes the last block and the checksum. */
  finish(): Uint8Array {
    this.write(this.#data.length, true);
    this.#reserve(4);
    this.#alignToByte();
    // Big-endian, unlike the little-endian words of the block data, and only correct once the
    // waiting bits have been flushed to a whole byte.
    this.#view.setUint32(this.#position, adler32(this.#data));
    this.#position += 4;
    return trimOutput(this.#output, this.#position);
  }

  #reserve(count: number): void {
    // Up to 16 bytes beyond the block itself: its header, and whole words written at its end.
    const needed = this.#position + count + 16;
    if (needed <= this.#output.length) return;
    const larger = new Uint8Array(Math.max(needed, this.#output.length * 2));
    larger.set(this.#output.subarray(0, this.#position));
    this.#output = larger;
    // The view has to follow the new buffer, or later words would go into the old one. Symbol
    // writing keeps the view in a local variable, so space must be reserved before it starts.
    this.#view = new DataView(larger.buffer);
  }

  /** Appends up to 24 bits, the lowest first. */
  #put(value: number, count: number): void {
    // At most 7 bits wait, so 24 more still fit in one word. Four bytes are stored but only full
    // ones are passed: 5 waiting bits and 14 new ones make 19, which moves on two bytes and leaves
    // 3 bits. The value must have no bits above the count, as they would spoil what follows.
    this.#bits |= value << this.#bitCount;
    this.#bitCount += count;
    this.#view.setUint32(this.#position, this.#bits, true);
    this.#position += this.#bitCount >> 3;
    this.#bits >>>= this.#bitCount & 24;
    this.#bitCount &= 7;
  }

  #alignToByte(): void {
    if (this.#bitCount > 0) this.#put(0, 8 - this.#bitCount);
  }

  #writeStored(length: number, last: number): void {
    this.#put(last, 3);
    this.#alignToByte();
    this.#put(length, 16);
    this.#put(length ^ 0xffff, 16);
    // The two 16-bit fields after the alignment leave no waiting bits, so the bytes can be copied
    // straight to the position.
    this.#output.set(this.#data.subarray(this.#start, this.#start + length), this.#position);
    this.#position += length;
  }

  #writeSymbols(literalLengths: Uint8Array, distanceLengths: Uint8Array): void {
    const literals = codeWords(literalLengths);
    const distances = codeWords(distanceLengths);
    const matchLengths = new Uint32Array(maxMatch + 1);
    for (let length = minMatch; length <= maxMatch; length++) {
      const code = lengthCodes[length];
      const word = literals[endOfBlock + 1 + code];
      // The extra bits go above the code, so one word holds both, at most 15 + 5 bits. For length
      // 14 with a 7-bit code, the extra value 1 becomes 128 and the top byte becomes 8.
      const extra = (length - lengthBases[code]) << (word >>> 24);
      matchLengths[length] = (word | extra) + (lengthExtraBits[code] << 24);
    }

    const symbolCount = this.#symbolCount;
    const view = this.#view;
    let position = this.#position;
    let bits = this.#bits;
    let bitCount = this.#bitCount;
    for (let i = 0; i < symbolCount; i++) {
      const symbol = symbols[i];
      const distance = symbol >>> 9;
      // A real distance is at least 1, so zero marks a literal.
      const word = distance === 0 ? literals[symbol] : matchLengths[symbol & 511];
      bits |= (word & 0xffffff) << bitCount;
      bitCount += word >>> 24;
      view.setUint32(position, bits, true);
      position += bitCount >> 3;
      bits >>>= bitCount & 24;
      bitCount &= 7;
      if (distance === 0) continue;

      const code = distanceCode(distance);
      const distanceWord = distances[code];
      bits |= (distanceWord & 0xffffff) << bitCount;
      bitCount += distanceWord >>> 24;
      view.setUint32(position, bits, true);
      position += bitCount >> 3;
      bits >>>= bitCount & 24;
      bitCount &= 7;

      // Added only after the code was flushed: 7 waiting bits, a 15-bit code and 13 extra bits
      // would not fit into 32.
      bits |= (distance - distanceBases[code]) << bitCount;
      bitCount += distanceExtraBits[code];
      view.setUint32(position, bits, true);
      position += bitCount >> 3;
      bits >>>= bitCount & 24;
      bitCount &= 7;
    }
    // The loop worked on local copies, which must be stored back before the end mark is put
    // through the fields.
    this.#position = position;
    this.#bits = bits;
    this.#bitCount = bitCount;
    this.#put(literals[endOfBlock] & 0xffffff, literalLengths[endOfBlock]);
  }
}

/** Each symbol's code, with its length in the top byte. */
function codeWords(lengths: Uint8Array): Uint32Array {
  const codes = new Uint16Array(lengths.length);
  assignCodes(lengths, codes);
  const words = new Uint32Array(lengths.length);
  for (let i = 0; i < words.length; i++) words[i] = codes[i] | (lengths[i] << 24);
  return words;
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
  readonly #literalCount: number;
  readonly #distanceCount: number;
  readonly #orderCount: number;
  readonly #lengths: Uint8Array;
  /** Each a code length symbol and its extra bits << 5. */
  readonly #runs: number[] = [];

  constructor(literalLengths: Uint8Array, distanceLengths: Uint8Array) {
    // Literal lengths must come before distance lengths, as both are sent as one sequence.
    // Trailing zeros are dropped, but 257 and 1 lengths remain at least, the smallest numbers the
    // header can state.
    this.#literalCount = this.#addRuns(literalLengths, endOfBlock + 1);
    this.#distanceCount = this.#addRuns(distanceLengths, 1);
    const counts = new Uint32Array(codeLengthOrder.length);
    for (const run of this.#runs) counts[run & 31]++;
    // Each of these lengths is sent in three bits, so none may exceed 7.
    this.#lengths = huffmanLengths(counts, 7);
    let orderCount = codeLengthOrder.length;
    while (orderCount > 4 && this.#lengths[codeLengthOrder[orderCount - 1]] === 0) orderCount--;
    this.#orderCount = orderCount;
    // The 14 bits are the three counts that are sent first. The sum has to match what the write
    // method puts, since the choice of block form and the reserved space rest on it.
    this.cost = 14 + 3 * orderCount + weigh(counts, this.#lengths) + weigh(counts, runExtraBits);
  }

  write(put: (value: number, count: number) => void): void {
    put(this.#literalCount - 257, 5);
    put(this.#distanceCount - 1, 5);
    put(this.#orderCount - 4, 4);
    for (let i = 0; i < this.#orderCount; i++) put(this.#lengths[codeLengthOrder[i]], 3);
    const codes = new Uint16Array(this.#lengths.length);
    assignCodes(this.#lengths, codes);
    for (const run of this.#runs) {
      const symbol = run & 31;
      put(codes[symbol], this.#lengths[symbol]);
      put(run >> 5, runExtraBits[symbol]);
    }
  }

  /** Returns how many of the lengths are sent. */
  #addRuns(lengths: Uint8Array, atLeast: number): number {
    let count = lengths.length;
    while (count > atLeast && lengths[count - 1] === 0) count--;
    for (let i = 0; i < count; ) {
      const length = lengths[i];
      let end = i + 1;
      while (end < count && lengths[end] === length) end++;
      // Symbol 16 repeats the length before it, so a length other than zero is first sent once by
      // itself. Runs of zeros have their own symbols.
      if (length > 0) {
        this.#runs.push(length);
        i++;
      }
      // Ten lengths of 8 become 8, a repeat of six (112) and a repeat of three (16). Twelve zeros
      // become the single entry 50. One or two left over are sent singly below.
      while (end - i >= 3) {
        const run = Math.min(end - i, length > 0 ? 6 : 138);
        if (length > 0) this.#runs.push(16 | ((run - 3) << 5));
        else if (run <= 10) this.#runs.push(17 | ((run - 3) << 5));
        else this.#runs.push(18 | ((run - 11) << 5));
        i += run;
      }
      for (; i < end; i++) this.#runs.push(length);
    }
    return count;
  }
}

const runExtraBits = new Uint8Array(codeLengthOrder.length);
runExtraBits.set([2, 3, 7], 16);

function adler32(data: Uint8Array): number {
  let low = 1;
  let high = 0;
  // After a longer run the sums might not fit into 31 bits, in which they are fastest.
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
  // The high half can set the sign bit, so the shift by zero makes the result unsigned. Empty data
  // give 1.
  return ((high << 16) | low) >>> 0;
}
