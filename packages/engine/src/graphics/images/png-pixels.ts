// ISO/IEC 15948, 8 and 9: interlacing and filtering.

import { checkLimit, trimOutput } from "../../compression/decoded-bytes.ts";
import { inflatePrefix } from "../../compression/inflate.ts";
import { undoPredictor } from "../../compression/predictor.ts";
import { PdfArgumentError } from "../../errors.ts";
import { maxDecodedBytes } from "../../limits.ts";

export interface PngHeader {
  width: number;
  height: number;
  bitDepth: number;
  /** How many samples a pixel has besides the one for alpha. */
  colors: number;
  hasAlpha: boolean;
  interlaced: boolean;
}

/** The pixels in every `step`th column and row from the first on. They are stored as a picture of their own. */
interface Pass {
  x: number;
  y: number;
  stepX: number;
  stepY: number;
  width: number;
  height: number;
}

/** First column and row, column and row steps. */
const interlacedPasses = [
  [0, 0, 8, 8],
  [4, 0, 8, 8],
  [0, 4, 4, 8],
  [2, 0, 4, 4],
  [0, 2, 2, 4],
  [1, 0, 2, 2],
  [0, 1, 1, 2],
];

function getPasses({ width, height, interlaced }: PngHeader): Pass[] {
  return (interlaced ? interlacedPasses : [[0, 0, 1, 1]])
    .map(([x, y, stepX, stepY]) => ({
      x,
      y,
      stepX,
      stepY,
      width: Math.ceil((width - x) / stepX),
      height: Math.ceil((height - y) / stepY),
    }))
    .filter((pass) => pass.width > 0 && pass.height > 0);
}

/** The bytes of a stored row, without the one that names its filter. */
function getRowLength(width: number, header: PngHeader): number {
  return Math.ceil((width * countSamples(header) * header.bitDepth) / 8);
}

function countSamples({ colors, hasAlpha }: PngHeader): number {
  return hasAlpha ? colors + 1 : colors;
}

/** The stored rows, each behind the byte that names its filter. Fails unless all are there. */
export function inflateRows(header: PngHeader, compressed: Uint8Array): Uint8Array {
  let length = 0;
  for (const pass of getPasses(header))
    length += pass.height * (getRowLength(pass.width, header) + 1);
  checkLimit(length, maxDecodedBytes);
  // The two bytes of the zlib header say nothing that matters here.
  const rows = inflatePrefix(compressed.subarray(2), length);
  if (rows.length < length) throw new PdfArgumentError("Insufficient data", { code: "damaged" });
  return rows;
}

export interface PngPixels {
  /** The colour samples, row by row; of 16 bits the upper 8. */
  colors: Uint8Array;
  /** One byte a pixel, when there is transparency. */
  alpha?: Uint8Array;
}

/**
 * Undoes filters and interlacing, and parts colours and alpha. The rows are overwritten: a picture that is not interlaced
 * is worked on in place, since its pixels only move towards the front.
 *
 * `transparentColor` holds the bytes of the 16-bit colour that stands for transparency.
 */
export function decodePixels(
  header: PngHeader,
  rows: Uint8Array,
  transparentColor?: Uint8Array,
): PngPixels {
  const { width, height, bitDepth, colors: colorCount, hasAlpha, interlaced } = header;
  const rowLength = Math.ceil((width * colorCount * Math.min(bitDepth, 8)) / 8);
  const colors = interlaced ? new Uint8Array(rowLength * height) : rows;
  const alpha = hasAlpha || transparentColor ? new Uint8Array(width * height) : undefined;
  let start = 0;
  for (const pass of getPasses(header)) {
    const end = start + pass.height * (getRowLength(pass.width, header) + 1);
    const pixels = undoFilters(rows.subarray(start, end), header, pass.width);
    if (bitDepth >= 8) placeBytes(pixels, pass);
    else if (interlaced) placeBits(pixels, pass);
    start = end;
  }
  return { colors: trimOutput(colors, rowLength * height), alpha };

  function placeBytes(pixels: Uint8Array, pass: Pass): void {
    const sampleLength = bitDepth >> 3;
    const alphaOffset = colorCount * sampleLength;
    const pixelLength = countSamples(header) * sampleLength;
    let from = 0;
    for (let y = pass.y; y < height; y += pass.stepY) {
      for (let x = pass.x; x < width; x += pass.stepX) {
        const pixel = y * width + x;
        if (alpha) {
          alpha[pixel] = transparentColor
            ? startsWith(pixels, from, transparentColor)
              ? 0
              : 255
            : pixels[from + alphaOffset];
        }
        const to = pixel * colorCount;
        for (let i = 0; i < colorCount; i++) colors[to + i] = pixels[from + i * sampleLength];
        from += pixelLength;
      }
    }
  }

  /** Pixels of less than a byte have one sample. */
  function placeBits(pixels: Uint8Array, pass: Pass): void {
    const passRowLength = getRowLength(pass.width, header);
    for (let row = 0; row < pass.height; row++) {
      const from = row * passRowLength;
      const to = (pass.y + row * pass.stepY) * rowLength;
      for (let i = 0; i < pass.width; i++) {
        const bit = (pass.x + i * pass.stepX) * bitDepth;
        const sample = getSample(pixels, from, i, bitDepth);
        colors[to + (bit >> 3)] |= sample << (8 - bitDepth - (bit & 7));
      }
    }
  }
}

/** The rows of a pass without their filters and the bytes that name them. */
function undoFilters(rows: Uint8Array, header: PngHeader, width: number): Uint8Array {
  const rowLength = getRowLength(width, header) + 1;
  // A row with an unknown filter is shown as it stands.
  for (let at = 0; at < rows.length; at += rowLength) if (rows[at] > 4) rows[at] = 0;
  return undoPredictor(rows, {
    predictor: 15,
    colors: countSamples(header),
    bitsPerComponent: header.bitDepth,
    columns: width,
  }).data;
}

function startsWith(data: Uint8Array, from: number, prefix: Uint8Array): boolean {
  for (let i = 0; i < prefix.length; i++) if (data[from + i] !== prefix[i]) return false;
  return true;
}

/** A sample of at most 8 bits from the row that begins at `start`. */
function getSample(data: Uint8Array, start: number, index: number, bitDepth: number): number {
  const bit = index * bitDepth;
  return (data[start + (bit >> 3)] >> (8 - bitDepth - (bit & 7))) & ((1 << bitDepth) - 1);
}

/** The alpha of each pixel of a picture whose pixels are numbers of palette entries. */
export function lookUpAlpha(
  { width, height, bitDepth }: PngHeader,
  entries: Uint8Array,
  alphaOfEntry: Uint8Array,
): Uint8Array {
  const table = new Uint8Array(256).fill(255);
  table.set(alphaOfEntry.subarray(0, 256));
  const rowLength = Math.ceil((width * bitDepth) / 8);
  const alpha = new Uint8Array(width * height);
  for (let y = 0, at = 0; y < height; y++) {
    for (let x = 0; x < width; x++) {
      alpha[at++] = table[getSample(entries, y * rowLength, x, bitDepth)];
    }
  }
  return alpha;
}
