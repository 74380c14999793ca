/*
 * Drives a real browser to check where links in a PDF lead. Each test builds a five-page file with
 * its own link targets, shows it in a tab, clicks or taps a link, and reads the scroll offset, the
 * page number or the opened web page. The tabs share one start for all tests and are closed after
 * each.
 */
import type { Page } from "playwright-core";
import { afterAll, afterEach, beforeAll, expect, test } from "vitest";
import { buildFile } from "../../../tools/testing/build-file.ts";
import type { ViewerPage } from "./page/main.tsx";
import { storage, ViewerTabs } from "./start-viewer.ts";

/**
 * Exists only in the browser, so it can be used only inside functions passed to `evaluate`.
 */
declare const page: ViewerPage;

let tabs: ViewerTabs;

beforeAll(async () => {
  tabs = await ViewerTabs.start();
});
afterAll(() => tabs?.end());
afterEach(() => tabs.closeAll());

/** Pages of 360 x 800 points, the third of them turned by 90 degrees, with links on the first. */
async function show(tab: Page, ...links: string[]): Promise<void> {
  // PDF heights run upwards from the bottom, so each further link lies 50 points lower: 700 to
  // 740, then 650 to 690.
  const annotations = links.map(
    (target, index) =>
      `<</Type/Annot/Subtype/Link/Rect[20 ${700 - 50 * index} 120 ${740 - 50 * index}]${target}>>`,
  );
  // Pages 1 to 5 are objects 3 to 7, so a target of `6 0 R` means page 4.
  const file = buildFile([
    "<</Type/Catalog/Pages 2 0 R>>",
    "<</Type/Pages/Kids[3 0 R 4 0 R 5 0 R 6 0 R 7 0 R]/Count 5/MediaBox[0 0 360 800]>>",
    `<</Type/Page/Parent 2 0 R/Annots[${annotations.join("")}]>>`,
    "<</Type/Page/Parent 2 0 R>>",
    "<</Type/Page/Parent 2 0 R/Rotate 90>>",
    "<</Type/Page/Parent 2 0 R>>",
    "<</Type/Page/Parent 2 0 R>>",
  ]);
  await tabs.show(tab, "links.pdf", file);
}

// At a width of 360, a page takes 800 and a gap of 4. Height 600 lies 200 below a page's top. The
// turned page shrinks to 360 * 360 / 800 = 162, or 166 with its gap, and its scale of 0.45 puts x
// = 90 at 40.5 from its top.
test.each([
  { what: "a point", target: "/Dest[4 0 R/XYZ 0 600 0]", y: 804 + 200 },
  { what: "a page", target: "/Dest[6 0 R/Fit]", y: 2 * 804 + 166 },
  { what: "the top of an area", target: "/A<</S/GoTo/D[4 0 R/FitR 10 20 300 500]>>", y: 804 + 300 },
  { what: "an area around a page", target: "/Dest[4 0 R/FitR -99 -99 500 900]", y: 804 },
  { what: "a point of a turned page", target: "/Dest[5 0 R/XYZ 90 300 0]", y: 2 * 804 + 40.5 },
])("leads to $what", async ({ target, y }) => {
  const tab = await tabs.open();
  await show(tab, target);
  await tab.getByRole("link", { name: "Page" }).click();
  await expect.poll(() => tab.evaluate(() => page.controller.scrollOffset.y)).toBeCloseTo(y, 0);
  await tab.keyboard.press("Home");
  await expect.poll(() => tab.evaluate(() => page.controller.pageNumber)).toBe(1);
  expect(await tab.evaluate(() => page.events)).not.toContain("tap");
});

test("leads to its place at once, whatever the document's worker is busy with", async () => {
  const tab = await tabs.open();
  await show(tab, "/Dest[7 0 R/XYZ 0 600 0]");
  const link = tab.getByRole("link", { name: "Page" });
  // The link has to be there before the worker is cut off, or it might never appear.
  await link.waitFor();
  await tab.evaluate(() => {
    Worker.prototype.postMessage = () => undefined;
  });
  await link.click();
  // Reads once, without polling, so the jump can't depend on a later answer.
  expect(await tab.evaluate(() => page.controller.pageNumber)).toBe(5);
});

test("leads to a point below the bar that lies over the viewer", async () => {
  const tab = await tabs.open();
  await show(tab, "/Dest[3 0 R/XYZ 0 500 0]");
  const bars = { file: `${storage}links.pdf`, padding: { top: 60, bottom: 0 } };
  await tab.evaluate((props) => page.show(props), bars);
  await tab.getByRole("link", { name: "Page" }).click();
  const scroll = () => tab.evaluate(() => page.controller.scrollOffset.y);
  // The point lies at 60 + 800 - 500 = 360, so scrolling to 300 leaves it just under the bar of
  // 60.
  await expect.poll(scroll).toBeCloseTo(300, 0);
});

test("asks before it opens a web page", async () => {
  const { tab } = await tabs.openPhone();
  // Answers requests to the site itself, so the test needs no network.
  await tab.context().route("**/example.com/**", (route) => route.fulfill({ body: "opener" }));
  await show(tab, "/A<</S/URI/URI(example.com/a)>>", "/A<</S/URI/URI(javascript:alert\\(1\\))>>");
  const link = tab.getByRole("link");
  await link.tap();
  const dialog = tab.getByRole("dialog", { name: "Open Web Page" });
  await dialog.getByText("https://example.com/a?").waitFor();
  await tab.keyboard.press("Escape");
  await dialog.waitFor({ state: "detached" });
  expect(tab.context().pages()).toHaveLength(1);

  await link.tap();
  // Waits from before the tap, so that the new page can't open unnoticed.
  const opened = tab.context().waitForEvent("page");
  await dialog.getByRole("button", { name: "OPEN" }).tap();
  const other = await opened;
  await other.waitForURL("https://example.com/a");
  expect(await other.evaluate(() => opener)).toBe(null);
  // The `javascript:` target gets no link at all.
  expect(await link.count()).toBe(1);
});
