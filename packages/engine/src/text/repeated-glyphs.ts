import { isBlank, type PlacedGlyph } from "./placed-glyph.ts";

/** What the content of a page shows at once. */
interface ShownString {
  readonly glyphs: readonly PlacedGlyph[];
  /** Those that are seen; the blanks of a string that has nothing else. */
  readonly signs: readonly PlacedGlyph[];
}

/**
 * Leaves out the strings whose letters all stand where the same ones were shown before, or nearly so: some programs paint
 * a text several times over for weight, outlines and shadows.
 */
export function leaveOutCopies(glyphs: readonly PlacedGlyph[]): readonly PlacedGlyph[] {
  const strings = splitStrings(glyphs);
  // What is painted again begins where something began before. Few pages have that.
  const starts = new SignPlaces();
  if (!strings.some(({ signs: [first] }) => first && !starts.add(first))) return glyphs;
  const places = new SignPlaces();
  let isCopy = false;
  return strings.flatMap((string) => {
    const added = string.signs.filter((sign) => places.add(sign));
    // What can't be read goes with the string before.
    if (string.signs.length > 0) isCopy = added.length === 0;
    return isCopy ? [] : string.glyphs;
  });
}

function splitStrings(glyphs: readonly PlacedGlyph[]): ShownString[] {
  const strings: ShownString[] = [];
  for (let start = 0, end = 0; start < glyphs.length; start = end) {
    while (end < glyphs.length && glyphs[end].run === glyphs[start].run) end++;
    const string = glyphs.slice(start, end);
    const signs = string.filter(({ text }) => text !== "");
    const letters = signs.filter((sign) => !isBlank(sign));
    strings.push({ glyphs: string, signs: letters.length > 0 ? letters : signs });
  }
  return strings;
}

/** How far from a letter it is painted again at most, along the line and across: a share of its size, and points. */
const farthestCopy = { share: 0.15, points: 8 };
const cellSize = 2 * farthestCopy.points;
/** How many of one letter are kept of a cell: more of them can't be read. */
const maxInCell = 50;

/** Where signs were shown, by what they stand for and by the cell of the page. */
class SignPlaces {
  readonly #cells = new Map<string, Map<number, PlacedGlyph[]>>();

  /** False when the same sign was shown so near that the two can't be neighbours, as in "all". */
  add(sign: PlacedGlyph): boolean {
    const { text, run, x, y, width } = sign;
    const cells = this.#cells.get(text) ?? new Map<number, PlacedGlyph[]>();
    this.#cells.set(text, cells);
    const half = (Math.abs(width) * run.unit) / 2 || Infinity;
    const reach = Math.min(farthestCopy.share * run.size, farthestCopy.points);
    const { direction } = run;
    const isNear = (other: PlacedGlyph) => {
      const [right, down] = [other.x - x, other.y - y];
      const along = Math.abs(right * direction.x + down * direction.y);
      return (
        along < Math.min(reach, half) && Math.abs(down * direction.x - right * direction.y) < reach
      );
    };
    for (const column of cellsNear(x, reach)) {
      for (const row of cellsNear(y, reach)) {
        if (cells.get(cellKey(column, row))?.some(isNear)) return false;
      }
    }
    const key = cellKey(Math.floor(x / cellSize), Math.floor(y / cellSize));
    const cell = cells.get(key);
    if (!cell) cells.set(key, [sign]);
    else if (cell.length < maxInCell) cell.push(sign);
    return true;
  }
}

/** One or two of them. */
function cellsNear(place: number, reach: number): number[] {
  const first = Math.floor((place - reach) / cellSize);
  const last = Math.floor((place + reach) / cellSize);
  return first === last ? [first] : [first, last];
}

/** Cells that get the same one are far apart. */
const cellKey = (column: number, row: number) => column * 100_003 + row;
