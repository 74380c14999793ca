/*
 * Tests when pages and tiles are asked for, in what size, and when their bitmaps are let go. A
 * fake phone takes the renderer's place: it records the requests and keeps the set of open
 * bitmaps. Time is faked too, so a test has to advance the timers before a request or its answer
 * shows up. The first tests drive the view of a single page, the last one a stage that picks the
 * pages itself while the document scrolls.
 */
import { PdfRectangle, PdfSize } from "@paperlon/engine";
import type { PageRequest, TileRequest } from "@paperlon/platform";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { PdfViewerPlugin } from "../src/document/pdf-viewer-plugin.ts";
import { PageLayout } from "../src/layout/page-layout.ts";
import { PixelGrid } from "../src/layout/pixel-grid.ts";
import { PageStage } from "../src/pages/page-stage.ts";
import { PdfPageViewState } from "../src/pages/pdf-page-view-state.ts";
import { PdfScrollable } from "../src/scrolling/pdf-scrollable.ts";
import { Phone } from "./phone.ts";

let phone: Phone;

// Node has no canvas: a bitmap stands for itself.
vi.mock("../src/pages/page-image.ts", () => ({
  PageImage: { prepare: () => undefined, show: async (bitmap: ImageBitmap) => bitmap },
}));

vi.mock("@paperlon/platform", () => ({
  PdfViewerPlatform: {
    // A getter, because each test gets a new phone: a plain value would be read before the first
    // one exists.
    get instance() {
      return phone;
    },
  },
}));

beforeEach(() => {
  vi.useFakeTimers();
  phone = new Phone();
});

afterEach(() => {
  vi.useRealTimers();
});

const a4 = new PdfSize(595, 842);

test.each([
  { what: "a page in its size on the screen", page: a4, zoom: 1, size: [1200, 1698] },
  { what: "a page in its zoomed size", page: a4, zoom: 1.5, size: [1800, 2547] },
  { what: "a page zoomed far, at a pixel a point", page: a4, zoom: 2, size: [595, 842] },
  {
    what: "a plan, at a pixel a point",
    page: new PdfSize(3000, 2000.9),
    zoom: 1,
    size: [3000, 2000],
  },
  {
    what: "a huge plan, scaled down evenly",
    page: new PdfSize(14400, 7200),
    zoom: 1,
    size: [5792, 2896],
  },
  {
    what: "a long strip, scaled down evenly",
    page: new PdfSize(600, 14400),
    zoom: 1,
    size: [341, 8192],
  },
])("asks for $what", async ({ page, zoom, size }) => {
  // The width is that of the layout times zoom times pixel ratio: 400 x 1 x 3 = 1200, and an A4
  // page is then 1200 x 842 / 595 = 1698 high. The huge plan keeps its shape of two to one: 5792 x
  // 2896.
  const grid = new PixelGrid(new PageLayout([page], 400), zoom, 3);
  const view = new PdfPageViewState(new PdfViewerPlugin(), 1, () => undefined);
  view.getPageImage(() => grid);
  // A request waits for a while first: after 69 ms there is none yet, after 169 ms there is one.
  await vi.advanceTimersByTimeAsync(69);
  expect(phone.requests).toEqual([]);
  await vi.advanceTimersByTimeAsync(100);
  expect(phone.requests).toMatchObject([{ index: 1, width: size[0], height: size[1] }]);
  expect(view.isReady(grid)).toBe(true);
});

test("asks for a tile of what is on the screen of a page zoomed far", async () => {
  const grid = new PixelGrid(new PageLayout([a4, a4], 400), 2, 3);
  const view = new PdfPageViewState(new PdfViewerPlugin(), 1, () => undefined);
  // The area is in pixels of the zoomed page, which is 400 x 2 x 3 = 2400 wide.
  const area = new PdfRectangle(0, 600, 1200, 2100);
  void view.getTileImage(grid, area);
  await vi.advanceTimersByTimeAsync(100);
  const [{ scale, x, y, width, height }] = phone.requests as TileRequest[];
  expect([x, width, height]).toEqual([0, 1200, 2100]);
  // The request counts its place in points: the scale is 2400 / 595 = 4.0336, and 600 pixels down
  // are 600 / 4.0336 = 148.75 points.
  expect([scale, y]).toEqual([expect.closeTo(4.0336, 4), expect.closeTo(148.75)]);
  expect(view.getImages().tile).toMatchObject({ rect: area, scale: 6 });
  // The same again, and what shows no part of the page, costs nothing.
  void view.getTileImage(grid, area);
  // At this zoom the page is about 3396 pixels high, so an area that begins at 9000 misses it.
  void view.getTileImage(grid, new PdfRectangle(0, 9000, 1200, 2100));
  expect(phone.requests.length).toBe(1);
  // The page is shown sharp as a whole again, while another tile is on its way.
  void view.getTileImage(grid, new PdfRectangle(0, 0, 1200, 2100));
  // Dropping has to deal with both the tile that is shown and the one just asked for, or a bitmap
  // would stay open.
  view.dropTileImage(new PixelGrid(grid.layout, 1, 3));
  await vi.advanceTimersByTimeAsync(100);
  expect([view.getImages().tile, phone.openBitmaps.size]).toEqual([undefined, 0]);
});

