/*
 * Drives the viewer in real browser tabs with fingers, mouse, wheel and keys, and checks what it
 * shows and reports. Before the tests, one browser is started and two PDF files made by the engine
 * are written into the storage folder that the viewer loads from. A test opens a tab, has the
 * global page object inside it show a file, sends input, and then polls the list of events, the
 * position or a screenshot until the expected state is there. Polling matters because loading,
 * painting and scrolling go on after the call that began them. Tabs are closed after each test, so
 * tests share just the browser and the stored files.
 */
import { writeFile } from "node:fs/promises";
import { join } from "node:path";
import { PdfDocument, PdfRectangle, PdfStandardFont } from "@paperlon/engine";
import type { Page } from "playwright-core";
import { afterAll, afterEach, beforeAll, expect, test } from "vitest";
import { buildFile, stream } from "../../../tools/testing/build-file.ts";
import { moveAtOnce } from "../../../tools/testing/late-finger.ts";
import type { ViewerPage } from "./page/main.tsx";
import { height, storage, takePicture, ViewerTabs, width } from "./start-viewer.ts";

/**
 * This object lives in the browser tab, not in this process. Functions given to evaluate are sent
 * there as source text, so they can't use variables of this file; whatever they need has to go
 * along as an argument.
 */
declare const page: ViewerPage;

let tabs: ViewerTabs;

beforeAll(async () => {
  tabs = await ViewerTabs.start();
  // Tests below rely on the 30 pages: End has to arrive at page 30, and jumps go to page 20.
  await writeFile(join(tabs.phone.storage, "text.pdf"), makeFile(30));
  await writeFile(join(tabs.phone.storage, "locked.pdf"), makeFile(2, "secret"));
});

// If the start fails, tabs is still undefined here, and the question mark keeps a second error
// from covering the first.
afterAll(() => tabs?.end());
afterEach(() => tabs.closeAll());

/** A4 pages full of text, where a shift of one pixel shows. */
function makeFile(pageCount: number, password?: string): Uint8Array {
  const document = new PdfDocument();
  const font = new PdfStandardFont("helvetica", 14);
  for (let index = 1; index <= pageCount; index++) {
    const { graphics } = document.pages.add();
    for (let y = 0; y < 740; y += 16) {
      // Every line names its height and its page, so no two are alike: y runs from 0 to 736 in
      // steps of 16, which makes 47 lines a page.
      const text = `${y} of page ${index}: sphinx of black quartz, judge my vow. `.repeat(2);
      graphics.drawString(text, font, { bounds: new PdfRectangle(0, y, 515, 20) });
    }
  }
  if (password) document.security.userPassword = password;
  return document.saveSync();
}

function show(tab: Page, name: string, password?: string): Promise<void> {
  return tab.evaluate((props) => page.show(props), { file: storage + name, password });
}

/**
 * The whole list since the tab was opened, not just what is new. Tests therefore cut off what they
 * have already checked with slice, and an extra event shifts those numbers.
 */
function events(tab: Page): Promise<string[]> {
  return tab.evaluate(() => page.events);
}

/**
 * The offset can be a fraction while zoomed or scrolled, so it is rounded to compare with whole
 * numbers.
 */
function position(tab: Page): Promise<{ page: number; zoom: number; y: number }> {
  return tab.evaluate(() => {
    const { pageNumber, zoomLevel, scrollOffset } = page.controller;
    return { page: pageNumber, zoom: zoomLevel, y: Math.round(scrollOffset.y) };
  });
}

