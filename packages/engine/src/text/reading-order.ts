// UAX #9: the order of letters that run both ways.

import { Bidi } from "../fonts/rtl/bidi.ts";
import { belongsToLetter, isBlank, middleOf, type PlacedGlyph } from "./placed-glyph.ts";

const rightToLeft = /[\u0591-\u07ff\ufb1d-\ufdfd\ufe70-\ufefc]/;
const letter = /\p{L}/u;

const bidi = new Bidi();

export function hasRightToLeftText(glyphs: readonly PlacedGlyph[]): boolean {
  return glyphs.some(({ text }) => rightToLeft.test(text));
}

/**
 * The letters of a line as they stand on the page, and the marks on each. They go by their middles, since a blank may
 * lie under the sign beside it.
 */
export function orderByPlace(glyphs: readonly PlacedGlyph[]): {
  letters: PlacedGlyph[];
  marks: Map<PlacedGlyph, PlacedGlyph[]>;
} {
  const letters = glyphs.filter((glyph) => !belongsToLetter(glyph));
  const places = new Map(letters.map((letter) => [letter, middleOf(letter, glyphs[0].run)]));
  const placeOf = (letter: PlacedGlyph) => places.get(letter)!;
  const steps = letters.filter(
    (letter, index) => placeOf(letter) < placeOf(letters[index - 1] ?? letter),
  );

  // A mark follows its letter in the order of reading, which the file may have turned round: then no word ends with one.
  const isTurned = 2 * steps.length < letters.length && !hasMarkedEnd(glyphs);
  const marks = new Map<PlacedGlyph, PlacedGlyph[]>();
  let next = 0;
  for (const glyph of glyphs) {
    if (glyph === letters[next]) next++;
    else {
      const isBefore = isTurned && next < letters.length;
      const letter = letters[isBefore ? next : Math.max(0, next - 1)];
      const onLetter = marks.get(letter);
      if (onLetter) onLetter.push(glyph);
      else marks.set(letter, [glyph]);
    }
  }
  return { letters: letters.sort((first, second) => placeOf(first) - placeOf(second)), marks };
}

/** Whether a mark stands between a letter and a blank or the end. */
function hasMarkedEnd(glyphs: readonly PlacedGlyph[]): boolean {
  return glyphs.some((glyph, index) => {
    const next = glyphs[index + 1];
    return belongsToLetter(glyph) && (!next || isBlank(next));
  });
}

export function isMostlyRightToLeft(glyphs: readonly PlacedGlyph[]): boolean {
  const rtlCount = glyphs.filter(({ text }) => rightToLeft.test(text)).length;
  return 2 * rtlCount > glyphs.filter(({ text }) => letter.test(text)).length;
}

/**
 * The order in which glyphs are read that stand in a line like this. A file has brackets as they look. On a page in Hebrew
 * or Arabic, a line that begins or ends so may still have more letters of another writing.
 */
export function orderForReading(
  glyphs: readonly PlacedGlyph[],
  isPageRightToLeft: boolean,
): PlacedGlyph[] {
  const letters = isPageRightToLeft ? glyphs.filter(({ text }) => letter.test(text)) : [];
  const isLikePage = hasRightToLeftText([...letters.slice(0, 1), ...letters.slice(-1)]);
  const units = markArabicNumbers(glyphs.map(({ text }) => text.charAt(0) || " ").join(""));
  const { rtlText, orderedIndexes } = bidi.getLogicalToVisualString(
    units,
    isLikePage || isMostlyRightToLeft(glyphs),
  );
  return Array.from(orderedIndexes, (index, place) => {
    const glyph = glyphs[index];
    const isMirrored =
      !glyph.isAsRead && glyph.text.length === 1 && units[index] !== rtlText[place];
    return isMirrored ? { ...glyph, text: rtlText[place] } : glyph;
  });
}

/**
 * Numbers that are read after Arabic, which stands to the right of them, are ordered like those of its own: a "%" or "-"
 * stands at their other side.
 */
function markArabicNumbers(line: string): string {
  return line.replace(/(^|\p{L})(\P{L}+)(?=\p{Script=Arabic})/gu, (all, before, signs: string) =>
    before === "" || rightToLeft.test(before)
      ? before + signs.replace(/[0-9]/g, (digit) => String.fromCharCode(0x660 + Number(digit)))
      : all,
  );
}
