import { PdfRectangle } from "../geometry.ts";
import { belongsToLetter, boundsOf, type PlacedGlyph } from "./placed-glyph.ts";
import { toPlainText, vowels } from "./plain-text.ts";

/** How a term is compared with a page; without an option in any case and anywhere. */
export type TextSearchOption = "caseSensitive" | "wholeWords" | "both";

/**
 * A page's text as it is searched, small enough to be kept for every page of a document: in one spelling of each
 * character, with one blank, or the sign for a possible one, wherever a gap, blanks or a new line part two words.
 */
export interface PageText {
  readonly text: string;
  /** The same as `toPlainText` gives it, with every character at the same place. */
  readonly plain: string;
  /** Left, top, width and height of each character; nothing for blanks. */
  readonly bounds: Float32Array;
  /** The characters with which lines begin. */
  readonly lineStarts: Uint32Array;
}

/** Stands for a hyphen that may belong to the word or only part it: the one at a line's end, or one that says so. */
const softHyphen = "\ufffe";
/** Stands for a gap or a new line that may part no words. */
const possibleBlank = "\uffff";
/** Fills up a letter that is two in the other spelling, so that both have everything at the same places. */
const filler = "\ufdd0";
/** Some lines have such gaps between words, and others only beside slanting letters; a share of a letter's size. */
const widestPossibleGap = 0.16;

export function toPageText(lines: readonly (readonly PlacedGlyph[])[]): PageText {
  const texts: string[] = [];
  const plains: string[] = [];
  const bounds: number[] = [];
  const lineStarts: number[] = [];
  const append = (text: string, { x, y, width, height }: PdfRectangle) => {
    const plain = toPlainLetter(text);
    const length = Math.max(text.length, plain.length);
    texts.push(text.length < length ? text.padEnd(length, filler) : text);
    plains.push(plain.length < length ? plain.padEnd(length, filler) : plain);
    for (let character = 0; character < length; character++) bounds.push(x, y, width, height);
  };
  let last = "";
  let isHyphenated = false;
  for (const glyphs of lines) {
    let parting: Parting | undefined = isHyphenated ? undefined : "line";
    lineStarts.push(bounds.length / 4);
    for (const { text, rectangle, gap, isLast } of lettersOf(glyphs)) {
      const isBehindLetter = !parting && !isHyphenated;
      const isSoftHyphen = isBehindLetter && (isLast ? /[-\xad\u2010]$/ : /\xad$/).test(text);
      const spelled = isSoftHyphen ? spell(text).replace(/-?$/, softHyphen) : spell(text);
      const isLetter = spelled.length === 1 && spelled.trim() !== "";
      const words: string[] = isLetter ? [spelled] : spelled.split(/\s+/);
      for (const [index, word] of words.entries()) {
        if (index > 0) parting = gap ?? "blank";
        if (word === "") continue;
        if (parting && last !== "") append(signOf(parting, last, text), nothing);
        append(word, rectangle);
        parting = undefined;
        isHyphenated = word.endsWith(softHyphen);
      }
      if (text.trim() !== "") last = text;
    }
  }
  return {
    text: texts.join(""),
    plain: plains.join(""),
    bounds: new Float32Array(bounds),
    lineStarts: new Uint32Array(lineStarts),
  };
}

/** Each letter with its marks, and each blank. */
function* lettersOf(glyphs: readonly PlacedGlyph[]) {
  for (let next = 0; next < glyphs.length; ) {
    const gap = kindOfGap(glyphs[next]);
    let { text } = glyphs[next];
    let rectangle = boundsOf(glyphs[next]);
    for (next++; next < glyphs.length && isPartOfLetter(glyphs[next]); next++) {
      text += glyphs[next].text;
      rectangle = rectangle.union(boundsOf(glyphs[next]));
    }
    yield { text, rectangle, gap, isLast: next === glyphs.length };
  }
}

/** A mark, or one of those that Japanese letters of half the width have beside them. */
function isPartOfLetter(glyph: PlacedGlyph): boolean {
  return belongsToLetter(glyph) || glyph.text === "\uff9e" || glyph.text === "\uff9f";
}

