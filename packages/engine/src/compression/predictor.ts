// ISO 32000-2, 7.4.4.4: predictor functions.

import { PdfArgumentError } from "../errors.ts";
import type { DecodedBytes } from "./decoded-bytes.ts";

/**
 * Absent entries count as predictor 1, one colour, 8 bits and one column, the defaults that
 * `undoPredictor` fills in.
 */
export interface PredictorParams {
  predictor?: number;
  colors?: number;
  bitsPerComponent?: number;
  columns?: number;
}

const sampleSizes = [1, 2, 4, 8, 16];

/** Undoes a predictor, overwriting the data. */
export function undoPredictor(data: Uint8Array, params: PredictorParams): DecodedBytes {
  const { predictor = 1, colors = 1, bitsPerComponent = 8, columns = 1 } = params;
  // Returns before the other parameters are checked, so senseless ones do no harm here.
  if (predictor === 1) return { data, complete: true };
  if (!(predictor >= 2 && predictor <= 15) || !sampleSizes.includes(bitsPerComponent)) {
    throw new PdfArgumentError("Invalid Format", { code: "damaged", value: params });
  }
  // Rows fill whole bytes: 10 columns of one 1-bit colour take 2 bytes, the last 6 bits being
  // padding.
  const rowLength = Math.ceil((colors * bitsPerComponent * columns) / 8);
  if (!(colors >= 1 && columns >= 1)) {
    throw new PdfArgumentError("There cannot be less or equal to zero bytes in a line.", {
      code: "damaged",
      value: rowLength,
    });
  }
  if (predictor === 2) return undoTiff(data, rowLength, params);
  // Which of 3 to 15 was given makes no difference, since each row names its own filter. Samples
  // smaller than a byte are predicted from the whole byte to the left, hence the rounding up to at
  // least 1.
  return undoPng(data, rowLength, Math.ceil((colors * bitsPerComponent) / 8));
}

/**
 * Each row follows a byte that names its filter. The rows move together as they are decoded,
 * always behind the byte being read.
 */
function undoPng(data: Uint8Array, rowLength: number, pixelLength: number): DecodedBytes {
  // A row cut short at the end is dropped: 10 bytes with a row length of 3 give 2 rows from 8
  // bytes, and `complete` is false.
  const rowCount = Math.floor(data.length / (rowLength + 1));
  let complete = data.length === rowCount * (rowLength + 1);
  let to = 0;
  let from = 0;
  for (let row = 0; row < rowCount; row++) {
    const filter = data[from++];
    if (filter > 4) {
      complete = false;
      break;
    }
    undoRow(data, filter, from, to, rowLength, Math.min(pixelLength, rowLength));
    from += rowLength;
    to += rowLength;
  }
  return { data: data.subarray(0, to), complete };
}

function undoRow(
  data: Uint8Array,
  filter: number,
  from: number,
  to: number,
  rowLength: number,
  pixelLength: number,
): void {
  const end = to + rowLength;
  const firstPixelEnd = to + pixelLength;
  // The decoded row above ends right where this one starts. The first row has none, and `up` is
  // then negative and must not be read.
  const hasUp = to > 0;
  let up = to - rowLength;
  let left = to;
  if (filter === 0 || (filter === 2 && !hasUp)) {
    // Each call takes as long as some dozens of bytes.
    if (rowLength < 32) while (to < end) data[to++] = data[from++];
    else data.copyWithin(to, from, from + rowLength);
  } else if (filter === 1 || (filter === 4 && !hasUp)) {
    while (to < firstPixelEnd) data[to++] = data[from++];
    // Storing in a byte array keeps the low 8 bits, which is the wrapping the filters need: 200 +
    // 100 becomes 44.
    while (to < end) data[to++] = data[from++] + data[left++];
  } else if (filter === 2) {
    while (to < end) data[to++] = data[from++] + data[up++];
  } else if (filter === 3) {
    while (to < firstPixelEnd) data[to++] = data[from++] + (hasUp ? data[up++] >> 1 : 0);
    // The sum is halved before it can wrap, so 255 and 255 average to 255.
    while (to < end) data[to++] = data[from++] + ((data[left++] + (hasUp ? data[up++] : 0)) >> 1);
  } else {
    // Starts level with `up`, which the first pixel then moves on, so it stays one pixel behind.
    let upperLeft = up;
    while (to < firstPixelEnd) data[to++] = data[from++] + data[up++];
    while (to < end) {
      const a = data[left++];
      const b = data[up++];
      const c = data[upperLeft++];
      const toA = Math.abs(b - c);
      const toB = Math.abs(a - c);
      const toC = Math.abs(a + b - 2 * c);
      // The order of the tests settles ties: left, then up, then upper left. With a = 10, b = 20
      // and c = 12 the distances are 8, 2 and 6, so b is added.
      data[to++] = data[from++] + (toA <= toB && toA <= toC ? a : toB <= toC ? b : c);
    }
  }
}

/** Each sample is the difference from the one of the same colour in the pixel to its left. */
function undoTiff(
  data: Uint8Array,
  rowLength: number,
  { colors = 1, bitsPerComponent: bits = 8, columns = 1 }: PredictorParams,
): DecodedBytes {
  for (let start = 0; start < data.length; start += rowLength) {
    const end = Math.min(start + rowLength, data.length);
    if (bits === 8) {
      // Must run from left to right, as the sample added has to be decoded already.
      for (let i = start + colors; i < end; i++) data[i] += data[i - colors];
    } else if (bits === 16) {
      for (let i = start + colors * 2; i + 1 < end; i += 2) {
        const left = i - colors * 2;
        // Big-endian samples are added whole so that the low bytes carry: 0x00ff + 0x0001 gives
        // 0x0100.
        const sum = ((data[i] + data[left]) << 8) + data[i + 1] + data[left + 1];
        data[i] = sum >> 8;
        data[i + 1] = sum;
      }
    } else {
      undoTiffBits(data, start, end, colors, bits, columns);
    }
  }
  return { data, complete: true };
}

function undoTiffBits(
  data: Uint8Array,
  start: number,
  end: number,
  colors: number,
  bits: number,
  columns: number,
): void {
  const mask = (1 << bits) - 1;
  const pixelBits = colors * bits;
  // Stops before the padding bits of a row, or where its data end.
  const endBit = Math.min((end - start) * 8, columns * pixelBits);
  for (let bit = pixelBits; bit < endBit; bit += bits) {
    const left = bit - pixelBits;
    const leftSample = data[start + (left >> 3)] >> (8 - bits - (left & 7));
    const shift = 8 - bits - (bit & 7);
    const place = start + (bit >> 3);
    const byte = data[place];
    // The mask also drops the neighbours still above `leftSample`. With one 4-bit colour, 0x35
    // becomes 0x38: 3 stays and 5 + 3 is 8.
    data[place] = (byte & ~(mask << shift)) | ((((byte >> shift) + leftSample) & mask) << shift);
  }
}
