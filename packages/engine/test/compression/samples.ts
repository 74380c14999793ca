import { latin1Bytes } from "../../src/bytes.ts";

/** The same bytes in every run, without a pattern. */
export function randomBytes(length: number, seed = 1): Uint8Array {
  const bytes = new Uint8Array(length);
  let state = seed;
  for (let i = 0; i < length; i++) {
    state ^= state << 13;
    state ^= state >>> 17;
    state ^= state << 5;
    bytes[i] = state >>> 8;
  }
  return bytes;
}

/** Words in a random order, with the repetitions that text has. */
export function wordyText(length: number): Uint8Array {
  const words = "the page of a document holds text and lines 0 12 595.28 Tj ET BT Tf re W n".split(
    " ",
  );
  const choices = randomBytes(length);
  let text = "";
  for (let i = 0; text.length < length; i++) text += `${words[choices[i] % words.length]} `;
  return latin1Bytes(text.slice(0, length));
}

/** Each value is rarer than the one before by the golden ratio, which makes the longest codes. */
export function fadingBytes(length: number): Uint8Array {
  const random = randomBytes(length * 2);
  return Uint8Array.from({ length }, (_, i) => {
    const fraction = (random[i * 2] * 256 + random[i * 2 + 1] + 1) / 65537;
    return Math.floor(-Math.log(fraction) / Math.log(1.618));
  });
}
