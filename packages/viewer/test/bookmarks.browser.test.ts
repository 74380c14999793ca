/*
 * Checks the panel that lists a document's outline: where it appears, what it shows, where its
 * entries lead and how it closes. The browser tests build files of three empty pages, with or
 * without an outline, and open the panel through the page's controller. The last test needs no
 * browser and calls `DocumentBookmarks` directly, to close it while it is still opening.
 */
import type { Locator } from "playwright-core";
import { afterAll, afterEach, beforeAll, expect, test } from "vitest";
import { buildFile } from "../../../tools/testing/build-file.ts";
import { DocumentBookmarks } from "../src/bookmarks/document-bookmarks.ts";
import type { DocumentWorker } from "../src/document/document-worker.ts";
import type { ViewerPage } from "./page/main.tsx";
import { height, ViewerTabs, width } from "./start-viewer.ts";

declare const page: ViewerPage;

let tabs: ViewerTabs;

beforeAll(async () => {
  tabs = await ViewerTabs.start();
});
afterAll(() => tabs?.end());
afterEach(() => tabs.closeAll());

/** Three pages of 360 x 800 points. */
const pages = [
  "<</Type/Pages/Kids[3 0 R 4 0 R 5 0 R]/Count 3/MediaBox[0 0 360 800]>>",
  ...Array<string>(3).fill("<</Type/Page/Parent 2 0 R>>"),
];

test.each([
  { on: "a phone", panel: [0, width], bookmarks: "Bookmarks", isMirrored: false },
  { on: "a phone from right to left", panel: [0, width], bookmarks: "العلامات", isMirrored: true },
  { on: "a wide screen", panel: [600, 400], bookmarks: "Bookmarks", isMirrored: false },
])("lists the outline on $on once that is opened", async ({ panel, bookmarks, isMirrored }) => {
  const [left, panelWidth] = panel;
  const tab = await tabs.open({ viewport: { width: left + panelWidth, height } });
  // Listening starts before the document is shown, so that the check below covers what is loaded
  // up to the opening: no address may contain "bookmark" until then.
  const loaded: string[] = [];
  tab.on("request", (request) => loaded.push(request.url()));
  const outline = [
    "<</First 7 0 R>>",
    "<</Title(Chapter)/First 8 0 R/Next 9 0 R>>",
    "<</Title(Section)/Dest[4 0 R/XYZ 0 600 0]>>",
    "<</Title(Appendix)/Dest[5 0 R/Fit]>>",
  ];
  // The catalog is object 1 and the page tree and pages are 2 to 5, so the outline begins at 6.
  // Chapter is 7 with Section, 8, below it, and Appendix is 9.
  const file = buildFile(["<</Type/Catalog/Pages 2 0 R/Outlines 6 0 R>>", ...pages, ...outline]);
  await tabs.showPainted(tab, "outline.pdf", file);
  await tab.evaluate((title) => {
    page.showWithTexts("/storage/emulated/0/outline.pdf", { bookmarks: title });
  }, bookmarks);
  expect(await tab.evaluate(() => page.controller.isBookmarkViewOpen)).toBe(false);
  expect(loaded.filter((address) => address.includes("bookmark"))).toEqual([]);

  const dialog = tab.getByRole("dialog", { name: bookmarks });
  const open = () => tab.evaluate(() => page.controller.openBookmarkView());
  await open();
  const section = dialog.getByRole("listitem", { level: 2 });
  const box = async (place: Locator) => (await place.boundingBox())!;
  const { x, width: shownWidth } = await box(dialog);
  expect([x, shownWidth]).toEqual(panel);
  const isRight = async (place: Locator) => {
    const { x, width } = await box(place);
    // Compares the middle of the place with that of the panel, which is at 600 + 200 = 800 on the
    // wide screen.
    return x + width / 2 > left + panelWidth / 2;
  };
  expect(await isRight(dialog.getByRole("button", { name: "Close" }))).toBe(!isMirrored);
  expect(await isRight(section.getByText("Section"))).toBe(isMirrored);
  expect(await dialog.getByRole("listitem").allTextContents()).toEqual([
    "Chapter",
    "Section",
    "Appendix",
  ]);

  await section.click();
  const scale = (left + panelWidth) / width;
  const offset = () => tab.evaluate(() => page.controller.scrollOffset.y);
  // Section points to a height of 600 on the second page, 200 below its top. The first page's 800
  // come before that, and 4 pixels are added unscaled: at a scale of 1 this gives 1004.
  await expect.poll(offset).toBeCloseTo(4 + (800 + 200) * scale, 0);
  expect(await dialog.count()).toBe(0);

  // Keys belong to the panel while it is open, and to the pages before and after.
  await open();
  await dialog.waitFor();
  // Were this key to reach the pages, they would scroll to the top and the offset below would be
  // 0.
  await tab.keyboard.press("Home");
  await tab.keyboard.press("Escape");
  await dialog.waitFor({ state: "detached" });
  expect(await offset()).toBeGreaterThan(0);
  await tab.keyboard.press("Home");
  await expect.poll(offset).toBe(0);
});

test("says that a document has no outline, and closes by its button or a tap beside it", async () => {
  // The screen must be wider than the panel, which takes the right 400 of the 1000 pixels and so
  // leaves (500, 400) beside it.
  const tab = await tabs.open({ viewport: { width: 1000, height } });
  const file = buildFile(["<</Type/Catalog/Pages 2 0 R>>", ...pages]);
  await tabs.showPainted(tab, "plain.pdf", file);
  const close = tab.getByRole("button", { name: "Close Bookmark" });
  for (const end of [() => close.click(), () => tab.mouse.click(500, 400)]) {
    await tab.evaluate(() => page.controller.openBookmarkView());
    await tab.getByText("No bookmarks found").waitFor();
    await end();
    await close.waitFor({ state: "detached" });
    expect(await tab.evaluate(() => page.controller.isBookmarkViewOpen)).toBe(false);
  }
});

test("stays closed when it is closed before its code is there", async () => {
  const bookmarks = new DocumentBookmarks({} as DocumentWorker);
  const opening = bookmarks.open();
  // This comes while `open` is still under way. When that goes on, it must respect the closing and
  // set no view.
  bookmarks.close();
  await opening;
  expect(bookmarks.view).toBeUndefined();
});
