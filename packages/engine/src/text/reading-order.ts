import { Bidi } from "../fonts/rtl/bidi.ts";
import { middleOf, type PlacedGlyph } from "./placed-glyph.ts";

const rightToLeft = /[\u0591-\u07ff\ufb1d-\ufdfd\ufe70-\ufefc]/;
const letter = /\p{L}/u;

let bidi: Bidi | undefined;

export function hasRightToLeftText(glyphs: readonly PlacedGlyph[]): boolean {
  return glyphs.some(({ text }) => rightToLeft.test(text));
}

/** The glyphs of a line as they stand on the page, by their middles: a blank may lie under the sign beside it. */
export function orderByPlace(glyphs: readonly PlacedGlyph[]): PlacedGlyph[] {
  return glyphs
    .map((glyph) => ({ glyph, place: middleOf(glyph, glyphs[0].run) }))
    .sort((first, second) => first.place - second.place)
    .map(({ glyph }) => glyph);
}

/** The order in which glyphs are read that stand in a line like this. A file has brackets as they look. */
export function orderForReading(glyphs: readonly PlacedGlyph[]): PlacedGlyph[] {
  const rtlCount = glyphs.filter(({ text }) => rightToLeft.test(text)).length;
  const letterCount = glyphs.filter(({ text }) => letter.test(text)).length;
  const units = glyphs.map(({ text }) => text.charAt(0) || " ").join("");
  bidi ??= new Bidi();
  const { rtlText, orderedIndexes } = bidi.getLogicalToVisualString(
    units,
    2 * rtlCount > letterCount,
  );
  return Array.from(orderedIndexes, (index, place) => {
    const glyph = glyphs[index];
    const isMirrored = glyph.text.length === 1 && glyph.text !== rtlText[place];
    return isMirrored ? { ...glyph, text: rtlText[place] } : glyph;
  });
}
