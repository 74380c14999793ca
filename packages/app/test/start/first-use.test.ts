/*
 * Takes new users through the choice of a language and the introduction, up to the shell with its
 * lists. Tests begin with a page from application.openNew, while the storage with report.pdf and
 * the settings folder belong to the one application they share. Buttons are found by their text in
 * the language chosen, so a wrong language already fails at the next click. Several tests hold
 * back, abort or replace answers of the server to force an order or a failure that would otherwise
 * depend on luck.
 */
import { readFileSync } from "node:fs";
import { join } from "node:path";
import type { Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { makePdf, writeInto } from "../../../../tools/testing/files.ts";
import {
  type Application,
  holdBack,
  launchWith,
  loadsAgain,
  startApplication,
} from "../application.ts";

let application: Application;

beforeAll(async () => {
  application = await startApplication();
  writeInto(application.storage, "report.pdf", makePdf(["1", "2", "3"]));
});
afterAll(() => application.close());

const choose = (page: Page, language: string) =>
  page.getByRole("radio", { name: language }).check();
const shell = (page: Page) => page.getByRole("navigation");
const manifest = (page: Page) =>
  page.evaluate(async () => {
    // The link is looked up at each call, so the manifest read is the one that fits the language
    // of that moment.
    const link = document.querySelector<HTMLLinkElement>("link[rel=manifest]")!;
    return (await fetch(link.href)).json();
  });

test("a new user is greeted in the language that they choose, and only once", async () => {
  const page = await application.openNew();
  const english = await manifest(page);
  await choose(page, "العربية");
  await page.getByRole("heading", { name: "اللغة" }).waitFor();
  expect(await page.evaluate(() => document.documentElement.dir)).toBe("rtl");
  const arabic = await manifest(page);
  // A browser recognises an installed application by this id, so it must stay the same while the
  // texts change with the language.
  expect(arabic.id).toBe(english.id);
  expect(arabic.shortcuts[0].name).toBe("عرض الملفات");
  const reported = await page.evaluate(() => JSON.stringify(stage.recordedCalls));
  // Counted in the text of all recorded calls, wherever the name stands in them. Changing the
  // language draws the screen anew but must not report it a second time.
  expect(reported.match(/"LanguageSelectScreen"/g)).toHaveLength(1);

  await page.getByRole("button", { name: "تم" }).click();
  const next = page.getByRole("button", { name: "التالي" });
  await next.click();
  await page.getByRole("status").getByText("مساعد").waitFor();
  // A notification in the middle of the introduction must not break it off: after the step back
  // its next button still works, and the end leads to the documents, not to the recent files.
  await page.evaluate(() => stage.handleTapActionOnNotification("openRecent"));
  await page.goBack();
  await next.click();
  await next.click();
  await page.getByRole("button", { name: "البدء" }).click();
  expect(await shell(page).locator("[aria-current]").textContent()).toBe("المستندات");

  // Listening begins just before the reload, so the requests of the greeting itself are not in the
  // list.
  const loaded: string[] = [];
  page.on("request", (request) => loaded.push(request.url()));
  await page.reload();
  await page.getByText("report.pdf").first().waitFor();
  expect(await page.evaluate(() => document.documentElement.lang)).toBe("ar");
  // Waiting for the late screens first gives the check below its worth: a look right after the
  // reload could come before a needless request for the greeting.
  await expect.poll(() => loaded.some((url) => url.includes("late-screens"))).toBe(true);
  expect(loaded.filter((url) => url.includes("greeting"))).toEqual([]);
});

test("of two languages the one tapped last holds, whichever comes first, and stays marked", async () => {
  const page = await application.openNew();
  // French is tapped first but arrives last, after German is already shown.
  const sendFrench = await holdBack(page, "**/fr-*.js");
  await choose(page, "Français");
  await choose(page, "Deutsch");
  await page.getByRole("heading", { name: "Sprache", exact: true }).waitFor();
  const french = page.waitForResponse("**/fr-*.js");
  sendFrench();
  // finished() waits for the whole body, not just for the headers, before the choice goes on.
  await (await french).finished();
  // check() does nothing on a radio that is already marked. English in between makes the second
  // tap on German a real change.
  await choose(page, "English");
  await choose(page, "Deutsch");
  await page.getByRole("heading", { name: "Sprache", exact: true }).waitFor();
  await page.reload();
  expect(await page.getByRole("radio", { name: "Deutsch" }).isChecked()).toBe(true);
});

test("the system's language holds also after the system has got another one", async () => {
  const page = await application.openNew();
  const system = page.getByRole("radio").first();
  await choose(page, "English");
  await page.reload();
  expect(await system.isChecked()).toBe(false);
  await system.check();
  // An init script runs before the page's own scripts, from the next load on. After the reload the
  // browser therefore reports French, and the first radio, chosen as the system's language, has to
  // follow it.
  await page.addInitScript(() => Object.defineProperty(navigator, "languages", { value: ["fr"] }));
  await page.reload();
  await page.getByRole("heading", { name: "Langue", exact: true }).waitFor();
  expect(await system.isChecked()).toBe(true);
});

test("a language that could not be loaded comes with another tap on it", async ({ skip }) => {
  const page = await application.openNew();
  skip(!loadsAgain(page), "needs a newer browser");
  await page.route("**/fr-*.js", (route) => route.abort());
  await choose(page, "Français");
  await page.getByText("no longer running").waitFor();
  await page.unroute("**/fr-*.js");
  // A plain click, since check() would skip a radio that is marked already and no second attempt
  // would be made.
  await page.getByText("Français").click();
  await page.getByRole("heading", { name: "Langue", exact: true }).waitFor();
});

test.each(["letter.pdf", "report.pdf"])(
  "a file from outside opens once the new user was greeted: %s",
  async (name) => {
    const page = await application.openNew();
    // The two names stand for two ways in: letter.pdf is handed over at the launch, before the
    // greeting, while report.pdf comes from a notification in the middle of the introduction. Both
    // must wait until its end.
    if (name === "letter.pdf") {
      const bytes = [...makePdf(["1", "2"])];
      await launchWith(page, { name, lastModified: 1e12, bytes });
    }
    await page.getByRole("button", { name: "Done" }).click();
    await page.getByRole("button", { name: "Next" }).click();
    if (name === "report.pdf") {
      await page.evaluate(async () => {
        const file = { path: "/storage/emulated/0/report.pdf", size: 0, modified: 0 };
        await stage.FileUtils.openFromNotification(new stage.FileModel({ id: "", file }));
      });
    }
    // This inner name hides the outer one only within the loop; the line after it means the file
    // again.
    for (const name of ["Next", "Start"]) await page.getByRole("button", { name }).click();
    await page.getByRole("main", { name }).waitFor();
    await page.getByRole("button", { name: "Back" }).click();
    await shell(page).waitFor();
  },
);

test.each(["ja", "ru"])(
  "what greets a new user can be read to its end where letters are large: %s",
  async (locale) => {
    // A window of 180 by 400 is what a screen of 360 by 800 leaves when everything is drawn at
    // twice the size.
    const page = await application.openNew({ locale, viewport: { width: 180, height: 400 } });
    // The first screen has a single button, so it can be found without its text, which differs by
    // locale.
    await page.getByRole("button").click();
    await page.getByRole("group", { name: "Paperlon" }).waitFor();
    const cutOff = await page
      .getByRole("main")
      .last()
      .evaluate((pager) =>
        [...pager.querySelectorAll("h1, p")].filter((text) => {
          text.scrollIntoView({ block: "end", behavior: "instant" });
          const [shown, letters] = [pager.getBoundingClientRect(), document.createRange()];
          // The range measures the letters themselves. A long word can stick out of its element,
          // whose own box would still look fine.
          letters.selectNodeContents(text);
          // One pixel is allowed for fractions: with a lower edge at 400, letters that end at
          // 400.5 pass and those at 401 don't. On the left and right nothing is allowed.
          const { left, right, bottom } = letters.getBoundingClientRect();
          // No hand moves the pages up.
          const isReached = pager.scrollTop === 0 && bottom < shown.bottom + 1;
          return left < shown.left || right > shown.right || !isReached;
        }),
      );
    expect(cutOff).toHaveLength(0);
  },
);

test("a double tap turns one page of the introduction", async () => {
  const page = await application.openNew();
  await page.getByRole("button", { name: "Done" }).click();
  await page.evaluate(() => {
    // With a whole minute the second click surely falls into the time in which taps are dropped,
    // however slow the machine is.
    stage.appRouter.taps.reactionTime = 60_000;
  });
  await page.getByRole("button", { name: "Next" }).dblclick();
  await page.getByRole("status").getByText("AI Document Assistant").waitFor();
});

test("the documents are listed before anybody comes to the lists", async () => {
  const page = await application.openNew();
  // void keeps evaluate from waiting for what push returns. The search is opened straight from the
  // greeting, without the lists having been on screen.
  await page.evaluate(() => void stage.appRouter.push("SearchRoute", { tabBarType: "all" }));
  await page.getByText("report.pdf").waitFor();
});

test("whoever has bookmarks is no new user", async () => {
  const page = await application.openNew();
  await page.evaluate(() => stage.SharedPreferencesManager.changeSaveList({ add: ["/a.pdf"] }));
  await page.reload();
  await shell(page).waitFor();
});

// `button` is the one that ends the last step shown. Where the configuration turns both steps off
// there is none, and the shell has to come by itself.
test.each([
  { showLanguage: true, showIntro: false, button: "Done" },
  { showLanguage: false, showIntro: true, button: "Start" },
  { showLanguage: false, showIntro: false, button: undefined },
])("a shortcut doesn't end the first use, but its last step does: %j", async (flow) => {
  const page = await application.openNew();
  await page.route("**/configuration", (route) => {
    const screen_flow = { show_language: flow.showLanguage, show_intro: flow.showIntro };
    return route.fulfill({ json: { values: { app_config: { screen_flow } }, isFresh: true } });
  });
  await page.goto(`${new URL(page.url()).origin}/?shortcut=view_files`);
  // The introduction needs two taps on Next before its last page offers Start.
  if (flow.button === "Start") {
    for (const _ of [1, 2]) await page.getByRole("button", { name: "Next" }).click();
  }
  if (flow.button) await page.getByRole("button", { name: flow.button }).click();
  await shell(page).waitFor();
  // The shortcut must be gone from the address, or a reload would carry it out again.
  expect(new URL(page.url()).search).toBe("");
  const kept = () => readFileSync(join(application.settings, "common.json"), "utf8");
  // Read from the file on disk and polled, as the setting may be written after the shell has
  // appeared.
  await expect.poll(kept).toContain('"isFirstUseApp": false');
});