test.each([
  { ratio: 1, left: 0.5, x: 1 },
  { ratio: 2, left: 0, x: 0 },
])("shows pages as the renderer paints them, at $ratio device pixels", async (screen) => {
  // With a margin of half a pixel at ratio 1, the page is expected at device pixel 1, a whole one,
  // since a page painted between two pixels would be blurred. The viewport is one pixel wider than
  // the viewer to leave room for that margin.
  const { ratio, left, x } = screen;
  const tab = await tabs.open({ deviceScaleFactor: ratio, viewport: { width: width + 1, height } });
  const root = tab.locator("#root");
  await root.evaluate(
    (element, style) => element.setAttribute("style", style),
    `width: ${width}px; margin-left: ${left}px`,
  );
  await show(tab, "text.pdf");
  await expect.poll(() => events(tab)).toEqual(["loaded"]);
  for (const zoom of [1, 1.5, 3]) {
    await tab.evaluate((value) => {
      page.controller.zoomLevel = value;
    }, zoom);
    // The size of the whole page in device pixels, from the 595 by 842 points of A4. At zoom 1.5
    // and ratio 2 it is three times the viewer's width, though the screenshot shows only the upper
    // left part.
    const size = {
      width: Math.floor(width * zoom * ratio),
      height: Math.floor((width * zoom * ratio * 842) / 595),
    };
    const compare = async () => {
      const shot = await takePicture(tab, { clip: { x: 0, y: 0, width, height } });
      const paper = { file: `${storage}text.pdf`, x, y: 0, ...size };
      return tab.evaluate(([shot, paper]) => page.compare(shot, paper), [shot, paper] as const);
    };
    // Each poll takes a new screenshot, as the sharp picture for a new zoom may come later than
    // the zoom itself.
    await expect.poll(compare).toBeLessThan(0.5);
  }
});

test("scrolls as far as a finger went also where a busy page hears of that at once", async () => {
  const { tab, touch } = await tabs.openPhone();
  // This page has the time to select the word below the finger.
  const props = { file: `${storage}text.pdf`, enableTextSelection: false };
  await tab.evaluate((props) => page.show(props), props);
  await tab.locator("canvas").first().waitFor();
  const goOn = await moveAtOnce(tab);
  await touch("touchStart", [180, 700]);
  // The finger goes 300 pixels in all, but 200 are expected below: the stretch from 600 to 400.
  // The first move, from 700 to 600, adds nothing to the offset.
  await goOn([180, 600], [180, 400]);
  await touch("touchEnd");
  await expect.poll(async () => (await position(tab)).y).toBe(200);
});

test("follows fingers, the wheel and keys, and leaves the browser's own zoom alone", async () => {
  const { tab, touch } = await tabs.openPhone();
  await show(tab, "text.pdf");
  await expect.poll(() => events(tab)).toEqual(["loaded"]);

  // A focused text field shows its focus frame however it got the focus, and browsers tend to pass
  // that frame on when a script moves the focus. Starting from such a field makes the check after
  // the touch a strict one.
  const field = await tab.evaluateHandle(() => document.createElement("input"));
  await field.evaluate((input) => {
    document.body.append(input);
    input.focus();
  });
  await touch("touchStart", [180, 700]);
  // The pages get the focus, but not the frame that is for keys.
  expect(await tab.locator(":focus-visible").count()).toBe(0);
  await field.evaluate((input) => input.remove());
  // Thirty moves of 20 pixels make 600; the check for more than 500 leaves room for what the start
  // of a drag swallows.
  for (let y = 680; y >= 100; y -= 20) await touch("touchMove", [180, y]);
  await touch("touchEnd");
  await expect.poll(async () => (await position(tab)).y).toBeGreaterThan(500);

  await touch("touchStart", [130, 400], [230, 400]);
  // The fingers start 100 pixels apart, at 130 and 230, and end 200 apart, at 80 and 280, hence
  // zoom 2.
  for (let step = 0; step <= 50; step += 5) {
    await touch("touchMove", [130 - step, 400], [230 + step, 400]);
  }
  await touch("touchEnd");
  await expect.poll(() => position(tab)).toMatchObject({ zoom: 2 });

  await tab.keyboard.press("Control+0");
  await tab.keyboard.press("End");
  await expect.poll(() => position(tab)).toMatchObject({ page: 30, zoom: 1 });
  await tab.keyboard.press("Home");
  await tab.mouse.move(180, 400);
  await tab.mouse.wheel(0, 600);
  // An exact 600 also proves that Home went back to the very top, since the wheel adds to the
  // offset it finds.
  await expect.poll(() => position(tab)).toEqual({ page: 2, zoom: 1, y: 600 });
  await tab.keyboard.down("Control");
  await tab.mouse.wheel(0, -100);
  await tab.keyboard.up("Control");
  await expect.poll(async () => (await position(tab)).zoom).toBeGreaterThan(1.2);

  // Released beside the viewer, the mouse drags no more.
  await tab.locator("#root").evaluate((root) => root.setAttribute("style", "height: 500px"));
  // The viewer is now 500 pixels high, so the button goes down inside it at 490 and comes up
  // outside at 600. The later moves are inside again and must not scroll.
  await tab.mouse.move(180, 490);
  await tab.mouse.down();
  await tab.mouse.move(180, 600);
  await tab.mouse.up();
  const released = await position(tab);
  await tab.mouse.move(180, 400);
  await tab.mouse.move(180, 300);
  expect(await position(tab)).toEqual(released);

  // Had the browser taken the pinch or the wheel with Control for itself, its own scale would
  // differ from 1; had it scrolled the page around the viewer, the offsets would.
  const outside = await tab.evaluate(() => [visualViewport!.scale, scrollX, scrollY]);
  expect(outside).toEqual([1, 0, 0]);
  expect(await events(tab)).not.toContain("tap");
});

