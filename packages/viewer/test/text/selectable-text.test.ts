/*
 * Checks how places on a page lead to letters, words and lines, and how a range of letters leads
 * back to text and marks. `layOut` makes text from lines of square letters, so that expected
 * places can be worked out by tens: the letter with index 3 of a line at 0 covers 30 to 40. Ranges
 * count letters through the whole text and leave out their `end`. Other tests place letters by
 * hand where lines slant or mix directions of reading.
 */
import { PdfPoint } from "@paperlon/engine";
import { expect, test } from "vitest";
import { SelectableText } from "../../src/text/selectable-text.ts";

type TextLine = [text: string, x: number, y: number, step?: number];

/** Lines of letters 10 points wide and high, each from its first letter's place on. */
const layOut = (...lines: TextLine[]) => layOutAlong("x", lines);

/** The same along either axis: then the other one leads from line to line. */
function layOutAlong(axis: "x" | "y", lines: readonly TextLine[]): SelectableText {
  const texts: string[] = [];
  const bounds: number[] = [];
  const wordStarts: number[] = [];
  const lineStarts: number[] = [];
  for (const [text, x, y, step = 10] of lines) {
    // Lines count in words, not in letters: after "ab cd ef gh", with its four words and three
    // blanks, the next line starts at 7.
    lineStarts.push(wordStarts.length);
    [...text].forEach((letter, index) => {
      // A blank is a word of its own: "ab cd" has words that start at 0, 2 and 3.
      if (index === 0 || letter === " " || text[index - 1] === " ") wordStarts.push(texts.length);
      texts.push(letter);
      const place = [x + index * step, y];
      // `reverse` swaps x and y in the fresh array, which turns the line upright. The letters are
      // square, so their size needs no swap.
      bounds.push(...(axis === "x" ? place : place.reverse()), 10, 10);
    });
  }
  return new SelectableText({
    texts,
    bounds: Float32Array.from(bounds),
    wordStarts: Uint32Array.from(wordStarts),
    lineStarts: Uint32Array.from(lineStarts),
  });
}

test.each([
  { what: "on a word", x: 45, y: 5, word: "cd" },
  { what: "just below it", x: 45, y: 14, word: "cd" },
  { what: "on the blank behind it", x: 53, y: 5, word: "cd" },
  { what: "far from every word", x: 45, y: 30, word: undefined },
])("finds the word for a press $what", ({ x, y, word }) => {
  const text = layOut(["ab cd ef", 0, 0]);
  const found = text.wordAt(new PdfPoint(x, y));
  expect(found && text.textOf(found)).toBe(word);
});

test.each([
  { line: "我们在学习汉语。", x: 35, word: "学习" },
  { line: "東京都に住む", x: 15, word: "東京" },
  { line: "ภาษาไทย", x: 45, word: "ไทย" },
])("finds a word of $line, which has no blanks", ({ line, x, word }) => {
  // Without blanks `layOut` gives the whole line as one word, so the finer division has to come
  // from `wordAt`.
  const text = layOut([line, 0, 0]);
  expect(text.textOf(text.wordAt(new PdfPoint(x, 5))!)).toBe(word);
});

const columns = layOut(["abcdef", 0, 0], ["gh", 0, 12], ["ijkl", 0, 40], ["mnopqr", 100, 27]);
/**
 * The first letter is the rightmost, at 30 to 40, and the third covers 10 to 20. For a place at 18
 * the cursor goes before that third letter, since its right half is read first.
 */
const rightToLeft = layOut(["אבגד", 30, 0, -10]);

test.each([
  { what: "on the left half of a letter", text: columns, x: 22, y: 5, before: "ab" },
  { what: "on its right half", text: columns, x: 28, y: 5, before: "abc" },
  { what: "far beside a short line", text: columns, x: 58, y: 13, before: "abcdefgh" },
  {
    what: "between lines, with another column beside",
    text: columns,
    x: 22,
    y: 36,
    before: "abcdefghij",
  },
  {
    what: "on the right half of a letter read from there",
    text: rightToLeft,
    x: 18,
    y: 5,
    before: "אב",
  },
])("puts a cursor that is brought $what", ({ text, x, y, before }) => {
  expect(text.textOf({ start: 0, end: text.cursorAt(new PdfPoint(x, y)) })).toBe(before);
});

