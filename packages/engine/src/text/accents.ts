import type { PlacedGlyph } from "./page-glyphs.ts";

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
export function joinAccents(glyphs: readonly PlacedGlyph[]): void {
  glyphs.forEach((accent, index) => {
    const mark = marks.get(accent.text);
    if (mark === undefined) return;
    for (const letter of [glyphs[index + 1], glyphs[index - 1]]) {
      if (!letter || !isOver(accent, letter)) continue;
      const joined = (letter.text.replace("ı", "i") + mark).normalize("NFC");
      if (joined.length !== 1) continue;
      letter.text = joined;
      accent.text = "";
      return;
    }
  });
}

function isOver(accent: PlacedGlyph, letter: PlacedGlyph): boolean {
  const { direction, size } = letter.run;
  const { a, b } = accent.run.matrix;
  const x = accent.x + (a * accent.width) / 2 - letter.x;
  const y = accent.y + (b * accent.width) / 2 - letter.y;
  const place = x * direction.x + y * direction.y;
  return place > 0 && place < letter.width * size;
}
