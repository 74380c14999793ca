import { expect, test } from "vitest";
import { fillCells, limitText, switchButtons } from "../../src/forms/field-rules.ts";
import { fitFontSize } from "../../src/lettering/font-size.ts";

test("a limit counts characters, not halves of them", () => {
  expect(limitText("a😀b", 2)).toBe("a😀");
  expect(limitText("a😀b", 0)).toBe("a😀b");
});

test.each([
  ["left", "ab", "ab..."],
  ["right", "ab", "...ab"],
  ["center", "ab", ".ab.."],
  ["center", "abcdefg", "abcde"],
] as const)("cells aligned to the %s hold %s as %s", (alignment, text, expected) => {
  const cells = fillCells(text, 5, alignment);
  expect(cells.map((character) => character || ".").join("")).toBe(expected);
});

test("buttons of one value go together only in unison", () => {
  const values = ["a", "b", "a"];
  expect(switchButtons(values, 0, true)).toEqual([true, false, true]);
  expect(switchButtons(values, 0, true, false)).toEqual([true, false, false]);
  expect(switchButtons(values, 0, false)).toEqual([false, false, false]);
});

test.each([
  ["the largest common size that fits", 5, 12],
  ["as small as a long text takes", 70, 1.428],
  ["never so small that nothing is left", 9000, 0.248],
])("text gets %s", (_, width, expected) => {
  expect(fitFontSize({ width, height: 1.2 }, { width: 100, height: 16 })).toBe(expected);
});