test("leaves annotations out of a page and its tile at once, and no others", async () => {
  const grid = new PixelGrid(new PageLayout([a4], 400), 2, 3);
  const plugin = new PdfViewerPlugin();
  const view = new PdfPageViewState(plugin, 1, () => undefined);
  view.getPageImage(() => grid);
  await vi.advanceTimersByTimeAsync(200);
  void view.getTileImage(grid, new PdfRectangle(0, 0, 1200, 2100));
  await vi.advanceTimersByTimeAsync(100);
  const [old] = [view.getImages()];
  // Notes what is hidden at each notice. A single entry at the end means that the page and its
  // tile changed in one step.
  const seen: (readonly number[])[] = [];
  view.addListener(() => seen.push(view.getImages().hidden));
  // Two empty objects stand for two owners, each with a list of its own; what is left out is both
  // lists together.
  const [notes, fields] = [{}, {}];
  plugin.hideAnnotations(notes, 1, [3]);
  plugin.hideAnnotations(fields, 1, [5]);
  view.getPageImage(() => grid);
  // A tile in the meantime would show what the page doesn't.
  void view.getTileImage(grid, new PdfRectangle(0, 600, 1200, 2100));
  await vi.advanceTimersByTimeAsync(100);
  expect(seen).toEqual([[3, 5]]);
  // The first two requests, for the page and its tile, came before anything was hidden.
  expect(phone.requests.slice(2).map(({ hidden }) => hidden)).toEqual([
    [3, 5],
    [3, 5],
  ]);
  // The tile is painted again where it was, at the top, and not at 600, which was asked for in
  // between.
  expect(view.getImages().tile).toMatchObject({ rect: old.tile!.rect, scale: 6 });
  // One bitmap for the page and one for the tile: those they replace are closed.
  expect(phone.openBitmaps.size).toBe(2);
  // The same list from the same owner is no change, so the page needs no new bitmap.
  plugin.hideAnnotations(notes, 1, [3]);
  expect(view.isReady(grid)).toBe(true);
});

test("tries again when the renderer fails, but not for ever", async () => {
  const grid = new PixelGrid(new PageLayout([a4], 400), 1, 1);
  const view = new PdfPageViewState(new PdfViewerPlugin(), 1, () => undefined);
  // Two failures and a success make three requests.
  phone.failures = 2;
  view.getPageImage(() => grid);
  await vi.advanceTimersByTimeAsync(10_000);
  expect([phone.requests.length, view.getImages().page?.width]).toEqual([3, 400]);
  view.clearPageImage();
  // With failures that outlast the attempts it ends after three more, six in all, and the view
  // says that it failed.
  phone.failures = 99;
  view.getPageImage(() => grid);
  await vi.advanceTimersByTimeAsync(10_000);
  expect([phone.requests.length, view.getImages().hasFailed]).toEqual([6, true]);
});

test("keeps bitmaps of the pages on the screen and their neighbours alone", async () => {
  const scrollable = new PdfScrollable();
  // A page begins every 200 pixels, so page 10 begins at 1800, and a view of 200 from 1900 on
  // shows pages 10 and 11.
  const layout = new PageLayout(Array(50).fill(new PdfSize(100, 196)), 100);
  scrollable.setArea(layout, new PdfSize(100, 200));
  const staged: number[][] = [];
  // Pages count from 1, so 0 holds none.
  let held = 0;
  const stage = new PageStage(scrollable, {
    onStage: ({ views }) => staged.push(views.map(({ pageNumber }) => pageNumber)),
    isHeld: (pageNumber) => pageNumber === held,
  });
  const rest = () => vi.advanceTimersByTimeAsync(2000);
  // Empties the list as it reads it, so each call gives the requests since the last one.
  const requested = () => phone.requests.splice(0).map((request) => (request as PageRequest).index);

  stage.open(new PdfViewerPlugin());
  scrollable.jumpTo(1900);
  stage.settle(1);
  // Where the view rests, nothing has to fly by first.
  await vi.advanceTimersByTimeAsync(0);
  expect(phone.requests).toHaveLength(2);
  await rest();
  // The pages on the screen come first.
  expect([staged.at(-1), requested()]).toEqual([
    [9, 10, 11, 12],
    [10, 11, 9, 12],
  ]);
  // Flies from page 10 to page 31 in 41 steps with 16 ms between them, too short a stay for most
  // pages to be asked for.
  for (let y = 1900; y <= 5900; y += 100) {
    scrollable.jumpTo(y);
    stage.refresh();
    await vi.advanceTimersByTimeAsync(16);
  }
  await rest();
  // Most of the pages that flew by were never asked for.
  expect(requested().length).toBeLessThan(10);
  expect([staged.at(-1), phone.openBitmaps.size]).toEqual([[29, 30, 31, 32], 4]);
  // A page that has left the screen waits until those on it have their bitmaps.
  phone.paintTime = 500;
  for (const y of [3000, 3200]) {
    scrollable.jumpTo(y);
    stage.refresh();
    await vi.advanceTimersByTimeAsync(150);
  }
  await rest();
  // Page 16 fills the screen at 3000, but takes longer to paint than the view stays. At 3200 page
  // 17 goes first, and 16 is asked for once more as its neighbour. Page 15 never gets its turn.
  expect(requested()).toEqual([16, 17, 16, 18]);
  // What a hand is busy with stays.
  held = 17;
  scrollable.jumpTo(0);
  stage.refresh();
  // Pages 1 and 2 are the one on the screen and its neighbour; 17 is far away and there only
  // because it is held.
  expect(staged.at(-1)).toEqual([1, 2, 17]);
  // Closing lets go of the held page's bitmap as well.
  stage.close();
  expect(phone.openBitmaps.size).toBe(0);
});
