import { PdfPoint, PdfRectangle, unspacedWriting } from "@paperlon/engine";
import { boxAt } from "./packing.ts";
import type { PageGlyphs } from "./read-glyphs.ts";

/** Some of a page's glyphs, from the first to before the last. */
export interface GlyphRange {
  readonly start: number;
  readonly end: number;
}

interface TextPart extends GlyphRange {
  readonly bounds: PdfRectangle;
}

interface Line extends TextPart {
  readonly words: readonly TextPart[];
}

/** How much larger than two words the rectangle around both may be; slanting ones need far more. */
const widestGap = 1.5;

const segmenter = new Intl.Segmenter(undefined, { granularity: "word" });

/** The text of a page, to be selected glyph by glyph. All places are in points of the unturned page. */
export class SelectableText {
  readonly #glyphs: PageGlyphs;
  readonly #lines: readonly Line[];

  constructor(glyphs: PageGlyphs) {
    this.#glyphs = glyphs;
    const { texts, wordStarts, lineStarts } = glyphs;
    const words = Array.from(wordStarts, (start, index) =>
      this.#part(start, wordStarts[index + 1] ?? texts.length),
    );
    this.#lines = Array.from(lineStarts, (first, index) => {
      const wordsOfLine = words.slice(first, lineStarts[index + 1]);
      return { ...join(wordsOfLine), words: wordsOfLine };
    });
  }

  get lines(): readonly Line[] {
    return this.#lines;
  }

  /** What a range takes of the lines and words that it touches. */
  linesOf({ start, end }: GlyphRange): Line[] {
    return this.#lines
      .filter((line) => line.start < end && line.end > start)
      .map((line) => {
        if (line.start >= start && line.end <= end) return line;
        const words = line.words
          .filter((word) => word.start < end && word.end > start)
          .map((word) => this.#part(Math.max(start, word.start), Math.min(end, word.end)));
        return { ...join(words), words };
      });
  }

  /** What a range takes of each line, in several parts where what lies between them is not in it. */
  partsOf(range: GlyphRange): TextPart[] {
    return this.linesOf(range).flatMap((line) => this.#joinWords(line));
  }

  /** The places of a range's words, as one where the gap between two is no more than a gap. */
  marksOf(range: GlyphRange): PdfRectangle[] {
    const isGap = ({ bounds }: TextPart, a: TextPart, b: TextPart) =>
      areaOf(bounds) < widestGap * (areaOf(a.bounds) + areaOf(b.bounds));
    return this.linesOf(range)
      .flatMap((line) => this.#joinWords(line, isGap))
      .map(({ bounds }) => bounds);
  }

  #joinWords(
    { words, start, end }: Line,
    canJoin: (joined: TextPart, last: TextPart, word: TextPart) => boolean = () => true,
  ): TextPart[] {
    // Where directions mix, words lie between others that come much later.
    const line = this.#lines.findLast((each) => each.start <= start)!;
    const others = glyphsOf(line)
      .filter((glyph) => glyph < start || glyph >= end)
      .map((glyph) => centreOf(this.boundsOf(glyph)));
    const parts: TextPart[] = [];
    for (const word of words) {
      const last = parts.at(-1);
      const joined = last && join([last, word]);
      const isOne =
        joined &&
        canJoin(joined, last, word) &&
        !others.some((place) => distance(joined.bounds, place) === 0);
      if (isOne) parts.pop();
      parts.push(isOne ? joined : word);
    }
    return parts;
  }

  textOf({ start, end }: GlyphRange): string {
    return this.#glyphs.texts.slice(start, end).join("");
  }

  /** The word at a place, or so near to it that a finger may have meant it. */
  wordAt(place: PdfPoint): GlyphRange | undefined {
    const letters = this.#lines
      .filter((line) => this.#isNear(line.bounds, line.start, place))
      .flatMap(glyphsOf)
      .filter((glyph) => this.#glyphs.texts[glyph].trim() !== "");
    const glyph = nearest(letters, (index) => distance(this.boundsOf(index), place));
    if (glyph === undefined || !this.#isNear(this.boundsOf(glyph), glyph, place)) return undefined;
    return this.#wordOf(glyph);
  }

  /** The word to which a finger goes on that pressed another one: the nearest in the line beside it. */
  wordBeside(place: PdfPoint, pressed: GlyphRange): GlyphRange {
    const from = this.#lines.findLast(({ start }) => start <= pressed.start);
    const letters = glyphsOf(this.#lineAt(place, from)!).filter(
      (glyph) => this.#glyphs.texts[glyph].trim() !== "",
    );
    return this.#wordOf(nearest(letters, (glyph) => distance(this.boundsOf(glyph), place))!);
  }

  /** In writing that has no blanks between words, it is what a dictionary says. */
  #wordOf(glyph: number): GlyphRange {
    const part = this.#lines.flatMap(({ words }) => words).findLast(({ start }) => start <= glyph)!;
    const text = this.textOf(part);
    if (!unspacedWriting.test(text)) return part;
    const place = this.textOf({ start: part.start, end: glyph }).length;
    const { index, segment } = segmenter.segment(text).containing(place)!;
    let next = 0;
    const glyphs = glyphsOf(part).filter((each) => {
      const at = next;
      next += this.#glyphs.texts[each].length;
      return at >= index && at < index + segment.length;
    });
    return { start: glyphs[0], end: glyphs[glyphs.length - 1] + 1 };
  }

  /** Whether a mouse that goes down at a place means the text. Hands begin beside the first letter. */
  isText(place: PdfPoint): boolean {
    return this.#lines
      .filter((line) => this.#isNear(line.bounds, line.start, place, 1))
      .flatMap(glyphsOf)
      .some((glyph) => this.#isNear(this.boundsOf(glyph), glyph, place, 1));
  }

  /** The glyph before which a cursor would stand that is brought as near to a place as it can be. */
  cursorAt(place: PdfPoint): number {
    const line = this.#lineAt(place);
    if (!line) return 0;
    const glyph = this.#nearestGlyph(line, place);
    const centre = centreOf(this.boundsOf(glyph));
    const { x, y } = this.#directionAt(glyph, line);
    return (place.x - centre.x) * x + (place.y - centre.y) * y > 0 ? glyph + 1 : glyph;
  }

  /** Where the text at a glyph leads, as a vector. */
  directionAt(glyph: number): PdfPoint {
    return this.#directionAt(glyph, this.#lines.findLast(({ start }) => start <= glyph)!);
  }

  boundsOf(glyph: number): PdfRectangle {
    return boxAt(this.#glyphs.bounds, glyph);
  }

  #part(start: number, end: number): TextPart {
    const { bounds } = this.#glyphs;
    let [left, top, right, bottom] = [Infinity, Infinity, -Infinity, -Infinity];
    // There may be tens of thousands of glyphs.
    for (let at = 4 * start; at < 4 * end; at += 4) {
      left = Math.min(left, bounds[at]);
      top = Math.min(top, bounds[at + 1]);
      right = Math.max(right, bounds[at] + bounds[at + 2]);
      bottom = Math.max(bottom, bounds[at + 1] + bounds[at + 3]);
    }
    return { start, end, bounds: new PdfRectangle(left, top, right - left, bottom - top) };
  }

  /** Whether a place is no farther from a box than so much of one of its glyphs. */
  #isNear(box: PdfRectangle, glyph: number, place: PdfPoint, share = 0.5): boolean {
    const { width, height } = this.boundsOf(glyph);
    return distance(box, place) <= Math.max(width, height) * share;
  }

  #directionAt(glyph: number, { start, end }: GlyphRange): PdfPoint {
    const from = centreOf(this.boundsOf(Math.max(start, glyph - 1)));
    const to = centreOf(this.boundsOf(Math.min(end - 1, glyph + 1)));
    return from.equals(to) ? new PdfPoint(1, 0) : new PdfPoint(to.x - from.x, to.y - from.y);
  }

  /**
   * The line at a place, or else beside it, be it far from its end. What stands in another column doesn't count:
   * between two columns the one with the line `from` goes on.
   */
  #lineAt(place: PdfPoint, from?: Line): Line | undefined {
    // Where lines slant, the rectangles around them lie over one another.
    const lines = this.#lines.map((line) => {
      const bounds = this.boundsOf(this.#nearestGlyph(line, place));
      const { x, y } = centreOf(bounds);
      return {
        line,
        gap: distance(bounds, place),
        x: Math.abs(x - place.x),
        y: Math.abs(y - place.y),
      };
    });
    const near = nearest(lines, ({ gap }) => gap);
    if (!near || near.gap === 0) return near?.line;
    const direction = this.#directionAt(near.line.start, near.line);
    const isUpright = Math.abs(direction.y) > Math.abs(direction.x);
    /** Whether a box lies before a line's column, behind it, or in it. */
    const sideOf = (box: PdfRectangle, { bounds }: Line) =>
      isUpright
        ? Number(box.y > bounds.bottom) - Number(box.bottom < bounds.y)
        : Number(box.x > bounds.right) - Number(box.right < bounds.x);
    const side = from ? sideOf(from.bounds, near.line) : 0;
    const isBetween =
      side !== 0 && side === sideOf(new PdfRectangle(place.x, place.y, 0, 0), near.line);
    const base = isBetween ? from! : near.line;
    const column = lines.filter(({ line }) => sideOf(line.bounds, base) === 0);
    return nearest(column, ({ x, y }) => (isUpright ? x + y / 1000 : y + x / 1000))!.line;
  }

  #nearestGlyph(line: GlyphRange, place: PdfPoint): number {
    return nearest(glyphsOf(line), (glyph) => distance(this.boundsOf(glyph), place))!;
  }
}

function join(parts: readonly TextPart[]): TextPart {
  const bounds = parts.map((part) => part.bounds).reduce((all, next) => all.union(next));
  return { start: parts[0].start, end: parts[parts.length - 1].end, bounds };
}

function areaOf({ width, height }: PdfRectangle): number {
  return width * height;
}

function centreOf({ x, y, width, height }: PdfRectangle): PdfPoint {
  return new PdfPoint(x + width / 2, y + height / 2);
}

function distance({ x, y, right, bottom }: PdfRectangle, place: PdfPoint): number {
  const across = Math.max(x - place.x, 0, place.x - right);
  return Math.hypot(across, Math.max(y - place.y, 0, place.y - bottom));
}

function glyphsOf({ start, end }: GlyphRange): number[] {
  return Array.from({ length: end - start }, (_, index) => start + index);
}

/** Of several that are as near, the last one: it lies on top. */
function nearest<Value>(
  values: Iterable<Value>,
  distanceOf: (value: Value) => number,
): Value | undefined {
  let [found, least] = [undefined as Value | undefined, Number.POSITIVE_INFINITY];
  for (const value of values) {
    const distance = distanceOf(value);
    if (distance <= least) [found, least] = [value, distance];
  }
  return found;
}
