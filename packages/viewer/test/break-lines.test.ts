/*
 * Checks where `breakLines` ends a line, given a function that says whether a line fits, and that
 * long texts don't make it slow.
 */
import { expect, test } from "vitest";
import { breakLines } from "../src/break-lines.ts";

test.each([
  ["between words", "one two three", ["one", "two", "three"]],
  ["within long words", "a seventeen b", ["a", "seven", "teen", "b"]],
  ["not for blanks behind a word", "abcdefghij   k", ["abcde", "fghij", "k"]],
  ["not within a letter", "abcde\u0301f", ["abcde\u0301", "f"]],
  ["between words without blanks", "契約書の内容", ["契約書の", "内容"]],
  ["and run as their paragraph", "שלום Paper", ["שלום", "\u200fPaper"]],
])("lines break %s", (_, text, lines) => {
  const count = (line: string) => line.normalize("NFC").length;
  expect(breakLines(text, (line) => count(line) <= 5)).toEqual(lines);
});

test("a word of many pages is not measured to its end for each line", () => {
  let measured = 0;
  breakLines("x".repeat(20_000), (line) => {
    measured += line.length;
    return line.length <= 80;
  });
  // The word fills 250 lines of 80. Measuring all that is left for each line would add up to
  // 2,510,000 letters, which is over this bound.
  expect(measured).toBeLessThan(2_000_000);
});

test("a text of a whole book is broken in time", () => {
  const text = "one two ".repeat(100_000);
  // Ten pairs of words fill a line of 80, so 100,000 pairs make 10,000 lines.
  expect(breakLines(text, (line) => line.length <= 80)).toHaveLength(10_000);
});
