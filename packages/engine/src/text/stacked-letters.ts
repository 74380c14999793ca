import { PdfTransformationMatrix } from "../geometry.ts";
import { GlyphRun, isBlank, middleOf, type PlacedGlyph } from "./placed-glyph.ts";

/** Shares of a letter's size. */
const shortestStep = 0.25;
const longestStep = 1.12;
const farthestMiddle = 0.2;

const uprightLetters = /[\u2e80-\u9fff\ud840-\ud887\uf900-\ufaff\ufe30-\ufe4f\uff01-\uffef]/;

/** Turns Chinese and Japanese letters that a file sets one by one below each other into glyphs of vertical writing. */
export function turnStackedLetters(glyphs: readonly PlacedGlyph[]): readonly PlacedGlyph[] {
  if (!glyphs.some(isUpright)) return glyphs;
  const turned: PlacedGlyph[] = [];
  for (let start = 0; start < glyphs.length; ) {
    let end = start + 1;
    if (isUpright(glyphs[start])) {
      while (end < glyphs.length && isBelow(glyphs[end], glyphs[end - 1])) end++;
    }
    const isStacked = end - start > 1;
    for (; start < end; start++) turned.push(isStacked ? turnDown(glyphs[start]) : glyphs[start]);
  }
  return turned;
}

function isUpright({ text }: PlacedGlyph): boolean {
  return text.charCodeAt(0) >= 0x2e80 && uprightLetters.test(text);
}

/** Whether such a letter, or a blank, stands straight below the glyph before it, no farther than a letter's size. */
function isBelow(glyph: PlacedGlyph, last: PlacedGlyph): boolean {
  if (!isBlank(glyph) && !isUpright(glyph)) return false;
  const { direction, size, font } = last.run;
  const { x, y } = glyph.run.direction;
  if (font.codes.isVertical || direction.x * x + direction.y * y < 0.95) return false;
  const step = (glyph.y - last.y) * direction.x - (glyph.x - last.x) * direction.y;
  // A blank may stand anywhere in the room that it leaves.
  if (step < (isBlank(glyph) ? 0 : shortestStep * size) || step > longestStep * size) return false;
  return Math.abs(middleOf(glyph, last.run) - middleOf(last, last.run)) < farthestMiddle * size;
}

function turnDown({ text, run, x, y, width }: PlacedGlyph): PlacedGlyph {
  const { a, b, c, d } = run.matrix;
  const left = x + (a * width) / 2 + c * run.ascent;
  const top = y + (b * width) / 2 + d * run.ascent;
  const matrix = new PdfTransformationMatrix(-c, -d, a, b, left, top);
  const sides = { ascent: width / 2, descent: -width / 2 };
  const height = run.ascent - run.descent;
  return { text, run: new GlyphRun(run.font, matrix, 0, sides), x: left, y: top, width: height };
}
