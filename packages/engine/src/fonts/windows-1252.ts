// ISO 32000-2, Annex D: WinAnsiEncoding.

/** The characters of Windows-1252's bytes 0x80 to 0x9F; the five unused ones stand for themselves. */
const upperControls = "€\u0081‚ƒ„…†‡ˆ‰Š‹Œ\u008dŽ\u008f\u0090‘’“”•–—˜™š›œ\u009džŸ";

const codes = new Map(
  Array.from(upperControls, (character, i) => [character.charCodeAt(0), 0x80 + i]),
);

/** The Windows-1252 code of a character above U+00FF, or the character's own code. */
export function windows1252Code(unit: number): number {
  return unit < 0x100 ? unit : (codes.get(unit) ?? unit);
}

/** The character of a Windows-1252 code. */
export function windows1252Character(code: number): string {
  return code >= 0x80 && code < 0xa0 ? upperControls[code - 0x80] : String.fromCharCode(code);
}

export function windows1252Bytes(text: string): Uint8Array {
  const data = new Uint8Array(text.length);
  for (let i = 0; i < text.length; i++) data[i] = windows1252Code(text.charCodeAt(i));
  return data;
}
