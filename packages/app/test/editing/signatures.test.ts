/*
 * Runs the signature pad and the list of kept signatures in a browser, mostly as a touch phone.
 * `choose` starts the request for a signature and holds its promise, `draw` plays the finger, and
 * the tests follow what reaches the promise, the list or the screen. On an upright phone the pad
 * is turned on its side, so its lengths run down the window. The tests share one application, and
 * signatures kept by one are there for the next.
 */
import type { BrowserContextOptions, Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { untilSeen } from "../../../../tools/testing/until-seen.ts";
import type {} from "../../src/editing/index.ts";
import { type Application, holdBack, startApplication } from "../application.ts";

let application: Application;

beforeAll(async () => {
  application = await startApplication();
});
afterAll(() => application.close());

type Place = readonly [x: number, y: number];

const phone: BrowserContextOptions = { isMobile: true, hasTouch: true };
const pad = (page: Page) => page.getByRole("img", { name: "Signature", exact: true });
const button = (page: Page, name: string) => page.getByRole("button", { name, exact: true });
const row = (page: Page) => page.getByRole("button", { name: /^Signature \d+$/ });
const lines = (page: Page) => pad(page).locator("path");

/** Asks for a signature, as the editor does. */
const choose = (page: Page) => page.evaluateHandle(() => ({ picture: stage.chooseSignature() }));

/** Leads the pointer along places in the window. */
async function draw(page: Page, ...places: Place[]): Promise<void> {
  // Touches go through the DevTools protocol, as Playwright's touchscreen can only tap. This ties
  // the helper to Chromium.
  const session = await page.context().newCDPSession(page);
  for (const [index, [x, y]] of places.entries()) {
    // A single place makes a start and an end without a move, which draws a dot.
    const type = index === 0 ? "touchStart" : "touchMove";
    await session.send("Input.dispatchTouchEvent", { type, touchPoints: [{ x, y }] });
  }
  await session.send("Input.dispatchTouchEvent", { type: "touchEnd", touchPoints: [] });
}

test.each<[string, BrowserContextOptions, boolean]>([
  ["an upright phone", phone, true],
  ["a phone on its side", { ...phone, viewport: { width: 800, height: 360 } }, false],
  ["a computer", { viewport: { width: 1200, height: 700 } }, false],
])("on %s the line lies under the pointer", async (_, options, isTurned) => {
  const page = await application.open(options);
  // As in browsers that can't turn the screen.
  await page.evaluate(() => Object.defineProperty(screen, "orientation", { value: undefined }));
  await choose(page);
  const { x, y, width, height } = await untilSeen(pad(page));
  expect(height > width).toBe(isTurned);

  // The line runs from 30 to 70 percent of both sides, so its start is the upper left corner of
  // its box and its end the lower right, the order in which `ends` lists them.
  const [start, end] = [0.3, 0.7].map((part) => [x + part * width, y + part * height] as const);
  await page.mouse.move(...start);
  await page.mouse.down();
  // The button is still held when the line is measured, so this is the line as it looks while
  // being drawn.
  await page.mouse.move(...end, { steps: 10 });
  const line = (await lines(page).boundingBox())!;
  const ends = [line.x, line.y, line.x + line.width, line.y + line.height];
  const distances = [...start, ...end].map((place, index) => Math.abs(place - ends[index]));
  expect(Math.max(...distances)).toBeLessThan(3);
});

test("on a page that is turned, a sheet is dragged away where its bottom is", async () => {
  const page = await application.open(phone);
  await page.evaluate(() => void stage.appRouter.push("SignaturePadRoute"));
  await button(page, "Width").tap();
  const sheet = page.getByRole("dialog");
  // It has arrived.
  await sheet.tap({ trial: true });
  const { x, y, width, height } = (await sheet.boundingBox())!;
  // The sheet's upper edge is at its right in the window, and it leaves to the left. With x 0 and
  // width 300 the finger goes from 288 to 138.
  const [handle, middle] = [x + width - 12, y + height / 2];
  await draw(page, [handle, middle], [handle - width / 2, middle]);
  await sheet.waitFor({ state: "detached" });
});

test("the first signature is drawn, kept and handed over as it looks", async () => {
  const page = await application.open(phone);
  // The promise comes wrapped in an object: a bare one would be awaited here, before anything
  // could be drawn.
  const chosen = await choose(page);
  const { x, y } = await untilSeen(pad(page));
  const [top, bottom]: Place[] = [
    [x + 100, y + 100],
    [x + 100, y + 300],
  ];
  // There is nothing to keep yet.
  await button(page, "Done").tap({ force: true });
  await draw(page, top, bottom);
  await button(page, "Erase all").tap();
  await button(page, "Undo").tap();
  // A dot, which is taken back.
  await draw(page, [x + 50, y + 50]);
  // Two lines show that undoing "Erase all" brought the first one back; the next undo takes only
  // the dot.
  await expect.poll(() => lines(page).count()).toBe(2);
  await button(page, "Undo").tap();

  await page.goBack();
  await button(page, "Cancel").last().tap();
  // Keeping the signature fails at first, and the drawing must stay on the pad for another try.
  await page.route("**/files/own*", (route) => route.abort());
  await button(page, "Done").tap();
  await page.getByText("Paperlon is no longer running").waitFor();
  expect(await lines(page).count()).toBe(1);
  await page.unroute("**/files/own*");
  await button(page, "Done").tap();

  const picture = await chosen.evaluate(async (chosen) => {
    const { file, width, height } = (await chosen.picture)!;
    const image = await createImageBitmap(file);
    const context = new OffscreenCanvas(image.width, image.height).getContext("2d")!;
    context.drawImage(image, 0, 0);
    const opacity = (x: number, y: number) => context.getImageData(x, y, 1, 1).data[3];
    // Places count from 0, so 606 by 6 pixels end at 605, 5. The middle row, 2.5, is cut to 2 when
    // it is read.
    const [right, bottom] = [image.width - 1, image.height - 1];
    return {
      size: [width, height],
      pixels: [image.width, image.height],
      corners: [opacity(0, 0), opacity(right, bottom)],
      ends: [opacity(0, bottom / 2), opacity(right, bottom / 2)],
      edges: [opacity(300, 0), opacity(300, bottom)],
    };
  });
  // The pen is 2 wide, and its ends are round.
  const { size, pixels, corners, ends, edges } = picture;
  // The line is 200 long, from 100 to 300, and its round ends add 1 each. That makes 202 by 2, and
  // at three pixels to the unit 606 by 6. It was drawn down the window and comes out lying.
  expect({ size, pixels, edges }).toEqual({ size: [202, 2], pixels: [606, 6], edges: [255, 255] });
  expect(Math.max(...corners)).toBeLessThan(60);
  expect(Math.min(...ends)).toBeGreaterThan(100);
});

test("who goes on before the signatures are read is asked for none", async () => {
  const page = await application.open(phone);
  // The list is held back until the pad has been opened, so the request has to end with undefined.
  const release = await holdBack(page, "**/files/walk*");
  const chosen = await choose(page);
  await page.evaluate(() => void stage.appRouter.push("SignaturePadRoute"));
  release();
  expect(await chosen.evaluate(({ picture }) => picture)).toBeUndefined();
});

test("signatures of two tabs are kept, and go when they are deleted", async () => {
  const first = await application.open(phone);
  // Both tabs are open before either keeps a signature, so neither may overwrite what the other
  // adds.
  const second = await first.context().newPage();
  await second.goto(first.url());
  await second.getByRole("navigation").waitFor();
  for (const page of [first, second]) {
    await page.bringToFront();
    await page.evaluate(() => void stage.appRouter.push("SignatureRoute"));
    await button(page, "Create a new signature").tap();
    const { x, y } = await untilSeen(pad(page));
    await draw(page, [x + 50, y + 50], [x + 100, y + 200]);
    await button(page, "Done").tap();
    await row(page).first().waitFor();
  }
  await application.restart();

  const page = await application.open(phone);
  await choose(page);
  await row(page).first().waitFor();
  const count = await row(page).count();
  // The count can include what earlier tests kept, so the checks below are relative to it.
  expect(count).toBeGreaterThan(1);
  const release = await holdBack(page, "**/files?*");
  await button(page, "Delete: Signature 1").tap();
  await button(page, "Delete").first().tap();
  // All of them are read once more before it has gone.
  await page.goBack();
  await row(page).first().waitFor({ state: "detached" });
  const chosen = await choose(page);
  // The deletion is still held back, so the list shows the old count; it must drop the row once
  // the requests go through.
  await expect.poll(() => row(page).count()).toBe(count);
  release();
  await expect.poll(() => row(page).count()).toBe(count - 1);
  await row(page).first().tap();
  expect(await chosen.evaluate(async ({ picture }) => (await picture)?.file.type)).toBe(
    "image/png",
  );
});

test("on a page that is turned, a finger sets the width and reaches every colour", async () => {
  const page = await application.open({ ...phone, viewport: { width: 360, height: 640 } });
  await page.evaluate(() => void stage.appRouter.push("SignaturePadRoute"));
  await button(page, "Width").tap();
  const slider = page.getByRole("slider");
  await slider.tap();
  const track = (await slider.boundingBox())!;
  // The slider runs down the window, so its length is `track.height` and the finger stays in the
  // middle of its width.
  const middle = track.x + track.width / 2;
  const along = [0.5, 0.6, 0.7, 0.8, 1].map(
    (part) => [middle, part * track.height + track.y] as const,
  );
  await draw(page, ...along);
  expect(await slider.inputValue()).toBe("20");
  await page.goBack();

  await button(page, "Colors").tap();
  const colors = page.getByRole("dialog").getByRole("radio");
  // The sheet has arrived.
  await colors.first().tap({ trial: true });
  const last = colors.last();
  const isSeen = () =>
    last.evaluate((swatch) => swatch.getBoundingClientRect().bottom <= innerHeight);
  // Were the last colour in view already, the drag would prove nothing.
  expect(await isSeen()).toBe(false);
  const { x, width } = (await last.boundingBox())!;
  // The finger goes up by 500, from 600 to 100, in the column of the last colour.
  await draw(page, ...[600, 500, 400, 300, 200, 100].map((y) => [x + width / 2, y] as const));
  await expect.poll(isSeen).toBe(true);
});
