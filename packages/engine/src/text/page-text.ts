import { PdfRectangle } from "../geometry.ts";
import { belongsToLetter, boundsOf, type PlacedGlyph } from "./placed-glyph.ts";

/** How a term is compared with a page; without an option in any case and anywhere. */
export type TextSearchOption = "caseSensitive" | "wholeWords" | "both";

/**
 * A page's text as it is searched, small enough to be kept for every page of a document: in one spelling of each
 * character, with one blank wherever a gap, blanks or a new line part two words.
 */
export interface PageText {
  readonly text: string;
  /** Left, top, width and height of each character; nothing for blanks. */
  readonly bounds: Float32Array;
  /** The characters with which lines begin. */
  readonly lineStarts: Uint32Array;
}

export function toPageText(lines: readonly (readonly PlacedGlyph[])[]): PageText {
  const characters: string[] = [];
  const bounds: number[] = [];
  const lineStarts: number[] = [];
  const append = (character: string, { x, y, width, height }: PdfRectangle) => {
    characters.push(character);
    bounds.push(x, y, width, height);
  };
  const appendBlank = () => {
    if ((characters.at(-1) ?? " ") !== " ") append(" ", nothing);
  };
  for (const glyphs of lines) {
    const isUnspaced = unspacedWriting.test(characters.at(-1) ?? "");
    if (!(isUnspaced && unspacedWriting.test(glyphs[0].text))) appendBlank();
    lineStarts.push(characters.length);
    for (let start = 0; start < glyphs.length; ) {
      let spelled = glyphs[start].text;
      let rectangle = boundsOf(glyphs[start]);
      for (start++; start < glyphs.length && belongsToLetter(glyphs[start]); start++) {
        spelled += glyphs[start].text;
        rectangle = rectangle.union(boundsOf(glyphs[start]));
      }
      for (const character of spell(spelled).split("")) {
        if (character.trim() === "") appendBlank();
        else append(character, rectangle);
      }
    }
  }
  return {
    text: characters.join(""),
    bounds: new Float32Array(bounds),
    lineStarts: new Uint32Array(lineStarts),
  };
}

/** Writing that has no blanks between words, such as Chinese and Thai: a new line parts none either. */
export const unspacedWriting =
  /[\p{Script=Han}\p{Script=Hiragana}\p{Script=Katakana}\u3001-\u301f\p{Script=Thai}\p{Script=Lao}\p{Script=Khmer}\p{Script=Myanmar}]/u;

const nothing = new PdfRectangle(0, 0, 0, 0);

/** Where a term stands on a page: for each occurrence a rectangle in every line that it touches. */
export function findInPageText(
  page: PageText,
  term: string,
  option?: TextSearchOption,
): PdfRectangle[][] {
  const isExact = option === "caseSensitive" || option === "both";
  const isWord = option === "wholeWords" || option === "both";
  const text = isExact ? page.text : lowerCase(page.text);
  const spelled = spell(term).replace(/\s+/g, " ");
  const wanted = isExact ? spelled : lowerCase(spelled);
  const found: PdfRectangle[][] = [];
  if (wanted.trim() === "") return found;
  for (let at = text.indexOf(wanted); at >= 0; at = text.indexOf(wanted, at + 1)) {
    const end = at + wanted.length;
    if (!isWord || (isSeparator(text[at - 1]) && isSeparator(text[end]))) {
      found.push(boundsBetween(page, at, end));
    }
  }
  return found;
}

function boundsBetween({ text, bounds, lineStarts }: PageText, from: number, to: number) {
  const rectangles: PdfRectangle[] = [];
  let line = lineOf(lineStarts, from);
  let isNew = true;
  for (let at = from; at < to; at++) {
    while (at >= lineStarts[line + 1]) {
      line++;
      isNew = true;
    }
    if (text[at] === " ") continue;
    const [x, y, width, height] = bounds.subarray(4 * at, 4 * at + 4);
    const rectangle = new PdfRectangle(x, y, width, height);
    const last = isNew ? undefined : rectangles.pop();
    rectangles.push(last?.union(rectangle) ?? rectangle);
    isNew = false;
  }
  return rectangles;
}

/** The last line that begins at a character or before it. */
function lineOf(lineStarts: Uint32Array, character: number): number {
  let [line, end] = [0, lineStarts.length];
  while (end - line > 1) {
    const middle = (line + end) >> 1;
    if (lineStarts[middle] <= character) line = middle;
    else end = middle;
  }
  return line;
}

/** One spelling for what looks the same, without what isn't seen, such as places to hyphenate a word. */
function spell(text: string): string {
  if (text.length === 1 && text < "\x7f") return text;
  return text.normalize("NFKC").replace(/[\u00ad\u200b-\u200f\u2060\ufeff]/g, "");
}

/** Each character keeps its place: only the Turkish İ would become two, and a sigma depends on what follows it. */
function lowerCase(text: string): string {
  return text.replaceAll("İ", "i").toLowerCase().replaceAll("ς", "σ");
}

function isSeparator(character: string | undefined): boolean {
  return character === undefined || character === " " || character === "\\";
}
