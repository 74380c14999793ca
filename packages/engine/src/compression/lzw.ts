// ISO 32000-2, 7.4.4: LZWDecode.

import { checkLimit, type DecodedBytes, growOutput, trimOutput } from "./decoded-bytes.ts";

const clearTable = 256;
const endOfData = 257;
const tableSize = 4096;
/** No entry is longer than the number of codes between two clearings. */
const longestEntry = tableSize;

/**
 * Decodes LZW data. `earlyChange` is 1 when codes grow one entry early, as usual, else 0.
 *
 * An entry is the previous code's text and one byte more, and both stand in the output already, so the table holds
 * just their place and length.
 */
export function decodeLzw(data: Uint8Array, earlyChange: number, limit: number): DecodedBytes {
  const starts = new Uint32Array(tableSize);
  const lengths = new Uint16Array(tableSize);
  let output: Uint8Array = new Uint8Array(Math.min(data.length * 3, limit) + longestEntry);
  let written = 0;
  let next = endOfData + 1;
  let codeBits = 9;
  let bits = 0;
  let bitCount = 0;
  let previousStart = -1;
  let previousLength = 0;
  let complete = true;

  for (let position = 0; ; ) {
    while (bitCount < codeBits && position < data.length) {
      bits = (bits << 8) | data[position++];
      bitCount += 8;
    }
    if (bitCount < codeBits) break;
    bitCount -= codeBits;
    const code = (bits >>> bitCount) & ((1 << codeBits) - 1);

    if (code === endOfData) break;
    if (code === clearTable) {
      next = endOfData + 1;
      codeBits = 9;
      previousStart = -1;
      continue;
    }
    if (written + longestEntry > output.length)
      output = growOutput(output, written, longestEntry, limit);
    if (previousStart >= 0 && next < tableSize) {
      starts[next] = previousStart;
      lengths[next] = previousLength + 1;
      next++;
    }
    const start = written;
    if (code < clearTable) {
      output[written++] = code;
    } else if (code < next) {
      const end = written + lengths[code];
      for (let from = starts[code]; written < end; ) output[written++] = output[from++];
    } else {
      complete = false;
      break;
    }
    previousStart = start;
    previousLength = written - start;
    if (next + earlyChange >= 1 << codeBits && codeBits < 12) codeBits++;
  }
  checkLimit(written, limit);
  return { data: trimOutput(output, written), complete };
}
