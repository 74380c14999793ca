/*
 * Checks the reordering of lines with mixed directions, first as whole strings through Bidi and
 * then as bare embedding levels through resolveLevels. Even levels run to the right and odd ones
 * to the left, with 0 and 1 as the levels of the two kinds of paragraph.
 */
import { expect, test } from "vitest";
import { Bidi } from "../../../src/fonts/rtl/bidi.ts";
import { BidiClass } from "../../../src/fonts/rtl/bidi-classes.ts";
import { resolveLevels } from "../../../src/fonts/rtl/bidi-levels.ts";

const bidi = new Bidi();

test.each([
  ["abc", "abc"],
  ["(", ")"],
  ["שלום", "םולש"],
  ["(אב)", "(בא)"],
  ["(abc)", "(abc)"],
  ["abc אבג def", "def גבא abc"],
  ["אבג 123 דהו", "והד 123 גבא"],
  ["سعر 12.5", "12.5 رعس"],
  ["abc (אב) def", "def (בא) abc"],
  ["אב, גד.", ".דג ,בא"],
  ["", ""],
])("shows %j as %j in a right-to-left paragraph", (logical, visual) => {
  expect(bidi.getLogicalToVisualString(logical, true).rtlText).toBe(visual);
  // Reordering these lines a second time gives back the first order, brackets included, since they
  // are mirrored twice.
  expect(bidi.getLogicalToVisualString(visual, true).rtlText).toBe(logical);
});

test("tells where each character came from", () => {
  const { orderedIndexes } = bidi.getLogicalToVisualString("אבג 123 דהו", true);
  // Place i holds the index that the character shown there had in the input. The digits at 4 to 6
  // keep their order while everything around them is reversed.
  expect([...orderedIndexes]).toEqual([10, 9, 8, 7, 4, 5, 6, 3, 2, 1, 0]);
});

test("reverses a right-to-left stretch in a left-to-right paragraph", () => {
  const { rtlText } = bidi.getLogicalToVisualString("abc (אבג) def", false);
  expect(rtlText).toBe("abc (גבא) def");
});

// Taken from the Unicode Character Database's test data: classes, then the levels in a
// left-to-right and in a right-to-left paragraph.
test.each([
  ["L NSM R", "001", "221"],
  ["AL NSM EN", "112", "112"],
  ["R EN ES EN", "1222", "1222"],
  ["AL EN CS EN", "1222", "1222"],
  ["L EN ES EN", "0000", "2222"],
  ["EN ET CS R", "0001", "2211"],
  ["ET EN ET AN", "0002", "2222"],
  ["R ON AN L", "1120", "1122"],
  ["L ON EN R", "0001", "2221"],
  ["L WS ON R", "0001", "2111"],
  ["AL ET EN L", "1120", "1122"],
])("resolves the levels of %s", (names, inLeftToRight, inRightToLeft) => {
  // The classes are numbers, looked up by the names that the table uses.
  const classes = Uint8Array.from(
    names.split(" "),
    (name) => BidiClass[name as keyof typeof BidiClass],
  );
  // No level here goes beyond 2, so one digit for each character is enough.
  expect(resolveLevels(classes, 0).join("")).toBe(inLeftToRight);
  expect(resolveLevels(classes, 1).join("")).toBe(inRightToLeft);
});