/** What parts two letters: a blank of the file's own, a mere gap, or a new line. */
type Parting = "blank" | "gap" | "narrowGap" | "line";

function kindOfGap({ isGap, width }: PlacedGlyph): "gap" | "narrowGap" | undefined {
  if (!isGap) return undefined;
  return width > 0 && width < widestPossibleGap ? "narrowGap" : "gap";
}

function signOf(parting: Parting, before: string, after: string): string {
  if (parting === "blank") return " ";
  if (parting === "narrowGap") return possibleBlank;
  const isBeside = (writing: RegExp) => writing.test(before) || writing.test(after);
  const isPossible = isBeside(unspacedWriting) || (parting === "line" && isBeside(korean));
  return isPossible ? possibleBlank : " ";
}

/** Writing that has no blanks between words, such as Chinese and Thai, with its own punctuation and wide signs. */
export const unspacedWriting =
  /[\p{Script=Han}\u3001-\u30ff\uff01-\uff9f\p{Script=Thai}\p{Script=Lao}\p{Script=Khmer}\p{Script=Myanmar}]/u;

/** Has blanks between words, and new lines within them too. */
const korean = /\p{Script=Hangul}/u;

const nothing = new PdfRectangle(0, 0, 0, 0);

/** Where a term stands on a page: for each occurrence a rectangle in every line that it touches. */
export function findInPageText(
  page: PageText,
  term: string,
  option?: TextSearchOption,
): PdfRectangle[][] {
  const isExact = option === "caseSensitive" || option === "both";
  const isWord = option === "wholeWords" || option === "both";
  const text = isExact ? page.text : page.plain;
  const spelled = spell(term).replace(/\s+/g, " ");
  const wanted = isExact ? spelled : toPlainText(spelled);
  const found: PdfRectangle[][] = [];
  if (wanted.trim() === "") return found;
  for (let at = 0; at < text.length; at++) {
    const end = endOfTerm(text, at, wanted);
    // The second "s" of an "ß" is none of its own.
    if (end < 0 || page.text[at] === filler) continue;
    if (!isWord || (isSeparator(text[at - 1]) && isSeparator(text[end]))) {
      found.push(boundsBetween(page, at, end));
    }
  }
  return found;
}

/** Where a term ends that begins at a place of the text; -1 when it doesn't. */
function endOfTerm(text: string, start: number, term: string): number {
  let at = start;
  for (let next = 0; next < term.length; at++) {
    const character = text[at];
    if (character === term[next]) next++;
    else if (character === softHyphen && term[next] === "-") next += term[next + 1] === " " ? 2 : 1;
    else if (character === possibleBlank && term[next] === " ") next++;
    else if (at === start || !isPassedOver(character)) return -1;
  }
  while (text[at] === filler) at++;
  return at;
}

function isPassedOver(character: string | undefined): boolean {
  return character === softHyphen || character === possibleBlank || character === filler;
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
    if (text[at] === " " || text[at] === possibleBlank) continue;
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

const plainLetters = new Map<string, string>();

/** The same as `toPlainText`, and quicker for letters that come again and again. */
function toPlainLetter(text: string): string {
  let plain = plainLetters.get(text);
  if (plain === undefined) {
    plain = toPlainText(text);
    // A file may say that a letter stands for a whole book.
    if (text.length === 1) plainLetters.set(text, plain);
  }
  return plain;
}

/**
 * One spelling for what looks the same, and for what a keyboard has one sign for. Without what isn't seen, such as places
 * to hyphenate a word.
 */
function spell(text: string): string {
  if (text.length === 1 && text < "\x7f") return text;
  return text
    .normalize("NFKC")
    .replace(vowels, "")
    .replace(/[\u00ad\u200b-\u200f\u2060\ufeff]/g, "")
    .replace(/[\u2018-\u201b]/g, "'")
    .replace(/[\u201c-\u201f]/g, '"')
    .replace(/[\u2010\u2012-\u2015\u2212]/g, "-")
    .replace(/\u2044/g, "/");
}

function isSeparator(character: string | undefined): boolean {
  return character === undefined || [" ", "\\", possibleBlank].includes(character);
}
