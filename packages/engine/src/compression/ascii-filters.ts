// ISO 32000-2, 7.4.2 and 7.4.3: ASCIIHexDecode and ASCII85Decode.

import { checkLimit, type DecodedBytes } from "./decoded-bytes.ts";

const isSpace = (byte: number) => byte === 32 || (byte >= 8 && byte <= 13) || byte === 0;
const tilde = 0x7e;
const greaterThan = 0x3e;

/** Decodes ASCII85 text up to its end marker, or to its end where the marker is missing. */
export function decodeAscii85(data: Uint8Array, limit: number): DecodedBytes {
  let zeroGroups = 0;
  for (const byte of data) if (byte === 0x7a) zeroGroups++;
  // One letter stands for four bytes there.
  checkLimit(zeroGroups * 4, limit);
  const output = new Uint8Array(Math.ceil((data.length - zeroGroups) / 5) * 4 + zeroGroups * 4);
  let written = 0;
  let group = 0;
  let digits = 0;
  let complete = true;
  for (const byte of data) {
    if (byte >= 0x21 && byte <= 0x75) {
      group = group * 85 + byte - 0x21;
      if (++digits < 5) continue;
      output[written++] = group >>> 24;
      output[written++] = group >>> 16;
      output[written++] = group >>> 8;
      output[written++] = group;
      group = 0;
      digits = 0;
    } else if (byte === 0x7a && digits === 0) {
      written += 4;
    } else if (!isSpace(byte)) {
      complete = byte === tilde;
      break;
    }
  }
  if (digits > 1) {
    // The missing digits count as the highest, so that cutting the group rounds to the bytes that were meant.
    for (let i = digits; i < 5; i++) group = group * 85 + 84;
    for (let shift = 24; digits > 1; digits--, shift -= 8) output[written++] = group >>> shift;
  }
  return { data: output.subarray(0, written), complete };
}

/** Decodes hexadecimal text; a last digit without a partner is followed by a zero. */
export function decodeAsciiHex(data: Uint8Array): DecodedBytes {
  const output = new Uint8Array((data.length + 1) >> 1);
  let digits = 0;
  let complete = true;
  for (const byte of data) {
    const letter = byte | 32;
    let digit = -1;
    if (byte >= 0x30 && byte <= 0x39) digit = byte - 0x30;
    else if (letter >= 0x61 && letter <= 0x66) digit = letter - 0x57;
    if (digit >= 0) {
      output[digits >> 1] |= digits & 1 ? digit : digit << 4;
      digits++;
    } else if (!isSpace(byte)) {
      complete = byte === greaterThan;
      break;
    }
  }
  return { data: output.subarray(0, (digits + 1) >> 1), complete };
}
