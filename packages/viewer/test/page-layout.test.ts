/*
 * Checks the arithmetic that stacks pages below each other: each is scaled to the viewport's
 * width, with a gap of 4 between neighbours and optional room at both ends. The last test rounds
 * that layout to device pixels.
 */
import { PdfRectangle, PdfSize } from "@paperlon/engine";
import { expect, test } from "vitest";
import { displayedSizes, PageLayout } from "../src/layout/page-layout.ts";
import { PixelGrid } from "../src/layout/pixel-grid.ts";

const letter = new PdfSize(612, 792);

test("stands every page at the viewport's width below the one before", () => {
  const layout = new PageLayout([letter, new PdfSize(792, 612), letter], 400);
  const heights = [(400 * 792) / 612, (400 * 612) / 792];
  expect(layout.pageInfo(1)).toEqual({ offset: 0, pageSize: new PdfSize(400, heights[0]) });
  expect(layout.pageInfo(2).offset).toBeCloseTo(heights[0] + 4);
  expect(layout.pageInfo(2).pageSize.height).toBeCloseTo(heights[1]);
  expect(layout.height).toBeCloseTo(2 * heights[0] + heights[1] + 8);
  expect(new PageLayout([letter], 400).height).toBeCloseTo(heights[0]);
});

test("leaves room before the first page and after the last", () => {
  const layout = new PageLayout([letter, letter], 612, { top: 50, bottom: 60 });
  // Page 1 starts at 0, so going there shows the room above it, though its paper begins at 50.
  expect([layout.startOf(1), layout.pageInfo(1).offset, layout.pageAt(20)]).toEqual([0, 50, 1]);
  expect([layout.startOf(2), layout.height]).toEqual([846, 50 + 792 + 4 + 792 + 60]);
});

test("gives pages without a size a usual one", () => {
  // One unusable side, be it zero or NaN, replaces both.
  const sizes = displayedSizes([0, 100, Number.NaN, 300], [100, 0, 100, 400]);
  expect(sizes).toEqual([letter, letter, letter, new PdfSize(300, 400)]);
});

test("finds the page at a height, the gap counting to the page above", () => {
  // A page of 96 and its gap make 100, so page 2000 starts at 199,900. Heights outside the
  // document give the nearest page.
  const layout = new PageLayout(Array(2000).fill(new PdfSize(100, 96)), 100);
  const heights = [-5, 0, 99.9, 100, 150, 199_900, 1e9];
  expect(heights.map((y) => layout.pageAt(y))).toEqual([1, 1, 1, 2, 2, 2000, 2000]);
});

test("puts pages on whole device pixels", () => {
  const layout = new PageLayout([new PdfSize(595, 842), new PdfSize(595, 842)], 400);
  expect(new PixelGrid(layout, 1, 3).pageBox(1)).toEqual(new PdfRectangle(0, 0, 1200, 1698));
  // Page 2 begins at (566.05 + 4) * 4.5 = 2565.2 and is 2547.2 high; both are rounded.
  expect(new PixelGrid(layout, 1.5, 3).pageBox(2)).toEqual(new PdfRectangle(0, 2565, 1800, 2547));
});
