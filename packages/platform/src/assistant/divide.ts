/** Where a text is best divided: between paragraphs, else sentences, lines or words. */
const seams = [
  /\n\s*\n/g,
  /[.!?।。！？]["')\]”’»]*\s*\n/g,
  /[.!?।。！？]["')\]”’»]*\s+/g,
  /\n/g,
  /\s+/g,
];

/** How much room a text takes in a model, whatever its script: bytes, of which a token has some three. */
export function measure(text: string): number {
  return Buffer.byteLength(text);
}

/** Divides a text into pieces that measure no more than the limit. */
export function divide(text: string, limit: number): string[] {
  if (measure(text) <= limit) return [text];
  return halve(text).flatMap((half) => divide(half, limit));
}

/** Divides a text near its middle. */
export function halve(text: string): [string, string] {
  const start = Math.floor(text.length / 3);
  const range = text.slice(start, text.length - start);
  const middle = text.length / 2;
  for (const seam of seams) {
    const places = Array.from(
      range.matchAll(seam),
      ({ 0: end, index }) => start + index + end.length,
    );
    if (places.length === 0) continue;
    const place = places.reduce((best, next) =>
      Math.abs(next - middle) < Math.abs(best - middle) ? next : best,
    );
    return [text.slice(0, place), text.slice(place)];
  }
  const half = Math.ceil(middle);
  // Some characters have two halves themselves.
  const place = text.codePointAt(half - 1)! > 0xffff ? half + 1 : half;
  return [text.slice(0, place), text.slice(place)];
}
