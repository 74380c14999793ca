/*
 * Checks that digits of several scripts are read as a page number, and that unusable or
 * out-of-range input gives undefined.
 */
import { expect, test } from "vitest";
import { readPageNumber } from "../src/scrolling/read-page-number.ts";

test.each([
  ["12", 12],
  [" 1 ", 1],
  ["١٢", 12],
  ["１０", 10],
  ["৯", 9],
  ["", undefined],
  ["0", undefined],
  ["13", undefined],
  ["-1", undefined],
  ["1.5", undefined],
])('"%s" of 12 pages is page %s', (text, pageNumber) => {
  expect(readPageNumber(text, 12)).toBe(pageNumber);
});
