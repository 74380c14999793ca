/*
 * Drives the viewer in a real browser through what lies over its pages: the password dialog, the
 * scroll head, the page number dialog and the colours. The tabs are started once and write two
 * files into the storage, a long one and one with a password, which the tests then show by name.
 * Every test opens a tab of its own, and all are closed after it. Most steps wait for something to
 * appear or vanish, since the page works in its own time.
 */
import { writeFile } from "node:fs/promises";
import { join } from "node:path";
import { PdfDocument } from "@paperlon/engine";
import type { Page } from "playwright-core";
import { afterAll, afterEach, beforeAll, expect, test } from "vitest";
import type { ViewerPage } from "./page/main.tsx";
import { height, storage, ViewerTabs, width } from "./start-viewer.ts";

/**
 * Exists in the browser alone. Functions given to evaluate run there and see no variables of this
 * file, so values have to be passed as arguments.
 */
declare const page: ViewerPage;

const pageCount = 2000;

let tabs: ViewerTabs;

beforeAll(async () => {
  tabs = await ViewerTabs.start();
  await writeFile(join(tabs.phone.storage, "long.pdf"), makeFile(pageCount));
  await writeFile(join(tabs.phone.storage, "locked.pdf"), makeFile(2, "secret"));
});
// If the start fails there are no tabs to end.
afterAll(() => tabs?.end());
afterEach(() => tabs.closeAll());

function makeFile(pageCount: number, password?: string): Uint8Array {
  const document = new PdfDocument();
  for (let index = 0; index < pageCount; index++) document.pages.add();
  if (password) document.security.userPassword = password;
  return document.saveSync();
}

async function show(tab: Page, name: string): Promise<void> {
  await tab.evaluate((file) => page.show({ file }), storage + name);
}

/**
 * The head's name is nothing but the page number, so it is found by digits, whatever page is
 * current.
 */
const head = (tab: Page) => tab.getByRole("button", { name: /^\d+$/ });
const pageNumber = (tab: Page) => tab.evaluate(() => page.controller.pageNumber);

test("opens a document with a typed password, of which nothing stays behind", async () => {
  const tab = await tabs.open();
  await show(tab, "locked.pdf");
  const field = tab.getByLabel("Enter Password");
  await field.waitFor();
  await tab.keyboard.type("guess");
  await tab.keyboard.press("Enter");
  await tab.getByText("Invalid Password").waitFor();
  // The field has to be empty and still have the focus, as the next password is typed without a
  // click into it.
  expect(await field.inputValue()).toBe("");
  await tab.keyboard.type("secret");
  await tab.getByRole("button", { name: "Show password" }).click();
  expect(await field.getAttribute("type")).toBe("text");
  // A click near the top edge takes the field away while the password still stands in it,
  // readable.
  await tab.mouse.click(width / 2, 20);
  await field.waitFor({ state: "detached" });

  await tab.evaluate(() => page.hide());
  await show(tab, "locked.pdf");
  await field.waitFor();
  // Opened again, the field must have forgotten both the text and that it was shown.
  expect([await field.inputValue(), await field.getAttribute("type")]).toEqual(["", "password"]);
  await tab.keyboard.type("secret");
  await tab.keyboard.press("Enter");
  await tab.locator("canvas").first().waitFor();
  expect(await field.count()).toBe(0);
});

test("goes through a long document by its scroll head, and paints where that rests", async () => {
  const { tab, touch } = await tabs.openPhone();
  await show(tab, "long.pdf");
  await tab.locator("canvas").first().waitFor();
  const { x, y } = (await head(tab).boundingBox())!;
  expect(y).toBe(1);
  await touch("touchStart", [x + 5, y + 5]);
  for (let step = 0; step < height; step += 10) await touch("touchMove", [x + 5, step]);
  // The loop stops short of the bottom, so one more move goes all the way.
  await touch("touchMove", [x + 5, height]);
  await tab.getByText(`${pageCount} of ${pageCount}`).waitFor();
  expect((await head(tab).boundingBox())!.y).toBe(height - 48);
  // The finger is still down here: the last page has to be painted as soon as the head rests, not
  // only when it is let go.
  await tab.locator(`[data-page="${pageCount}"] canvas`).waitFor();
  await touch("touchEnd");
  await tab.getByText(`${pageCount} of ${pageCount}`).waitFor({ state: "detached" });
  // A click on the head opens a dialog, and the end of a drag must not count as one.
  expect(await tab.getByRole("dialog").count()).toBe(0);
});

