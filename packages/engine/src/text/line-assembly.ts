import { joinAccents } from "./accents.ts";
import { isBlank, type PlacedGlyph } from "./placed-glyph.ts";
import { hasRightToLeftText, orderByPlace, orderForReading } from "./reading-order.ts";

/** Shares of the font size. */
const widestLetterGap = 0.13;
const farthestBaseline = 0.5;
const nearestBaseline = 0.15;
/** Of two font sizes in one line. */
const largestRatio = 4;

/**
 * The lines of a page, each as its glyphs in the order in which they are read. Where words stand apart without a blank,
 * one is put between them.
 */
export function assembleLines(glyphs: readonly PlacedGlyph[]): PlacedGlyph[][] {
  const lines: PlacedGlyph[][] = [];
  let line: PlacedGlyph[] = [];
  let base: PlacedGlyph | undefined;
  for (const glyph of glyphs) {
    if (!base || !isOnLine(glyph, base, line[line.length - 1])) {
      line = [];
      lines.push(line);
      base = glyph;
    } else if (glyph.run.size > base.run.size) {
      base = glyph;
    }
    line.push(glyph);
  }
  for (const glyphsOfLine of lines) joinAccents(glyphsOfLine);
  return lines
    .map((glyphsOfLine) =>
      trimBlanks(
        hasRightToLeftText(glyphsOfLine)
          ? orderForReading(partWords(orderByPlace(glyphsOfLine)))
          : partWords(glyphsOfLine),
      ),
    )
    .filter(({ length }) => length > 0);
}

function trimBlanks(glyphs: PlacedGlyph[]): PlacedGlyph[] {
  const isText = ({ text }: PlacedGlyph) => text.trim() !== "";
  return glyphs.slice(Math.max(0, glyphs.findIndex(isText)), glyphs.findLastIndex(isText) + 1);
}

/** Whether a glyph goes on with the line in which `base` is the largest glyph so far and `last` the last one. */
function isOnLine(glyph: PlacedGlyph, base: PlacedGlyph, last: PlacedGlyph): boolean {
  const { direction, size } = base.run;
  const other = glyph.run;
  if (direction.x * other.direction.x + direction.y * other.direction.y < 0.95) return false;
  const largest = Math.max(size, other.size);
  if (largest > largestRatio * Math.min(size, other.size)) return false;
  const [x, y] = [glyph.x - base.x, glyph.y - base.y];
  const distance = Math.abs(y * direction.x - x * direction.y);
  if (distance > farthestBaseline * largest) return false;
  return distance < nearestBaseline * largest || gapBetween(last, glyph) > -largest;
}

/** From the end of one glyph to the beginning of another, along the first one's baseline; less what parts all letters. */
function gapBetween(first: PlacedGlyph, second: PlacedGlyph): number {
  const { a, b } = first.run.matrix;
  const { x, y } = first.run.direction;
  const advance = first.width + Math.max(0, first.run.letterSpacing);
  const endX = first.x + a * advance;
  const endY = first.y + b * advance;
  return (second.x - endX) * x + (second.y - endY) * y;
}

function blankBehind({ run, x, y, width }: PlacedGlyph, gap: number): PlacedGlyph {
  const { a, b } = run.matrix;
  return {
    text: " ",
    code: 32,
    run,
    x: x + a * width,
    y: y + b * width,
    width: Math.max(0, gap) / (Math.hypot(a, b) || 1),
  };
}

function partWords(glyphs: PlacedGlyph[]): PlacedGlyph[] {
  const parted: PlacedGlyph[] = [];
  for (const glyph of glyphs) {
    const last = parted.at(-1);
    if (last && !isBlank(last) && !isBlank(glyph)) {
      const size = Math.min(last.run.size, glyph.run.size);
      let gap = gapBetween(last, glyph);
      // An accent may end before the letter that it stands on.
      if (last.text === "") gap = Math.min(gap, gapBetween(parted.at(-2) ?? last, glyph));
      if (gap > widestLetterGap * size || gap < -size) {
        parted.push(blankBehind(last, gap));
      }
    }
    parted.push(glyph);
  }
  return parted;
}
