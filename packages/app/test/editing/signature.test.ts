/*
 * Checks that a long signature gets wider lines unless its pen is wide already, and that the area
 * takes in the whole ink.
 */
import { PdfPoint } from "@paperlon/engine";
import { expect, test } from "vitest";
import { inkOf, normalizeSignature } from "../../src/editing/signatures/signature.ts";

test.each([
  { what: "a long signature", length: 550, pen: 2, width: 5 },
  { what: "a short one", length: 110, pen: 2, width: 2 },
  { what: "one with a wide pen", length: 550, pen: 20, width: 20 },
])("the lines of $what are $width wide, and none is cut off", ({ length, pen, width }) => {
  const points = [new PdfPoint(7, 9), new PdfPoint(7, 9 + length)];
  const { strokes, area } = inkOf(normalizeSignature([{ points, color: 0, width: pen }]));
  expect(strokes.map((stroke) => stroke.width)).toEqual([width]);
  // Half a line's width lies beyond each end: length 110 with width 2 gives x -1 and height 112.
  expect(area).toMatchObject({ x: -width / 2, width, height: length + width });
});
