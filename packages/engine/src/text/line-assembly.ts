import { joinAccents } from "./accents.ts";
import { belongsToLetter, isBlank, type PlacedGlyph } from "./placed-glyph.ts";
import {
  hasRightToLeftText,
  isMostlyRightToLeft,
  orderByPlace,
  orderForReading,
} from "./reading-order.ts";
import { turnStackedLetters } from "./stacked-letters.ts";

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
  for (const glyph of turnStackedLetters(glyphs)) {
    if (!base || !isOnLine(glyph, base, line[line.length - 1])) {
      if (glyph.text === "") continue;
      line = [];
      lines.push(line);
      base = glyph;
    } else if (glyph.run.size > base.run.size && !belongsToLetter(glyph)) {
      base = glyph;
    }
    line.push(glyph);
  }
  let isRightToLeft: boolean | undefined;
  return lines
    .map((glyphsOfLine) => {
      const shown = joinAccents(trimBlanks(glyphsOfLine).filter(isShown));
      if (!hasRightToLeftText(shown)) return partWords(shown);
      const { letters, marks } = orderByPlace(shown);
      isRightToLeft ??= isMostlyRightToLeft(glyphs);
      const ordered = orderForReading(partWords(letters), isRightToLeft);
      return trimBlanks(ordered.flatMap((letter) => [letter, ...(marks.get(letter) ?? [])]));
    })
    .filter(({ length }) => length > 0);
}

/** Not a place to hyphenate a word that takes no room: the next letter stands there. */
function isShown(glyph: PlacedGlyph, index: number, line: readonly PlacedGlyph[]): boolean {
  if (glyph.text !== "\xad" || index === line.length - 1) return true;
  return 2 * gapBetween(glyph, line[index + 1]) > -glyph.width * glyph.run.unit;
}

export function trimBlanks(glyphs: PlacedGlyph[]): PlacedGlyph[] {
  const isText = ({ text }: PlacedGlyph) => text.trim() !== "";
  return glyphs.slice(Math.max(0, glyphs.findIndex(isText)), glyphs.findLastIndex(isText) + 1);
}

/** Whether a glyph goes on with the line in which `base` is the largest glyph so far and `last` the last one. */
function isOnLine(glyph: PlacedGlyph, base: PlacedGlyph, last: PlacedGlyph): boolean {
  if (glyph.run === last.run) return true;
  const { direction, size } = base.run;
  const other = glyph.run;
  if (belongsToLetter(glyph)) return Math.hypot(glyph.x - last.x, glyph.y - last.y) < 2 * size;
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
    run,
    x: x + a * width,
    y: y + b * width,
    width: Math.max(0, gap) / (run.unit || 1),
    isGap: true,
  };
}

function partWords(glyphs: readonly PlacedGlyph[]): PlacedGlyph[] {
  const parted: PlacedGlyph[] = [];
  let letter: PlacedGlyph | undefined;
  let isParted = true;
  let isSpaced: boolean | undefined;
  for (const glyph of glyphs) {
    const last = parted.at(-1);
    if (letter && last && !isParted && !isBlank(glyph) && !belongsToLetter(glyph)) {
      const size = Math.min(letter.run.size, glyph.run.size);
      let gap = gapBetween(last, glyph);
      // A mark may end before the letter that it stands on.
      if (last !== letter) gap = Math.min(gap, gapBetween(letter, glyph));
      const isWide = gap > widestLetterGap * size;
      if (isWide) isSpaced ??= isEvenlySpaced(glyphs);
      if ((isWide && !isSpaced) || gap < -size) {
        parted.push(blankBehind(last, gap));
        isParted = true;
      }
    }
    parted.push(glyph);
    if (!belongsToLetter(glyph)) letter = glyph;
    // What can't be read between two gaps parts the words around it only once.
    if (glyph.text !== "") isParted = isBlank(glyph);
  }
  return parted;
}

/** Whether a line has blanks between its words, and the same lesser gap between all other letters, as some titles. */
function isEvenlySpaced(glyphs: readonly PlacedGlyph[]): boolean {
  let [least, most, leastBetweenWords] = [Infinity, -Infinity, Infinity];
  let letter: PlacedGlyph | undefined;
  let isParted = false;
  for (const glyph of glyphs) {
    if (isBlank(glyph)) isParted = true;
    if (isBlank(glyph) || belongsToLetter(glyph)) continue;
    const gap = letter ? gapBetween(letter, glyph) : undefined;
    if (gap !== undefined && isParted) leastBetweenWords = Math.min(leastBetweenWords, gap);
    else if (gap !== undefined) [least, most] = [Math.min(least, gap), Math.max(most, gap)];
    letter = glyph;
    isParted = false;
  }
  const isEven = most - least < widestLetterGap * glyphs[0].run.size;
  return isEven && most < leastBetweenWords && leastBetweenWords < Infinity;
}
