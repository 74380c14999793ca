/*
 * Checks the size that fits measured text into a box: 100 / 70 is cut down to 1.428, not rounded
 * up.
 */
import { expect, test } from "vitest";
import { fitFontSize } from "../../src/lettering/font-size.ts";

test.each([
  ["the largest common size that fits", 5, 12],
  ["as small as a long text takes", 70, 1.428],
  ["never so small that nothing is left", 9000, 0.248],
])("text gets %s", (_, width, expected) => {
  expect(fitFontSize({ width, height: 1.2 }, { width: 100, height: 16 })).toBe(expected);
});
