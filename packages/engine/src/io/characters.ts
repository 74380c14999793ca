// ISO 32000-2, 7.2: lexical conventions.

/** What PDF syntax takes a byte for. */
export const regularCharacter = 0;
export const whiteSpace = 1;
export const delimiter = 2;

/** One of the kinds above for each byte. */
export const characterKind = new Uint8Array(256);
for (const code of [0, 9, 10, 12, 13, 32]) characterKind[code] = whiteSpace;
for (const character of "()<>[]{}/%") characterKind[character.charCodeAt(0)] = delimiter;

/** The value of a hexadecimal digit, 255 for any other byte. */
export const hexDigitValue = new Uint8Array(256).fill(255);
for (let digit = 0; digit < 16; digit++) {
  const character = digit.toString(16);
  hexDigitValue[character.charCodeAt(0)] = digit;
  hexDigitValue[character.toUpperCase().charCodeAt(0)] = digit;
}
