// RFC 1951, 3.2: the tables that the encoder and the decoder share.

export const endOfBlock = 256;
export const minMatch = 3;
export const maxMatch = 258;
export const maxCodeLength = 15;

export const lengthExtraBits = Uint8Array.of(
  0,
  0,
  0,
  0,
  0,
  0,
  0,
  0,
  1,
  1,
  1,
  1,
  2,
  2,
  2,
  2,
  3,
  3,
  3,
  3,
  4,
  4,
  4,
  4,
  5,
  5,
  5,
  5,
  0,
);
export const distanceExtraBits = Uint8Array.from({ length: 30 }, (_, code) =>
  Math.max(0, (code >> 1) - 1),
);
export const lengthBases = firstValues(lengthExtraBits, minMatch);
// The longest match has a code of its own, beside the one that its bits would give.
lengthBases[28] = maxMatch;
export const distanceBases = firstValues(distanceExtraBits, 1);

/** The order in which a block header gives the lengths of the code length codes. */
export const codeLengthOrder = Uint8Array.of(
  16,
  17,
  18,
  0,
  8,
  7,
  9,
  6,
  10,
  5,
  11,
  4,
  12,
  3,
  13,
  2,
  14,
  1,
  15,
);

export const fixedLiteralLengths = Uint8Array.from({ length: 288 }, (_, symbol) =>
  symbol < 144 ? 8 : symbol < 256 ? 9 : symbol < 280 ? 7 : 8,
);
export const fixedDistanceLengths = new Uint8Array(30).fill(5);

function firstValues(extraBits: Uint8Array, start: number): Uint16Array {
  const values = new Uint16Array(extraBits.length);
  let next = start;
  extraBits.forEach((bits, code) => {
    values[code] = next;
    next += 1 << bits;
  });
  return values;
}

const reversedBytes = Uint8Array.from({ length: 256 }, (_, byte) => {
  let reversed = 0;
  for (let bit = 0; bit < 8; bit++) reversed |= ((byte >> bit) & 1) << (7 - bit);
  return reversed;
});

/**
 * Gives each symbol its canonical code, first bit lowest, as it stands in the data.
 * False when the lengths ask for more codes than there are.
 */
export function assignCodes(lengths: Uint8Array, codes: Uint16Array): boolean {
  const counts = new Uint16Array(maxCodeLength + 1);
  for (const length of lengths) counts[length]++;
  counts[0] = 0;
  const next = new Uint16Array(maxCodeLength + 1);
  for (let length = 1, code = 0; length <= maxCodeLength; length++) {
    code = (code + counts[length - 1]) << 1;
    if (code + counts[length] > 1 << length) return false;
    next[length] = code;
  }
  for (let symbol = 0; symbol < lengths.length; symbol++) {
    const length = lengths[symbol];
    if (length === 0) continue;
    const code = next[length]++;
    codes[symbol] = ((reversedBytes[code & 255] << 8) | reversedBytes[code >> 8]) >> (16 - length);
  }
  return true;
}
