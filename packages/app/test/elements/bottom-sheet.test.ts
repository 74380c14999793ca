/*
 * Opens a bottom sheet over a freshly opened page and checks how it closes, or stays, under keys,
 * taps and dragging. The application is started once, while beforeEach replaces the shared page,
 * focuses the Recent button and shows a sheet, so a test begins with one sheet at rest. The
 * helpers sheet and recent read page when they are called, which is why they follow it to the new
 * page.
 */
import type { Page } from "playwright-core";
import { afterAll, beforeAll, beforeEach, expect, test } from "vitest";
import { type Application, startApplication } from "../application.ts";

let application: Application;
let page: Page;

beforeAll(async () => {
  application = await startApplication();
});
afterAll(() => application.close());

const sheet = () => page.getByRole("dialog");
const recent = () => page.getByRole("button", { name: "Recent" });

beforeEach(async () => {
  page = await application.open();
  // From outside the page it would look like a screen reader, for which dialogs let go of the focus once more.
  await recent().evaluate((tab) => tab.focus());
  await page.evaluate(() => {
    const style = { height: 300 };
    void stage.appRouter.show(() =>
      stage.createElement(stage.BottomSheet, {
        label: "Sheet",
        children: stage.createElement("div", { style }),
      }),
    );
  });
  await sheet().waitFor();
  // It takes keys once it has the focus, and can be dragged once it stands still.
  await page.waitForFunction(
    () => document.activeElement?.closest("[role=dialog]") && !document.getAnimations().length,
  );
});

/**
 * The ways are functions, since page is not set yet when this table is built.
 */
const closings: [string, () => Promise<void>][] = [
  ["Escape", () => page.keyboard.press("Escape")],
  ["a tap outside", () => page.mouse.click(180, 100)],
  ["dragging it far down", () => drag(200)],
];

test.each(closings)("%s closes a sheet and gives the focus back", async (_, close) => {
  await close();
  await sheet().waitFor({ state: "detached" });
  await expect.poll(() => recent().evaluate((tab) => tab === document.activeElement)).toBe(true);
});

test("a sheet that is dragged a little goes back to its place, also where a busy page hears of it late", async () => {
  const before = await sheet().boundingBox();
  await drag(40);
  await expect.poll(() => sheet().boundingBox()).toEqual(before);
  await page.goBack();
  await sheet().waitFor({ state: "detached" });
});

test("a sheet that is let go below what was opened meanwhile closes nothing", async () => {
  const { x, y, width } = (await sheet().boundingBox())!;
  await page.mouse.move(x + width / 2, y + 12);
  await page.mouse.down();
  // With the grip 12 pixels below the sheet's top, this is a way of 200 pixels, as far as the drag
  // that closes a sheet above.
  await page.mouse.move(x + width / 2, y + 212);
  await page.evaluate(() => {
    void stage.appRouter.show(() => stage.createElement(stage.BottomSheet, { children: "" }));
  });
  await expect.poll(() => sheet().count()).toBe(2);
  await page.mouse.up();
  // Both sheets are still among the three open entries: letting go closed neither the dragged one
  // nor the one above it.
  expect(await page.evaluate(() => stage.appRouter.stack.state.open.length)).toBe(3);
});

test("the button that screen readers close a sheet with has a name in every language", async () => {
  const hindi = await application.open({ locale: "hi" });
  await hindi.evaluate(() => {
    void stage.appRouter.show(() => stage.createElement(stage.BottomSheet, { children: "" }));
  });
  // No hand reaches it.
  await hindi.getByRole("button", { name: "बंद करें" }).dispatchEvent("click");
  await hindi.getByRole("dialog").waitFor({ state: "detached" });
});

/** Has the page hear at once of what took a fifth of a second for 40 pixels: so slowly nobody flings it. */
async function drag(distance: number): Promise<void> {
  const { x, y, width } = (await sheet().boundingBox())!;
  const input = await page.context().newCDPSession(page);
  const begin = Date.now() / 1000;
  const send = (type: "mousePressed" | "mouseMoved" | "mouseReleased", way: number) => {
    const place = { x: x + width / 2, y: y + 12 + way };
    const held = { button: "left", buttons: 1, clickCount: 1 } as const;
    // The time follows the way: 40 pixels take 40 / 200 = 0.2 seconds and 200 pixels take one,
    // whatever the real delay.
    const timestamp = begin + way / 200;
    return input.send("Input.dispatchMouseEvent", { type, ...place, ...held, timestamp });
  };
  // Nothing is awaited between the three events, so they reach the page right behind one another,
  // and their timestamps alone tell how slow the hand was.
  const moves = [send("mousePressed", 0), send("mouseMoved", distance)];
  await Promise.all([...moves, send("mouseReleased", distance)]);
}
