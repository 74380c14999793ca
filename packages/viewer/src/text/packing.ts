import { PdfRectangle } from "@paperlon/engine";
import type { Box } from "../layout/box.ts";

/** Puts left, top, width and height of each box into few bytes: a page may have a million of them. */
export function packBoxes(boxes: readonly Box[]): Float32Array<ArrayBuffer> {
  const packed = new Float32Array(4 * boxes.length);
  boxes.forEach(({ x, y, width, height }, index) => {
    packed.set([x, y, width, height], 4 * index);
  });
  return packed;
}

export function boxAt(packed: Float32Array, index: number): PdfRectangle {
  const [x, y, width, height] = packed.subarray(4 * index, 4 * index + 4);
  return new PdfRectangle(x, y, width, height);
}

/** With which of all parts each group begins, when the groups follow one another. */
export function startsOf(lengths: readonly number[]): Uint32Array<ArrayBuffer> {
  let start = 0;
  return Uint32Array.from(lengths, (length) => {
    start += length;
    return start - length;
  });
}
