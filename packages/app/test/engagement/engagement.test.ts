/*
 * Checks what the application asks of its users and tells them: the rating, the privacy page, the
 * questions about installing and notifications, and the way to uninstalling. One application and
 * its two documents serve the whole run, and the first tests also share one page, so they depend
 * on their order and on leaving the page where the next one can go on. The browser's prompts are
 * replaced by events and functions that change document.title, which the tests then read from
 * outside.
 */
import { readFileSync } from "node:fs";
import type { Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { makePdf, writeInto } from "../../../../tools/testing/files.ts";
import type {} from "../../src/engagement/uninstall/uninstall-screen.tsx";
import { createLocalizations } from "../../src/l10n/app-localizations.ts";
import { localeNames } from "../../src/l10n/locales.ts";
import { type Application, holdBack, startApplication } from "../application.ts";

let application: Application;
let page: Page;

beforeAll(async () => {
  application = await startApplication();
  writeInto(application.storage, "report.pdf", makePdf(["1"]));
  writeInto(application.storage, "locked.pdf", makePdf(["1"], "secret"));
  page = await application.open();
});
afterAll(() => application.close());

/**
 * The last match is taken because a page or dialog that lies below may hold a button of the same
 * name.
 */
const button = (name: string) => page.getByRole("button", { name, exact: true }).last();
const openMore = () => page.getByRole("navigation").getByText("More").click();

test("a rating is kept, and only five stars are thanked", async () => {
  const stars = page.getByRole("slider");
  const rate = async (star?: number) => {
    await button("Rate").click();
    const box = (await stars.boundingBox())!;
    const y = box.y + box.height / 2;
    // Aims at the middle of a star: the third is at (3 - 0.5) / 5 = 0.5 of the width. Without a
    // number the slider stays as it stands.
    if (star) await page.mouse.click(box.x + ((star - 0.5) / 5) * box.width, y);
  };
  await openMore();
  await rate(3);
  await page.getByText("Sad!").waitFor();
  await button("Rate").click();
  await stars.waitFor({ state: "detached" });
  expect(await page.getByText("Thank you!").count()).toBe(0);
  // Polled below, since the file may be written a while after the tap.
  const readStatus = () =>
    JSON.parse(readFileSync(application.findSettings("snapshots"), "utf8")).RateStatusCubit;
  await expect.poll(readStatus).toEqual({ RateStatusCubit: true });

  // Nothing is tapped here: the slider as it opens already stands for a rating that is thanked.
  await rate();
  await page.getByText("Love it").waitFor();
  await button("Rate").click();
  await page.getByText("Thank you!").waitFor();
  await page.getByText("Thank you!").waitFor({ state: "detached" });
});

test("the privacy page comes in every language, and to everybody who asks", async () => {
  const { origin } = new URL(page.url());
  const ask = async (query: string, accepted: string) => {
    const answer = await fetch(`${origin}/policy${query}`, {
      headers: { "accept-language": accepted },
    });
    return /<html lang="([\w-]+)"/.exec(await answer.text())?.[1];
  };
  for (const name of localeNames) {
    const { languageTag } = createLocalizations(name);
    // The language in the address wins over the header, which asks for Japanese throughout.
    expect(await ask(`?language=${languageTag}`, "ja")).toBe(languageTag);
  }
  const languages = [
    ["pt-AO,en;q=0.5", "pt"],
    ["nl, zh-TW;q=0.9, en;q=0.8", "zh-Hant"],
    ["zh-CN", "zh-Hans"],
    ["*, <script>", "en"],
    ["", "en"],
  ] as const;
  for (const [accepted, language] of languages) {
    // The query's language is no known one here, so the header decides: of nl, zh-TW and en the
    // first that exists is zh-TW, which leads to zh-Hant. The header goes into both sides so that
    // a failure names it.
    expect([accepted, await ask("?language=<script>", accepted)]).toEqual([accepted, language]);
  }

  await openMore();
  // Waiting begins before the click, or the new page could have opened unnoticed.
  const opened = page.context().waitForEvent("page");
  await button("Privacy Policy").click();
  const policy = await opened;
  await policy.getByText("What stays on this device").waitFor();
  // Below it the page would be painted once in a while.
  await policy.close();
});

/** Does what a browser does that can install the application. */
const offer = () =>
  page.evaluate(() => {
    const question = new Event("beforeinstallprompt", { cancelable: true });
    const prompt = async () => {
      document.title = "Asked by the browser";
    };
    // An Event has no prompt of its own, so one is attached; it merely sets the title that a test
    // looks for.
    dispatchEvent(Object.assign(question, { prompt }));
  });

const openReport = async () => {
  await page.getByText("report.pdf").first().click();
  await page.getByText("1/1", { exact: true }).last().waitFor();
};

test("who types by the time a document is there is not asked whether to install", async () => {
  await page.getByRole("navigation").getByText("Document").click();
  await offer();
  // The document's request is held until the text is in the field, so the document arrives while
  // somebody is typing.
  const release = await holdBack(page, "**/files?path=*report*");
  await page.getByText("report.pdf").first().click();
  const field = page.getByRole("main", { name: "report.pdf" }).getByRole("searchbox");
  await field.fill("1");
  release();
  await page.getByText("1/1", { exact: true }).last().waitFor();
  await page.waitForTimeout(300);
  expect(await field.evaluate((input) => input === document.activeElement)).toBe(true);
  await page.goBack();
  await field.waitFor({ state: "detached" });
});

test("whoever opens a document is asked once whether to install the application", async () => {
  await page.getByRole("navigation").getByText("Document").click();
  await offer();
  // With the offer followed by appinstalled, opening the report and going back have to work with
  // no question answered.
  await page.evaluate(() => dispatchEvent(new Event("appinstalled")));
  await openReport();
  await page.goBack();

  await offer();
  // The field for the password is still on its way out when the document is there.
  await page.emulateMedia({ reducedMotion: "no-preference" });
  await page.getByText("locked.pdf").first().click();
  await page.getByRole("dialog").getByRole("textbox").fill("secret");
  await page.keyboard.press("Enter");
  await button("Set as default").click();
  await page.emulateMedia({ reducedMotion: "reduce" });
  await expect.poll(() => page.title()).toBe("Asked by the browser");
  // The question was answered, so two more documents must open without a dialog.
  for (let time = 0; time < 2; time++) {
    await page.goBack();
    await openReport();
  }
  expect(await page.getByRole("dialog").count()).toBe(0);
  await page.goBack();
});

test("who wants to remove the application learns how, and back leads to the documents", async () => {
  await page.evaluate(() => void stage.appRouter.replaceAll("UninstallRoute"));
  await page.setViewportSize({ width: 360, height: 640 });
  await page.evaluate(() => {
    // A minute of reaction time makes sure that the second click of the double click still falls
    // within it, however slow the machine is.
    stage.appRouter.taps.reactionTime = 60_000;
  });
  // The second tap would cancel.
  await button("Still want to uninstall?").dblclick();
  await page.getByText("Others").click();
  const reason = page.getByRole("textbox");
  const bottomOf = (element: Element) => element.getBoundingClientRect().bottom;
  expect(await reason.evaluate(bottomOf)).toBeLessThan(
    await reason.locator("..").evaluate(bottomOf),
  );
  await reason.fill("A reason");
  await button("Still want to uninstall?").click();
  await page.getByText("Your documents stay where they are.").waitFor();
  await button("OK").click();
  await page.goBack();
  await page.getByText("report.pdf").first().waitFor();
});

test("who reads a document before the phone was searched again stays there", async () => {
  page = await application.open();
  await page.evaluate(() => void stage.appRouter.replaceAll("UninstallRoute"));
  const release = await holdBack(page, "**/files/walk?*");
  await button("Try again").click();
  await button("Explore").click();
  await openReport();
  release();
  // What closes does so soon after that.
  await page.waitForTimeout(1000);
  expect(await page.getByText("1/1", { exact: true }).count()).toBe(1);
});

test("a new user is asked one question at a time", async () => {
  page = await application.openNew();
  await page.addInitScript(() => {
    const requestPermission = () => {
      document.title = "May we notify you?";
      return new Promise((answer) => addEventListener("answered", () => answer("denied")));
    };
    Object.assign(globalThis, { Notification: { permission: "default", requestPermission } });
  });
  // The init script runs when a page loads, so the replaced Notification is there from this reload
  // on.
  await page.reload();
  for (const name of ["Done", "Next", "Next", "Start"]) await button(name).click();
  await openReport();
  await page.goBack();
  await openReport();
  // Two documents were opened and the title is untouched, so requestPermission has not been called
  // so far.
  expect(await page.title()).toBe("Paperlon");

  await page.clock.install();
  await page.reload();
  await offer();
  // The browser's question would get what is typed, though the field comes a moment after the tap.
  const locked = page.getByText("locked.pdf").first();
  await locked.waitFor();
  await page.clock.pauseAt(Date.now() + 60_000);
  // No tap counts before the list was painted.
  await page.clock.runFor(100);
  await locked.click();
  const isTyping = async () => {
    // The clock is paused, so the page's timers advance only by these 10 milliseconds a poll.
    await page.clock.runFor(10);
    return page.evaluate(() => document.activeElement?.matches("input"));
  };
  await expect.poll(isTyping).toBe(true);
  // Two more seconds with the field in focus must not bring the question.
  await page.clock.runFor(2000);
  expect(await page.title()).toBe("Paperlon");
  await page.clock.resume();
  await page.goBack();
  await openReport();
  await expect.poll(() => page.title()).toBe("May we notify you?");
  await page.goBack();
  // The first question stays open until this event; the offer made after the reload gets its turn
  // with the next document.
  await page.evaluate(() => dispatchEvent(new Event("answered")));
  await openReport();
  await button("Set as default").waitFor();
});