test("gives each pointer to one owner: the view, or what lies over a page", async () => {
  const { tab, touch, flick } = await tabs.openPhone();
  await tab.evaluate((file) => page.showWithOverlay(file), `${storage}text.pdf`);
  const button = tab.getByRole("button", { name: "Press 1", exact: true });
  await button.tap();
  await expect.poll(() => events(tab)).toEqual(["loaded", "press 1"]);

  await touch("touchStart", [150, 350]);
  await touch("touchMove", [150, 300]);
  await touch("touchMove", [150, 250]);
  await touch("touchEnd");
  await expect.poll(() => events(tab)).toContain("drop");
  // Distances count from where the finger went down, not from the last move: 300 - 350 = -50, then
  // 250 - 350 = -100. The slice skips "loaded" and "press 1".
  expect((await events(tab)).slice(2)).toEqual(["drag 0,-50", "drag 0,-100", "drop"]);
  expect(await position(tab)).toEqual({ page: 1, zoom: 1, y: 0 });

  // Another finger, and both are the view's.
  await touch("touchStart", [150, 350]);
  await touch("touchStart", [150, 350], [250, 350]);
  for (let step = 0; step <= 50; step += 5) {
    await touch("touchMove", [150 - step, 350], [250 + step, 350]);
  }
  await touch("touchEnd");
  await expect.poll(() => position(tab)).toMatchObject({ zoom: 2 });
  // The second finger ends the drag with "cancel" instead of "drop", and none of the pinch's moves
  // reach the overlay. Five events came before.
  expect((await events(tab)).slice(5)).toEqual(["cancel"]);
  expect((await button.boundingBox())!.width).toBe(160);

  // What has the focus stays, wherever the view goes.
  await button.focus();
  await tab.evaluate(() => page.controller.jumpToPage(20));
  await tab.getByRole("button", { name: "Press 20" }).waitFor();
  await tab.keyboard.press("Enter");
  await expect.poll(() => events(tab)).toContain("page 20");
  // Enter still presses the button of page 1 although the view is at page 20, so the focused
  // element has to stay in the document when its page is scrolled away.
  expect((await events(tab)).slice(6)).toEqual(["page 20", "press 1"]);

  // A touch that stops the pages presses nothing.
  await flick(180, 200, 600);
  await touch("touchStart", [10, 400]);
  await touch("touchEnd");
  const stopped = await position(tab);
  // Proves that the flick did move the pages; otherwise the check that they stand still would pass
  // without testing anything.
  expect(stopped.page).toBeLessThan(20);
  // Polling would succeed at once on a position that has yet to change, so a fixed wait is needed
  // to see that nothing moves.
  await new Promise((resolve) => setTimeout(resolve, 500));
  expect(await position(tab)).toEqual(stopped);
  const pressed = (await events(tab)).filter((event) => /press|tap/.test(event));
  expect(pressed).toEqual(["press 1", "press 1"]);

  // The focus has stayed all the time; a tap beside it takes it away.
  const hasFocus = () => button.evaluate((element) => element === document.activeElement);
  expect(await hasFocus()).toBe(true);
  await tab.touchscreen.tap(300, 200);
  await expect.poll(hasFocus).toBe(false);
});

