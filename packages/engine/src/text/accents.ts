import { middleOf, type PlacedGlyph } from "./placed-glyph.ts";

/** Accents that are letters of their own, each with the mark that joins the letter before it. */
const marks = new Map([
  ["`", "\u0300"],
  ["´", "\u0301"],
  ["ˆ", "\u0302"],
  ["^", "\u0302"],
  ["˜", "\u0303"],
  ["~", "\u0303"],
  ["¯", "\u0304"],
  ["˘", "\u0306"],
  ["˙", "\u0307"],
  ["¨", "\u0308"],
  ["˚", "\u030a"],
  ["˝", "\u030b"],
  ["ˇ", "\u030c"],
  ["¸", "\u0327"],
  ["˛", "\u0328"],
]);

/** Joins letters with the accents that some programs paint over them, most often before the letter. */
export function joinAccents(glyphs: readonly PlacedGlyph[]): readonly PlacedGlyph[] {
  const joinedAccents = new Set<PlacedGlyph>();
  for (let index = 0; index < glyphs.length; index++) {
    const accent = glyphs[index];
    const mark = marks.get(accent.text);
    if (mark === undefined) continue;
    for (const place of [index + 1, index - 1]) {
      const letter = glyphs[place];
      if (!letter || joinedAccents.has(letter) || !isOver(accent, letter)) continue;
      const joined = (letter.text.replace("ı", "i") + mark).normalize("NFC");
      if (joined.length !== 1) continue;
      letter.text = joined;
      joinedAccents.add(accent);
      break;
    }
  }
  return joinedAccents.size > 0 ? glyphs.filter((glyph) => !joinedAccents.has(glyph)) : glyphs;
}

function isOver(accent: PlacedGlyph, letter: PlacedGlyph): boolean {
  const distance = middleOf(accent, letter.run) - middleOf(letter, letter.run);
  return 2 * Math.abs(distance) < letter.width * letter.run.size;
}
