/*
 * Checks the arithmetic of scrolling and zooming without a browser. Offsets and places are in the
 * layout's own pixels, whatever the scale, so at scale 2 a viewport of 100 x 200 shows 50 x 100 of
 * them. Most tests take the same small document, jump or zoom in it and compare the offset that
 * comes out. The later ones change the viewport or add room for bars above and below the pages.
 */
import { PdfPoint, PdfRectangle, PdfSize } from "@paperlon/engine";
import { expect, test } from "vitest";
import { PageLayout } from "../src/layout/page-layout.ts";
import { PdfScrollable } from "../src/scrolling/pdf-scrollable.ts";

/** Pages of 100 x 96 in a viewport of 100 x 200: one begins every 100 pixels. */
function makeScrollable(pageCount = 10): PdfScrollable {
  const scrollable = new PdfScrollable();
  scrollable.setArea(layOut(pageCount, 100), new PdfSize(100, 200));
  return scrollable;
}

function layOut(pageCount: number, width: number): PageLayout {
  return new PageLayout(Array(pageCount).fill(new PdfSize(100, 96)), width);
}

// Jumps are given as y and x, offsets as x and y. Ten pages end at 996, so the last offset is 996
// - 200 = 796. What is not a number leaves the offset at 300.
test.each([
  { what: "beyond the end", to: [5000, 50], offset: [0, 796] },
  { what: "before the start", to: [-10, -10], offset: [0, 0] },
  { what: "to infinity", to: [Number.POSITIVE_INFINITY, 0], offset: [0, 796] },
  { what: "nowhere", to: [Number.NaN, Number.NaN], offset: [0, 300] },
])("stays in the document when it jumps $what", ({ to: [y, x], offset }) => {
  const scrollable = makeScrollable();
  scrollable.jumpTo(300);
  scrollable.jumpTo(y, x);
  expect(scrollable.currentOffset).toEqual(new PdfPoint(offset[0], offset[1]));
});

test("counts the page at the top as the current one, and the last one at the end", () => {
  const scrollable = makeScrollable();
  // Page 5 begins at 400 and counts from half a pixel before. The end is at 796: just before it
  // page 8 is still at the top, and from 795.6 on it is page 10, though page 9 never was the
  // current one.
  const offsets = [0, 399.4, 399.6, 400, 795.4, 795.6];
  expect(offsets.map((offset) => scrollable.getPageNumber(offset))).toEqual([1, 4, 5, 5, 8, 10]);
  // A document without pages has 0 as its current page.
  expect([makeScrollable(1).currentPage, makeScrollable(0).currentPage]).toEqual([1, 0]);
});

test("counts the page that is found below a bar as the current one", () => {
  const scrollable = new PdfScrollable();
  const pages = Array(10).fill(new PdfSize(100, 96));
  scrollable.setArea(new PageLayout(pages, 100, { top: 50, bottom: 0 }), new PdfSize(100, 200));
  // The place lies 20 pixels into page 5, and the bar hides the top 50 of the view.
  const place = new PdfRectangle(0, scrollable.layout.pageInfo(5).offset + 20, 50, 10);
  scrollable.jumpTo(scrollable.offsetFor(place)!.y);
  expect(scrollable.currentPage).toBe(5);
});

test.each([
  { what: "nothing hides", place: [40, 350, 20, 20], offset: undefined },
  { what: "lies below", place: [40, 600, 20, 20], offset: [30, 580] },
  { what: "lies aside", place: [0, 350, 20, 20], offset: [0, 300] },
  { what: "is wider than the view", place: [0, 350, 90, 20], offset: undefined },
  { what: "is wider than the view and lies below", place: [0, 600, 90, 20], offset: [30, 580] },
])(
  "scrolls no further than it has to for what $what",
  ({ place: [x, y, width, height], offset }) => {
    const scrollable = makeScrollable();
    // From here the view shows 30 to 80 across and 300 to 400 down. A place at 600 ends up 20
    // below the top, at offset 580. One that is 90 wide can't fit into 50, so it doesn't move the
    // view sideways.
    scrollable.scaleTo(2);
    scrollable.jumpTo(300, 30);
    const found = scrollable.offsetFor(new PdfRectangle(x, y, width, height));
    // Without a need to scroll there is no offset, and undefined is passed on as it is.
    expect(found && [found.x, found.y]).toEqual(offset);
  },
);