/** A paragraph whose last line is short, the next one, and another column. */
const paragraphs: TextLine[] = [
  ["ab cd ef gh", 0, 0],
  ["ij kl", 0, 12],
  ["mn op qr st", 0, 36],
  ["uv wx", 150, 6],
];

test.each([
  { what: "in the margin", x: 118, y: 5, word: "gh" },
  { what: "just before another column", x: 145, y: 5, word: "gh" },
  { what: "behind another column", x: 230, y: 11, word: "wx" },
  { what: "behind a short last line", x: 105, y: 17, word: "kl" },
  { what: "between paragraphs", x: 105, y: 26, word: "kl" },
  { what: "just above a paragraph", x: 105, y: 33, word: "st" },
  { what: "between two words", x: 53, y: 5, word: "cd" },
  { what: "below everything", x: 32, y: 90, word: "op" },
])("goes on to the nearest word for a finger $what", ({ x, y, word }) => {
  // The word "ab", from which the finger set out.
  const pressed = { start: 0, end: 2 };
  const [text, upright] = [layOut(...paragraphs), layOutAlong("y", paragraphs)];
  expect(text.textOf(text.wordBeside(new PdfPoint(x, y), pressed))).toBe(word);
  // The same text with its axes swapped, and so is the finger's place: the word must not depend on
  // the direction of the lines.
  expect(upright.textOf(upright.wordBeside(new PdfPoint(y, x), pressed))).toBe(word);
});

test("tells lines that slant by what stands at a place", () => {
  // Each letter stands 1 lower than the one before, so the first line reaches from 0 to 20 and the
  // second from 12 to 32. Their heights overlap, and only the letters near a place tell the lines
  // apart.
  const places = Array.from({ length: 11 }, (_, index) => [10 * index, index]);
  const slanting = new SelectableText({
    texts: [..."abcdefghijkABCDEFGHIJK"],
    bounds: Float32Array.from(
      [0, 12].flatMap((top) => places.flatMap(([x, y]) => [x, y + top, 10, 10])),
    ),
    wordStarts: Uint32Array.of(0, 11),
    lineStarts: Uint32Array.of(0, 1),
  });
  // At x 102 the first line's "k" covers 10 to 20 in height and the second line's "K" 22 to 32, so
  // 17 belongs to "k", whose index is 10.
  expect(slanting.cursorAt(new PdfPoint(102, 17))).toBe(10);
  expect(slanting.cursorAt(new PdfPoint(2, 15))).toBe(11);
});

test("marks nothing between two words that isn't selected", () => {
  // After "abcd" come three letters read from the right, so the last one, at 50 to 60, stands
  // between the others. A selection that ends before it needs two marks with a hole there.
  const places = [0, 10, 20, 30, 70, 60, 50];
  const mixed = new SelectableText({
    texts: [..."abcdאבג"],
    bounds: Float32Array.from(places.flatMap((x) => [x, 0, 10, 10])),
    wordStarts: Uint32Array.of(0, 4, 6),
    lineStarts: Uint32Array.of(0),
  });
  const mark = (end: number) => mixed.marksOf({ start: 0, end }).map(({ x, right }) => [x, right]);
  expect(mark(6)).toEqual([
    [0, 40],
    [60, 80],
  ]);
  // With the last letter selected too, the marks must reach from 0 to 80; how many there are is
  // left open.
  expect(mark(7).flat()).toEqual(expect.arrayContaining([0, 80]));
  // Nor does a mark that is made of it.
  const parts = mixed.partsOf({ start: 0, end: 6 });
  expect(parts.map((part) => [mixed.textOf(part), part.bounds.width])).toEqual([
    ["abcd", 40],
    ["אב", 20],
  ]);
});

test("takes from each line what is selected of it", () => {
  const lines = columns.linesOf({ start: 4, end: 7 });
  expect(lines.map((line) => [columns.textOf(line), line.bounds])).toEqual([
    ["ef", expect.objectContaining({ x: 40, y: 0, width: 20, height: 10 })],
    ["g", expect.objectContaining({ x: 0, y: 12, width: 10, height: 10 })],
  ]);
});
