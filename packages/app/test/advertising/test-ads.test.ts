/*
 * Runs the dev flavour in a real browser and follows its test advertisements through greeting,
 * return, loading and notifications. One application serves all tests, with a single document in
 * its storage, while each test gets a page as a new user sees it. Tests about a later start call
 * startAgain, which stores the consent and the first use, loads the page anew and stops at the
 * full-screen advertisement. From there a test has to close that before it can reach what lies
 * below.
 */
import type { Page } from "playwright-core";
import { afterAll, beforeAll, beforeEach, expect, test } from "vitest";
import { makePdf, writeInto } from "../../../../tools/testing/files.ts";
import { type Application, startApplication } from "../application.ts";

let application: Application;
let page: Page;

beforeAll(async () => {
  application = await startApplication("dev");
  writeInto(application.storage, "Report.pdf", makePdf(["One"]));
});
afterAll(() => application.close());
beforeEach(async () => {
  page = await application.openNew();
});

const press = (name: string) => page.getByRole("button", { name, exact: true }).click();
const fullScreenAd = () => page.locator("dialog").getByText("Test ad");
const document = () => page.getByRole("main", { name: "Report.pdf" });

/** Starts it for somebody who has agreed and was greeted, up to the first advertisement. */
const startAgain = async () => {
  // Both have to be stored before the reload, because the page starts over then and keeps nothing
  // that was merely in memory.
  await page.evaluate(async () => {
    localStorage.testConsent = "Agree";
    await stage.SharedPreferencesManager.setFirstUseApp();
  });
  await page.reload();
  await fullScreenAd().waitFor();
};

const leaveAndReturn = () =>
  page.evaluate(() => {
    // Hidden first and visible afterwards, each with its event, is what a page notices when
    // somebody leaves and comes back.
    for (const hidden of [true, false]) {
      // The browser's document is reached through window, as the name document stands for a
      // locator in this file. Without configurable the property could not be defined a second
      // time.
      Object.defineProperty(window.document, "hidden", { value: hidden, configurable: true });
      window.document.dispatchEvent(new Event("visibilitychange"));
    }
  });

test("a new user is asked for consent, and gets past the advertisements to a document", async () => {
  await press("Agree");
  await fullScreenAd().waitFor();
  await press("Close");
  // A handle stays with this very element, whereas a locator would also find a new one in its
  // place. So the check below fails if the advertisement was replaced.
  const languageAd = await page.getByText("bottomNormalNativeAd").elementHandle();
  // To choose the same once more is no choice, and neither is to go on with it.
  await page.getByRole("radio", { checked: true }).click();
  expect(await languageAd.isVisible()).toBe(true);
  await press("Done");
  const reported = await page.evaluate(() => JSON.stringify(stage.recordedCalls));
  expect(reported).not.toContain("LanguageSelectScreen");
  // The page that leaves keeps its own for a moment.
  const firstAd = page.getByRole("group").getByText("bottomNormalNativeAd");
  await firstAd.waitFor();
  await press("Next");
  await firstAd.waitFor({ state: "detached" });
  // Going back must bring the advertisement of the first page again, after it was detached with
  // the page that left.
  await page.goBack();
  await firstAd.waitFor();
  for (const step of ["Next", "Next", "Start"]) await press(step);
  await page
    .getByRole("button", { name: /^Report/ })
    .first()
    .click();
  await fullScreenAd().waitFor();
  // Back closes it, and doesn't leave the application.
  await page.goBack();
  await document().waitFor();
  expect(await document().count()).toBe(1);
  expect(await fullScreenAd().count()).toBe(0);
});

test("an advertisement greets whoever returns, and leaves what is open as it was", async () => {
  await startAgain();
  // Attached is enough, as the advertisement still lies over the shell. Going back then closes the
  // advertisement.
  await page.getByRole("navigation").waitFor({ state: "attached" });
  await page.goBack();
  await press("Sort by");
  const sheet = page.getByRole("dialog").filter({ hasText: "(A-Z)" });
  await sheet.waitFor();
  await leaveAndReturn();
  await fullScreenAd().click();
  await page.locator("dialog").getByRole("button", { name: "Close" }).click();
  // The sheet has to be usable and not just present, so a choice is made in it and saved.
  await sheet.getByText("(A-Z)").click();
  await press("Save");
  await sheet.waitFor({ state: "detached" });
});

test("an advertisement hides while the application works, and is the same afterwards", async () => {
  await startAgain();
  await press("Close");
  await page.getByRole("navigation").getByText("More").click();
  await press("Languages");
  const ad = page.getByText("homeNativeAd");
  await ad.waitFor();
  await page.evaluate(() => stage.LoadingOverlay.show());
  expect(await ad.isVisible()).toBe(false);
  await page.evaluate(() => stage.LoadingOverlay.hide());
  expect(await ad.isVisible()).toBe(true);
});

test("a notification leads to its page after the advertisement that greets whoever taps it", async () => {
  await startAgain();
  await press("Close");
  // The void keeps evaluate from waiting for the promise that push returns; the test waits for the
  // search box instead.
  await page.evaluate(() => void stage.appRouter.push("SearchRoute", { tabBarType: "all" }));
  await page.getByRole("searchbox").waitFor();
  await leaveAndReturn();
  // Nothing is awaited here either, because the advertisement has to be closed by the test before
  // the page of the notification shows. The search page that was open must be gone by then.
  await page.evaluate(() => void stage.handleTapActionOnNotification("openRecent"));
  await fullScreenAd().waitFor();
  await press("Close");
  await page.getByRole("heading", { name: "Recent" }).waitFor();
  await page.getByRole("searchbox").waitFor({ state: "detached" });
});