test("knows what is on the screen", () => {
  const scrollable = makeScrollable();
  // The result is the first and the last page. Page 3 begins at 200 and doesn't count when the
  // view ends right there; page 1 ends at 96 and is gone at 97.
  const visible = [0, 50, 97, 100, 796].map((offset) => {
    scrollable.jumpTo(offset);
    return scrollable.visiblePages;
  });
  expect(visible).toEqual([
    [1, 2],
    [1, 3],
    [2, 3],
    [2, 3],
    [9, 10],
  ]);
});

test("keeps what lies under the fingers there, or in the corner without any", () => {
  const scrollable = makeScrollable();
  scrollable.jumpTo(300);
  // Under the fingers lies the point 80, 400. At twice the size they are 40 and 50 from the
  // corner, which gives the offset 40, 350.
  scrollable.zoomAt(2, new PdfPoint(80, 100));
  expect(scrollable.currentOffset).toEqual(new PdfPoint(40, 350));
  scrollable.scaleTo(2.5);
  expect(scrollable.currentOffset).toEqual(new PdfPoint(40, 350));
  // What is not a number must not spoil the scale. The next two calls show its bounds: 99 becomes
  // 3, and 0.1 becomes 1.
  scrollable.scaleTo(Number.NaN);
  scrollable.scaleTo(99);
  expect(scrollable.scale).toBe(3);
  scrollable.zoomAt(0.1, new PdfPoint(0, 0));
  expect([scrollable.scale, scrollable.currentOffset.x]).toEqual([1, 0]);
});

test("keeps its place when the viewport changes", () => {
  const scrollable = makeScrollable();
  // This is 48 pixels into page 5, half its height. In the new layout the pages are three times as
  // large, and the top has to be at half of page 5 again.
  scrollable.jumpTo(448);
  scrollable.setArea(layOut(10, 300), new PdfSize(300, 150));
  const { offset, pageSize } = scrollable.layout.pageInfo(5);
  expect(scrollable.currentOffset.y).toBeCloseTo(offset + pageSize.height / 2);
});

test("keeps the room before the first page when the viewport changes", () => {
  const scrollable = makeScrollable();
  const padding = { top: 50, bottom: 0 };
  for (const width of [300, 100]) {
    const layout = new PageLayout([new PdfSize(100, 400)], width, padding);
    scrollable.setArea(layout, new PdfSize(width, 150));
    expect(scrollable.currentOffset.y).toBe(0);
  }
});

test("leaves bars the same room at every zoom", () => {
  const scrollable = new PdfScrollable();
  const layout = new PageLayout([new PdfSize(100, 400)], 100, { top: 50, bottom: 20 });
  const page = new PdfRectangle(0, 50, 100, 400);
  // The room is measured on the screen and doesn't grow with the zoom: the page begins at 50 and
  // ends at 200 - 20 = 180.
  for (const zoom of [1, 2, 3]) {
    scrollable.setArea(layout, new PdfSize(100, 200));
    scrollable.scaleTo(zoom);
    scrollable.jumpTo(0);
    expect(scrollable.toViewport(page).y).toBeCloseTo(50);
    scrollable.jumpTo(Number.POSITIVE_INFINITY);
    expect(scrollable.toViewport(page).bottom).toBeCloseTo(180);
  }
  // Between them is the middle for a page that is shorter.
  scrollable.scaleTo(2);
  scrollable.setArea(layout, new PdfSize(100, 900));
  // At scale 2 the page is 800 high. Of 900 the bars take 70, which leaves 30: half of that below
  // the upper bar is 50 + 15 = 65.
  expect(scrollable.toViewport(page).y).toBeCloseTo(65);
});

test("shows a short document in the middle", () => {
  const scrollable = makeScrollable(1);
  // The page is 96 high in a view of 200, so (200 - 96) / 2 = 52 stay free above it.
  expect([scrollable.topMargin, scrollable.maxScrollExtent]).toEqual([52, 0]);
  // The point under the finger stays as far as the bounds allow.
  scrollable.zoomAt(3, new PdfPoint(0, 148));
  // The finger is on the page's lower edge, and keeping it there would need the offset 96 - 148 /
  // 3, about 46.7. The last offset allowed is about 29.3.
  expect([scrollable.topMargin, scrollable.currentOffset.y]).toEqual([0, 96 - 200 / 3]);
});
