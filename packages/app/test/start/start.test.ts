/*
 * Checks how the application starts when something is unusual: another language, a newer version,
 * damaged or absent settings, a slow configuration, a wrong key. One Arabic page is shared and
 * reloaded by many of the tests, so they find their targets by role, by number or by text that
 * isn't translated. Tests that need English texts or a state of their own open another page. What
 * is put on the shared page with route or addInitScript stays there for the tests below, so their
 * order matters.
 */
import { renameSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import type { Page } from "playwright-core";
import { afterAll, beforeAll, expect, test, vi } from "vitest";
import { type Application, holdBack, startApplication } from "../application.ts";

let application: Application;
let page: Page;

beforeAll(async () => {
  application = await startApplication();
  page = await application.open({ locale: "ar" });
});
afterAll(() => application.close());

test("the page takes the browser's language and its direction", async () => {
  const root = await page.evaluate(() => {
    const { lang, dir } = document.documentElement;
    return { lang, dir };
  });
  expect(root).toEqual({ lang: "ar", dir: "rtl" });
});

test("a tap on a notification leads to its page of the shell, also where the shell is still to come", async () => {
  const other = await application.open();
  // One that was left moves out of sight below it.
  const current = () => other.locator("[aria-current]").last().textContent();
  const openRecent = () => other.evaluate(() => stage.handleTapActionOnNotification("openRecent"));
  await other.evaluate(() => {
    const file = { path: "/Report.pdf", size: 0, modified: 0 };
    const fileModel = new stage.FileModel({ id: "", file });
    // Replacing all routes leaves no shell on the stack, so the notification has to bring it back
    // before it can show the recent files.
    void stage.appRouter.replaceAll("FileSuccessRoute", { title: "Done", fileModel });
  });
  await other.getByText("Done").waitFor();
  await openRecent();
  expect(await current()).toBe("Recent");

  // As long as the configuration is held back the shell can't be built. The tap then falls into
  // the wait, and its goal must be kept until the answer comes.
  const answer = await holdBack(other, "**/configuration");
  await other.reload();
  await other.locator("#root img").waitFor();
  await openRecent();
  answer();
  // Polled, since the shell is built only after the answer. Above, the tap could be awaited and
  // the page read at once.
  await expect.poll(current).toBe("Recent");
});

test.each([true, false])(
  "a newer version is offered, and who need not take it goes on: %j",
  async (isForced) => {
    const other = await application.open();
    const app_config = { is_force_update: isForced };
    const json = { values: { app_config }, isFresh: true };
    await other.route("**/configuration", (route) => route.fulfill({ json }));
    await other.reload();
    await other.getByRole("navigation").waitFor();
    const offer = (isUrgent: boolean) =>
      other.evaluate(async (isUrgent) => {
        // Replaces the store's answer inside the page. The offer is urgent in both runs; whether
        // it can be left is decided by is_force_update from the configuration.
        stage.appStore.findUpdate = async () => ({ version: "2.0", installed: "1.0", isUrgent });
        await stage.initUpgrader();
      }, isUrgent);
    // A forced offer may still be open when the context closes, and evaluate then rejects. The
    // second handler catches this, so that it doesn't count as an unhandled rejection.
    const offered = offer(true).then(
      () => "over",
      () => "closed",
    );
    const dialog = other.getByRole("dialog");
    await dialog.getByRole("button", { name: "Update now" }).click();
    if (isForced) {
      // After the tap the dialog is still there, and its one button leaves no way around the
      // update.
      expect(await dialog.getByRole("button").allTextContents()).toEqual(["Update now"]);
    } else {
      expect(await offered).toBe("over");
      // Nobody taps anything here: an offer that isn't urgent has to end by itself, or the test
      // would hang on this line.
      await offer(false);
    }
    await other.context().close();
  },
);

test("damaged settings are reset, and the page says so once", async () => {
  // Keeps warnings of the test's own process out of the output while the settings are damaged on
  // purpose.
  vi.spyOn(console, "warn").mockReturnValue();
  // The text breaks off inside a string, as after an interrupted write, and can't be parsed as
  // JSON.
  writeFileSync(application.findSettings("preferences"), '{"fileSave": ["/sto');
  await page.reload();
  await page.getByRole("dialog").getByRole("button").click();
  const other = await application.open();
  expect(await other.getByRole("dialog").count()).toBe(0);
});

test("a storage that is gone can't be found, and its documents are listed once it is back", async () => {
  const { storage } = application;
  // An empty file is enough, as only its name is looked for in the list.
  writeFileSync(join(storage, "Report.pdf"), "");
  const other = await application.open();
  const report = other.getByText("Report.pdf").first();
  await report.waitFor();
  const notice = other.getByText("can't be found");
  for (const look of ["focus", "reload"]) {
    renameSync(storage, `${storage}-unplugged`);
    if (look === "reload") await other.reload();
    // The application looks for what has changed only now and then.
    const focus = () => other.evaluate(() => dispatchEvent(new Event("focus")));
    await expect.poll(async () => [await focus(), await notice.isVisible()]).toContain(true);
    // Must be undone in each round, because the next one moves the same folder away again.
    renameSync(`${storage}-unplugged`, storage);
    await report.waitFor();
  }
});

test("whoever waits for the configuration sees so, and the application starts without it", async () => {
  // With "abort" the held request fails when giveUp is called, instead of going on to the server.
  const giveUp = await holdBack(page, "**/configuration", "abort");
  await page.reload();
  await page.getByText("31").waitFor();
  // The shell must not be there yet; otherwise its arrival after giveUp would prove nothing.
  expect(await page.getByRole("navigation").count()).toBe(0);
  giveUp();
  await page.getByRole("navigation").waitFor();
});

test("without its settings the application starts with the defaults", async () => {
  // This route is not taken back, so later reloads of the shared page go without the settings too.
  await page.route("**/settings", (route) => route.abort());
  await page.reload();
  await page.getByRole("navigation").waitFor();
});

test("what moves all the time stands still, and can be seen, where people want less motion", async () => {
  await page.evaluate(() => stage.LoadingOverlay.show());
  await expect.poll(() => page.evaluate(() => document.getAnimations().length)).toBe(0);
  const lines = page.getByRole("dialog").locator("path");
  // A dash offset can push a line out of sight. Zero for all three paths means that they are drawn
  // in full although nothing animates them.
  const hidden = await lines.evaluateAll((all) =>
    all.map((line) => Number.parseFloat(getComputedStyle(line).strokeDashoffset)),
  );
  expect(hidden).toEqual([0, 0, 0]);
  // The overlay lies over the shared page and would cover it for the next test.
  await page.evaluate(() => stage.LoadingOverlay.hide());
});

test("where people want less motion, a new page has its place from the first frame on", async () => {
  const places = await page.evaluate(async () => {
    void stage.appRouter.push("SearchRoute", { tabBarType: "all" });
    // Resolves in the next animation frame, before a movement could have come to its end. An
    // arriving page that starts at the side would still have a left edge other than 0.
    await new Promise(requestAnimationFrame);
    const arriving = document.querySelectorAll("[class*=_arriving_]");
    return Array.from(arriving, (each) => each.getBoundingClientRect().left);
  });
  // The list also says that exactly one element is arriving; if the selector found nothing, the
  // empty list would fail.
  expect(places).toEqual([0]);
  await page.goBack();
});

test("a browser without a key learns which address to open, and isn't offered to try again", async () => {
  const { origin } = new URL(page.url());
  // A new context shares no cookies or storage with the page that was opened with the key.
  const context = await page.context().browser()!.newContext();
  const other = await context.newPage();
  for (const address of [origin, `${origin}/?key=old`]) {
    await other.goto(address);
    await other.getByText("open the full address").waitFor();
    expect(await other.getByRole("button").count()).toBe(0);
  }
  await context.close();
});

test("where nothing helps, a page says what is wrong", async () => {
  // The script makes the start itself fail, on this load and on each later one of this page, so
  // this test has to stay the last to use it.
  await page.addInitScript(
    "Intl.PluralRules = function () { throw new Error('No plurals here'); }",
  );
  await page.reload();
  await page.getByText("No plurals here").waitFor();
  // The start fails as before, but now the icon can't be fetched either, and the page is expected
  // to name the lost connection instead of the error.
  await page.route("**/icon.svg", (route) => route.abort());
  await page.reload();
  await page.getByText("Paperlon is no longer running").waitFor();
});
