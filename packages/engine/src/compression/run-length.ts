// ISO 32000-2, 7.4.5: RunLengthDecode.

import { checkLimit, type DecodedBytes } from "./decoded-bytes.ts";

/** Decodes runs: a byte below 128 precedes that many bytes and one more, one above 128 a byte to repeat. */
export function decodeRunLength(data: Uint8Array, limit: number): DecodedBytes {
  // A first pass only measures, so the limit is checked before the output is allocated, and that
  // happens once.
  let size = 0;
  let end = 0;
  let complete = true;
  while (end < data.length && data[end] !== 128) {
    const isRun = data[end] > 128;
    const count = isRun ? 257 - data[end] : data[end] + 1;
    const present = Math.min(isRun ? 1 : count, data.length - end - 1);
    // Only the last run can be short, since it uses up the data, so overwriting the earlier result
    // loses nothing.
    complete = present === (isRun ? 1 : count);
    size += isRun ? count * present : present;
    end += 1 + present;
  }
  checkLimit(size, limit);

  const output = new Uint8Array(size);
  for (let position = 0, written = 0; position < end; ) {
    const head = data[position++];
    if (head > 128) {
      // A head of 255 repeats its byte twice, 129 does so 128 times. If the byte is missing, the
      // output is already full and `fill` writes nothing.
      output.fill(data[position++], written, written + 257 - head);
      written += 257 - head;
    } else {
      const literal = data.subarray(position, Math.min(position + head + 1, end));
      output.set(literal, written);
      written += literal.length;
      position += head + 1;
    }
  }
  return { data: output, complete };
}
