// ISO 32000-2, Annex D: PDFDocEncoding.

import { latin1Text } from "../bytes.ts";

/** PDFDocEncoding is Latin-1 except for these, by byte. */
const characters = new Map(
  [
    [0x18, "\u02d8\u02c7\u02c6\u02d9\u02dd\u02db\u02da\u02dc"] as const,
    [0x80, "•†‡…—–ƒ⁄‹›−‰„“”‘’‚™\ufb01\ufb02ŁŒŠŸŽıłœšž"] as const,
    [0xa0, "€"] as const,
  ].flatMap(([first, text]) =>
    Array.from(text, (character, index) => [first + index, character] as const),
  ),
);
const bytesOf = new Map(Array.from(characters, ([byte, character]) => [character, byte]));

export function decodePdfDocText(data: Uint8Array): string {
  if (!data.some((byte) => characters.has(byte))) return latin1Text(data);
  return Array.from(data, (b) => characters.get(b) ?? String.fromCharCode(b)).join("");
}

/** Undefined when the text has a character that the encoding lacks. */
export function encodePdfDocText(text: string): Uint8Array | undefined {
  const data = new Uint8Array(text.length);
  for (let i = 0; i < text.length; i++) {
    const code = text.charCodeAt(i);
    const byte = bytesOf.get(text[i]) ?? code;
    if (byte > 0xff || (byte === code && characters.has(code))) return undefined;
    data[i] = byte;
  }
  return data;
}