test("shows at once how a page looked that was painted before", async () => {
  const tab = await tabs.open();
  await show(tab, "long.pdf");
  const first = tab.locator("[data-page='1'] canvas");
  await first.waitFor();
  await tab.evaluate(() => page.controller.jumpToPage(1000));
  await first.waitFor({ state: "detached" });
  // Watching and jumping happen in one call, with the observer set up before the jump. In two
  // calls the first canvas could come and go unseen between them.
  const size = await tab.evaluate(() => {
    // On a busy machine the page may be painted anew before the next frame.
    const firstSize = new Promise<number>((resolve) => {
      new MutationObserver(() => {
        const canvas = document.querySelector<HTMLCanvasElement>("[data-page='1'] canvas");
        if (canvas) resolve(canvas.width);
      }).observe(document, { childList: true, subtree: true });
    });
    page.controller.jumpToPage(1);
    return firstSize;
  });
  // The first canvas is a small one kept from before; the sharp one, as wide as the screen, takes
  // its place later.
  expect(size).toBeLessThan(width / 2);
  await expect.poll(() => first.evaluate((canvas: HTMLCanvasElement) => canvas.width)).toBe(width);
});

test("goes to the page whose number is typed", async () => {
  const tab = await tabs.open();
  await show(tab, "long.pdf");
  await head(tab).click();
  const field = tab.getByLabel("Enter page number");
  // What isn't a whole number from 1 to the page count is refused, up to 2001, the first one too
  // many. Each time the dialog stays open with an empty field.
  for (const wrong of ["", "0", "-2", "1.5", "abc", `${pageCount + 1}`]) {
    await field.fill(wrong);
    await tab.keyboard.press("Enter");
    await tab.getByText("Please enter a valid number").waitFor();
    expect(await field.inputValue()).toBe("");
  }
  await field.fill("1234");
  await tab.getByRole("button", { name: "OK" }).click();
  await expect.poll(() => pageNumber(tab)).toBe(1234);
  // Keys scroll as before.
  await tab.keyboard.press("PageDown");
  // This works only if the viewer has the focus again after the dialog has closed.
  await expect.poll(() => pageNumber(tab)).toBe(1235);

  await head(tab).press("Enter");
  await field.waitFor();
  await tab.keyboard.press("Escape");
  await field.waitFor({ state: "detached" });
  // After Escape the focus is back on the head that opened the dialog, so the keyboard can go on
  // from there.
  expect(await head(tab).evaluate((element) => element === document.activeElement)).toBe(true);
});

test("has the colours of what is around it", async () => {
  const tab = await tabs.open({ colorScheme: "dark" });
  await show(tab, "long.pdf");
  await head(tab).waitFor();
  // Reads the colours anew at each call, first the viewer's and then its head's.
  const colors = () =>
    tab.evaluate(() => {
      const viewer = document.querySelector("#root > div")!;
      const head = viewer.querySelector("[aria-haspopup]")!;
      return [viewer, head].map((element) => getComputedStyle(element).backgroundColor);
    });
  expect(await colors()).toEqual(["rgb(48, 48, 48)", "rgb(66, 66, 66)"]);
  await tab.emulateMedia({ colorScheme: "light" });
  expect(await colors()).toEqual(["rgb(214, 214, 214)", "rgb(250, 250, 250)"]);
  // The property sets the viewer's background alone, and wins over the theme: #123456 is 18, 52,
  // 86. The head takes its colour from the theme.
  await tab.locator("#root").evaluate((element) => {
    element.setAttribute("data-pdf-viewer-theme", "material3");
    element.style.setProperty("--pdf-viewer-background", "#123456");
  });
  expect(await colors()).toEqual(["rgb(18, 52, 86)", "rgb(247, 242, 251)"]);
});
