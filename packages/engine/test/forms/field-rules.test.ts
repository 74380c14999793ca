/*
 * Checks the plain rules for field values: limits on length, letters in cells, and buttons that
 * switch together.
 */
import { expect, test } from "vitest";
import { fillCells, limitText, switchButtons } from "../../src/forms/field-rules.ts";

test("a limit counts characters, not halves of them", () => {
  // The emoji takes two UTF-16 units but counts once; a limit of 0 means none.
  expect(limitText("a😀b", 2)).toBe("a😀");
  expect(limitText("a😀b", 0)).toBe("a😀b");
});

test.each([
  ["left", "ab", "ab..."],
  ["right", "ab", "...ab"],
  ["center", "ab", ".ab.."],
  ["center", "abcdefg", "abcde"],
] as const)("cells aligned to the %s hold %s as %s", (alignment, text, expected) => {
  // Centred, three free cells split into one before and two after.
  const cells = fillCells(text, 5, alignment);
  expect(cells.map((character) => character || ".").join("")).toBe(expected);
});

test("buttons of one value go together only in unison", () => {
  const values = ["a", "b", "a"];
  expect(switchButtons(values, 0, true)).toEqual([true, false, true]);
  expect(switchButtons(values, 0, true, false)).toEqual([true, false, false]);
  expect(switchButtons(values, 0, false)).toEqual([false, false, false]);
});
