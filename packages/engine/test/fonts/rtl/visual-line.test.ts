/*
 * Checks how a line is put into the order in which it is drawn, with marks kept behind their
 * letters. Without a second argument the line's own letters decide its direction.
 */
import { expect, test } from "vitest";
import { joinLetters, toVisualLine } from "../../../src/fonts/rtl/visual-line.ts";

test.each([
  ["a line without letters that run to the left", "abc (1) 2", "abc (1) 2"],
  ["words around a number", "אבג 123 דהו", "והד 123 גבא"],
  ["brackets", "אב (גד)", "(דג) בא"],
  ["a line that begins in Latin letters", "abc אב גד!", "abc דג בא!"],
  ["Latin words in a line that runs to the left", "אב abc def 12", "abc def 12 בא"],
  ["a vowel follows its letter", "\u05e9\u05c1\u05b8\u05d1", "\u05d1\u05e9\u05c1\u05b8"],
  ["marks that only turn the direction are not drawn", "\u200fאב\u200f", "בא"],
])("%s", (_, line, visual) => {
  expect(toVisualLine(line)).toBe(visual);
});

test("a line runs in the direction of its paragraph", () => {
  // True makes the paragraph run to the left, so even the exclamation mark of a purely Latin line
  // moves to its left end.
  expect(toVisualLine("abc אב", true)).toBe("בא abc");
  expect(toVisualLine("abc!", true)).toBe("!abc");
  expect(toVisualLine("אב abc", false)).toBe("בא abc");
});

test("joins Arabic letters and leaves others as they are", () => {
  expect(joinLetters("abc")).toBe("abc");
  // Joining comes first, because a letter's form depends on its neighbours in reading order.
  expect(toVisualLine(joinLetters("سلام"))).toBe("\ufee1\ufefc\ufeb3");
});
