/*
 * Refuses or delays the late-screens files and the page itself in a real browser, and checks what
 * a tap on a document then leads to. The tests share one application and one page variable, so the
 * first two take their routes off again for the next one. The third leaves its routes in place and
 * the last opens another page, so their order matters.
 */
import { setTimeout } from "node:timers/promises";
import type { Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { makePdf, writeInto } from "../../../../tools/testing/files.ts";
import { type Application, holdBack, loadsAgain, startApplication } from "../application.ts";

let application: Application;
let page: Page;

beforeAll(async () => {
  application = await startApplication();
  writeInto(application.storage, "report.pdf", makePdf(["1", "2", "3"]));
  page = await application.open();
});
afterAll(() => application.close());

const screens = "**/late-screens-*";
const pageItself = "**/";
const tapReport = () => page.getByText("report.pdf").first().click();
// One that was left before it was there never comes.
const report = () => page.getByText("1/3", { exact: true });

const notice = () => page.getByRole("dialog");
/**
 * Leaves the screens refused; a test that wants them afterwards has to unroute them itself.
 */
const learn = async () => {
  await page.route(screens, (route) => route.abort());
  await page.reload();
  await tapReport();
  await notice().getByText("no longer running").waitFor();
};
const closeNotice = () => notice().getByRole("button").click();

test("a tap right after the start opens a page at once, which back closes, and then its screen", async () => {
  const send = await holdBack(page, screens);
  await page.reload();
  const pageCount = () => page.evaluate(() => stage.appRouter.pageCount);
  await tapReport();
  // Read once and not polled: the tap has to open the page while its screen is still held back.
  expect(await pageCount()).toBe(2);
  await page.goBack();
  await expect.poll(pageCount).toBe(1);
  await tapReport();
  send();
  // waitFor takes a single match, so it would fail if the page that was left came as well.
  await report().waitFor();
  await page.goBack();
  await expect.poll(pageCount).toBe(1);
  await page.unroute(screens);
});

test("where no screen can be loaded the user learns so, and the next tap tries again", async ({
  skip,
}) => {
  skip(!loadsAgain(page), "needs a newer browser");
  await learn();
  // The load that closing the notice starts fails, so the old page stays and has to fetch the
  // screens itself.
  await page.route(pageItself, (route) => route.abort());
  const asked = page.waitForEvent("requestfailed", (request) => request.url().endsWith("/"));
  await closeNotice();
  await asked;
  await page.unroute(screens);
  await tapReport();
  await report().waitFor();
  const sheets = page.locator("link[rel=stylesheet]");
  // The sheet of a link is null until its stylesheet has loaded, so a refused one would show here.
  expect(
    await sheets.evaluateAll((all: HTMLLinkElement[]) => all.every((each) => each.sheet)),
  ).toBe(true);
  await page.unroute(pageItself);
});

// Another version has files of other names, which only a new page asks for.
test("after the notice the page loads anew", async () => {
  await learn();
  await page.route(pageItself, async (route) => {
    await setTimeout(400);
    await route.continue();
  });
  const reloaded = page.waitForEvent("load");
  await closeNotice();
  await reloaded;
  await page.getByText("report.pdf").first().waitFor();
});

test("who has opened a document before the page could load anew stays there", async () => {
  page = await application.open();
  await page.route("**/greeting-screens-*", (route) => route.abort());
  const nav = page.getByRole("navigation");
  await nav.getByText("More").click();
  await page.getByRole("button", { name: "Languages" }).click();
  // Keeps the new page waiting while a document is opened in the old one.
  const release = await holdBack(page, pageItself);
  await closeNotice();
  await nav.getByText("Document").click();
  await tapReport();
  await report().waitFor();
  release();
  // It would load by then.
  await setTimeout(1000);
  expect(await report().count()).toBe(1);
});