test.each([0, 90, 180, 270])(
  "lays views on their places of a page turned by %i degrees",
  async (angle) => {
    const name = `turned-${angle}.pdf`;
    // The crop box starts at 100,200 and ends at 500,800. The red rectangle at 150,650 is 100 by
    // 50, so from the crop box's upper left corner it lies 150 - 100 = 50 to the right and 800 -
    // 700 = 100 down: the marker's numbers below.
    const boxes = `/MediaBox[0 0 600 800]/CropBox[100 200 500 800]/Rotate ${angle}`;
    const file = buildFile([
      "<</Type/Catalog/Pages 2 0 R>>",
      "<</Type/Pages/Kids[3 0 R]/Count 1>>",
      `<</Type/Page/Parent 2 0 R${boxes}/Contents 4 0 R>>`,
      stream("", "1 0 0 rg 150 650 100 50 re f"),
    ]);
    await writeFile(join(tabs.phone.storage, name), file);
    const tab = await tabs.open();
    const count = async (without: string) => {
      const shot = await takePicture(tab);
      return tab.evaluate(([shot, without]) => page.countPixels(shot, without), [shot, without]);
    };
    await tab.evaluate((file) => page.showWithMarker(file, 50, 100, 100, 50), storage + name);
    const marker = tab.getByRole("button");
    // Read once, before any zoom is set. Both rounds jump to a place 40 left of this corner and
    // 200 above it, after the zoom, so that the marker is in view when pixels are counted.
    const { x, y } = (await marker.boundingBox())!;
    for (const zoom of [1, 2]) {
      await tab.evaluate(
        ([value, x, y]) => {
          page.controller.zoomLevel = value;
          page.controller.jumpTo(x, y);
        },
        [zoom, x - 40, y - 200],
      );
      // The marker lies on the red, and no red is left beside it.
      await expect.poll(() => count("g")).toBeGreaterThan(1000);
      // Finding none would also hold for an empty picture, which is why the count before it must
      // first exceed 1000.
      await expect.poll(() => count("gb")).toBe(0);
    }
    await marker.click();
    // The middle of the marker, 50 + 100 / 2 and 100 + 50 / 2, the same at every angle: clicks are
    // told in the coordinates of the unturned page.
    await expect.poll(() => events(tab)).toContain("click 100,125");
  },
);

test.each(["renderer", "page-image", "tasks"])("goes on when its worker %s dies", async (name) => {
  const tab = await tabs.open();
  await tab.evaluate((file) => page.showWithMarker(file, 0, 0, 9, 9), `${storage}text.pdf`);
  const markers = tab.locator("[data-page]").getByRole("button");
  // The worker is closed only after a page has its marker, so that it dies in use and not before
  // the viewer has started it.
  await markers.first().waitFor();
  const worker = tab.workers().find((one) => one.url().includes(name))!;
  await worker.evaluate(() => close());
  await tab.evaluate(() => page.controller.jumpToPage(20));
  // The jump needs pages that weren't shown before, so canvases and markers for them can only come
  // if the work goes on without the closed worker.
  await expect.poll(() => tab.locator("canvas").count()).toBe(4);
  await expect.poll(() => markers.count()).toBe(4);
});

test("opens protected files and leaves nothing behind", async () => {
  const tab = await tabs.open();
  await show(tab, "locked.pdf");
  await expect.poll(() => events(tab)).toEqual(["Empty Password Error"]);
  await show(tab, "locked.pdf", "secret");
  // The error of the first attempt stays in the list, so only the last event is looked at.
  await expect.poll(async () => (await events(tab)).at(-1)).toBe("loaded");
  await tab.locator("canvas").first().waitFor();
  // What removed the password is gone, with the plain file in it: one worker holds the document.
  const workers = () => tab.workers().map((worker) => /([\w-]+)\.worker/.exec(worker.url())?.[1]);
  // Sorted because the order of the workers isn't fixed. A second worker of the same name would
  // show up as a fourth entry and fail the test.
  await expect.poll(() => workers().sort()).toEqual(["page-image", "renderer", "tasks"]);
  await tab.evaluate(() => page.hide());
  // Hiding the viewer ends the worker for tasks, while the other two stay.
  await expect.poll(() => workers().sort()).toEqual(["page-image", "renderer"]);
  await expect.poll(() => tab.locator("canvas").count()).toBe(0);
});
