/*
 * Reads documents in a real browser the way a person would: opening, searching, following links,
 * renaming, deleting, giving passwords and enlarging. The tests share one application and mostly
 * one page, each returning to the list for the next. Their order counts, because the recent
 * documents one test expects are those that earlier ones opened. Files that only one test needs
 * are written by it, and a reload or a new page brings them into the list.
 */
import { readdirSync, rmSync, utimesSync } from "node:fs";
import type { Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { buildFile, stream } from "../../../../tools/testing/build-file.ts";
import { makePdf, writeInto } from "../../../../tools/testing/files.ts";
import { type Application, holdBack, startApplication } from "../application.ts";

let application: Application;
let page: Page;
/**
 * Old enough that no file counts as today's by its own date, and at noon, well away from the
 * change of the day.
 */
const lastYear = new Date(new Date().getFullYear() - 1, 0, 1, 12);

beforeAll(async () => {
  application = await startApplication();
  const { storage } = application;
  const documents = {
    "contract.pdf": makePdf(["1", "2", "3", "4", "5"]),
    "report.pdf": makePdf(["One", "A text", "Two", "Text and text", "Three"]),
    "payslip.pdf": makePdf(["1", "2"], "secret"),
    "damaged.pdf": "%PDF-1.7 and nothing else",
    "empty.pdf": "",
  };
  for (const [name, data] of Object.entries(documents)) {
    // All five files get the old date, which a later test counts in the list.
    utimesSync(writeInto(storage, name, data), lastYear, lastYear);
  }
  page = await application.open();
});
afterAll(() => application.close());

const dialog = () => page.getByRole("dialog");
/** A page that was left is still there for a moment. */
const button = (name: string) =>
  page.getByRole("button", { name, exact: true }).and(page.locator(":not([inert] *)"));
/**
 * Looks only in the tab with all files, as the same name can stand elsewhere on the page.
 */
const row = (name: string) => page.getByRole("tabpanel", { name: "All" }).getByText(name);
const tapFile = (name: string) => row(name).click();
const list = () => page.getByRole("navigation");
const position = (text: string) => page.getByText(text, { exact: true }).waitFor();

test("opens a document from the list, goes to a page, shares it and returns", async () => {
  await tapFile("contract.pdf");
  await position("1/5");

  await button("Page").click();
  // One more than the document has, so the dialog has to refuse it and stay open for the next
  // attempt.
  await page.getByRole("textbox").fill("6");
  await button("Go").click();
  await page.getByText("Invalid (1–5)").waitFor();
  await page.getByRole("textbox").fill("4");
  await page.keyboard.press("Enter");
  await position("4/5");
  // Keys scroll again once the dialog has gone, and the bars come back with the first page.
  const goHome = async () => {
    await page.keyboard.press("Home");
    return page.getByText("1/5", { exact: true }).isVisible();
  };
  // Presses the key again at each try, since the first ones may still go to the closing dialog.
  await expect.poll(goHome).toBe(true);
  // With "none" as its content the pseudo-element isn't drawn at all, so no frame lies around the
  // pages.
  const frame = await page
    .getByRole("region", { name: "contract.pdf" })
    .evaluate((pages) => getComputedStyle(pages, "::after").content);
  expect(frame).toBe("none");

  // Waits from before the click, as the download may begin at once.
  const download = page.waitForEvent("download");
  await button("Share").click();
  expect((await download).suggestedFilename()).toBe("contract.pdf");
  await dialog().waitFor({ state: "detached" });
  // The button has the focus now, and no use for this key.
  await page.keyboard.press("End");
  await position("5/5");

  await page.goBack();
  await list().waitFor();
});

test("finds a text in the document, and keeps the bars until the search is over", async () => {
  await tapFile("report.pdf");
  const reader = page.getByRole("main", { name: "report.pdf" });
  const field = reader.getByRole("searchbox");
  await reader.getByText("1/5", { exact: true }).waitFor();
  // The browser would search the screen.
  await page.keyboard.press("Control+f");
  await page.keyboard.type("missing");
  expect(await field.inputValue()).toBe("missing");
  // Matches "A text" on page 2 and twice "Text and text" on page 4, in small and capital letters
  // alike: three in all.
  await field.fill("tex");
  await position("1 - 3");
  // Playwright's keyboard can't compose text as input methods do, so the browser is told directly.
  const input = await page.context().newCDPSession(page);
  const composed = { text: "t", selectionStart: 1, selectionEnd: 1 };
  await input.send("Input.imeSetComposition", composed);
  // Key code 229 marks a key that the input method takes for itself. This Enter only accepts the
  // composed letter and must not lead to the next match.
  const taken = { type: "rawKeyDown", key: "Enter", windowsVirtualKeyCode: 229 } as const;
  await input.send("Input.dispatchKeyEvent", taken);
  await page.keyboard.insertText("t");
  expect(await field.inputValue()).toBe("text");
  await button("Next match").click();
  // Still one step from the first match, so the Enter above moved nothing.
  await position("2 - 3");
  await page.getByText(/^[34]\/5$/).waitFor();
  // What is out of sight can't be clicked.
  await button("Next match").click();
  await field.focus();
  // As on a phone, where the word is still being composed.
  const word = { ...composed, replacementStart: 3, replacementEnd: 4 };
  await input.send("Input.imeSetComposition", word);
  // From match 2 the first Enter leads to 3 and the second round to 1, although a word is being
  // composed.
  for (const _ of [1, 2]) await page.keyboard.press("Enter");
  await position("1 - 3");
  // The first time this key ends only the search.
  await page.keyboard.press("Escape");
  await expect.poll(() => field.inputValue()).toBe("");
  await field.fill("tex");
  await position("1 - 3");
  // As on a phone that shows everything twice as large.
  await page.setViewportSize({ width: 180, height: 400 });
  const width = async () => (await field.boundingBox())!.width;
  await expect.poll(width).toBeGreaterThan(30);
  await page.setViewportSize({ width: 360, height: 800 });

  // A page that people go to is seen from its top.
  await button("Page").click();
  await page.getByRole("textbox", { name: "Page number" }).fill("3");
  await page.keyboard.press("Enter");
  await position("3/5");
  // At 0 or less the whole field lies above the screen, so the bars are out of sight.
  const bottom = () => field.evaluate((element) => element.getBoundingClientRect().bottom);
  await expect.poll(bottom).toBeLessThanOrEqual(0);
  // The click below would otherwise land on the dialog.
  await dialog().waitFor({ state: "detached" });
  // A tap in the middle of the page brings the bars back.
  await page.mouse.click(180, 400);
  await expect.poll(bottom).toBeGreaterThan(0);

  // What browsers do to translate a page.
  await reader.getByText("1 - 3", { exact: true }).evaluate(({ firstChild }) => {
    const translated = document.createElement("font");
    translated.textContent = firstChild!.textContent;
    firstChild!.replaceWith(translated);
  });
  await button("Clear").click();
  await button("Next match").waitFor({ state: "detached" });
  expect(await field.inputValue()).toBe("");
  await page.goBack();
  await list().waitFor();
});

test("says that a search goes on as long as it has found nothing", async () => {
  // Left open at the end, so that it can be closed as an empty page or go on with contents.
  const page = "<</Type/Page/Parent 2 0 R/MediaBox[0 0 300 500]";
  // The tree names object 3 three times and object 4 thirty times, hence 33 pages. The reader
  // starts on empty ones, while the search has to go through the long text of about 3.3 million
  // characters on each of the others.
  const file = buildFile([
    "<</Type/Catalog/Pages 2 0 R>>",
    `<</Type/Pages/Kids[${"3 0 R ".repeat(3)}${"4 0 R ".repeat(30)}]/Count 33>>`,
    `${page}>>`,
    `${page}/Contents 5 0 R/Resources<</Font<</F 6 0 R>>>>>>`,
    // All of these take some seconds to read, also on a quick machine.
    stream("", `BT /F 9 Tf 9 TL 9 490 Td ${"(a word) ' ".repeat(300_000)} ET`),
    "<</Type/Font/Subtype/Type1/BaseFont/Helvetica>>",
  ]);
  const path = writeInto(application.storage, "long.pdf", file);
  const tab = await application.open();
  await tab.getByRole("tabpanel", { name: "All" }).getByText("long.pdf").click();
  const reader = tab.getByRole("main", { name: "long.pdf" });
  await reader.getByRole("searchbox").fill("missing");
  await reader.getByText("Loading...").waitFor();
  // Ends the search long before all pages are read, and the message has to go with it.
  await reader.getByRole("button", { name: "Clear" }).click();
  await reader.getByText("Loading...").waitFor({ state: "detached" });
  await tab.close();
  // Otherwise this file, which was opened today, could turn up among the recent documents that a
  // later test lists.
  rmSync(path);
});

test("a link leads to the start of a page, and not under the bars of a search", async () => {
  // Leads to object 4, the second page, at height 500, which is the top of a page 500 high.
  const link = "<</Subtype/Link/Rect[50 200 250 300]/Dest[4 0 R/XYZ 0 500 0]>>";
  const outside = "<</Subtype/Link/Rect[50 350 250 400]/A<</S/URI/URI(https://example.com)>>>>";
  // Only the first page has the two links; the others are there to be reached.
  const pages = [`/Annots[${link}${outside}]`, "", ""].map(
    (entries) => `<</Type/Page/Parent 2 0 R/MediaBox[0 0 300 500]${entries}>>`,
  );
  const tree = "<</Type/Pages/Kids[3 0 R 4 0 R 5 0 R]/Count 3>>";
  const file = buildFile(["<</Type/Catalog/Pages 2 0 R>>", tree, ...pages]);
  const path = writeInto(application.storage, "links.pdf", file);
  const tab = await application.open();
  await tab.getByRole("tabpanel", { name: "All" }).getByText("links.pdf").click();
  await tab.getByRole("link", { name: "example" }).click();
  // The pages stay where they are below the question.
  await tab.getByRole("dialog").getByRole("button", { name: "Cancel" }).press("End");
  await tab.keyboard.press("Escape");
  await tab.getByRole("dialog").waitFor({ state: "detached" });
  expect(await tab.getByText("1/3", { exact: true }).isVisible()).toBe(true);
  const field = tab.getByRole("main", { name: "links.pdf" }).getByRole("searchbox");
  await field.fill("missing");
  await tab.getByRole("link", { name: "2" }).click();
  await tab.getByText("2/3", { exact: true }).waitFor();
  // The search is open, yet its field has to move off the top of the screen, or it would cover the
  // start of the page.
  await expect.poll(async () => (await field.boundingBox())!.y).toBeLessThan(-30);
  await tab.close();
  rmSync(path);
});

test("renames and deletes the document that is read", async () => {
  writeInto(application.storage, "draft.pdf", makePdf(["1"]));
  await page.reload();
  await tapFile("draft.pdf");
  await position("1/1");
  // The list lies below the reader and may have such buttons too; the last one belongs to the
  // reader.
  await button("More").last().click();
  await button("Rename").click();
  // Given without an ending, the name still has to become "final.pdf".
  await page.getByRole("textbox", { name: "File name" }).fill("final");
  await button("Save").click();
  await page.getByRole("main", { name: "final.pdf" }).waitFor();

  await button("More").last().click();
  await button("Delete from Device").click();
  await button("Delete").click();
  await list().waitFor();
  // The list can be back before the file is deleted, so the storage is polled.
  await expect.poll(() => readdirSync(application.storage)).not.toContain("final.pdf");
  expect(await row("final.pdf").count()).toBe(0);
});

test("speaks the user's language in the document, too", async () => {
  const other = await application.open({ locale: "de" });
  await other.getByRole("tabpanel").first().getByText("report.pdf").click();
  const reader = other.getByRole("main", { name: "report.pdf" });
  await reader.getByRole("searchbox").fill("tex");
  // Being attached is enough, as this message needn't be visible.
  await reader.getByRole("status").getByText("Treffer 1 von 3").waitFor({ state: "attached" });
  await other.context().close();
});

/** The documents that were opened, which are recent although their files are old. */
async function readRecent(): Promise<string[]> {
  await button("Recent").click();
  const today = page.getByRole("tabpanel", { name: "All" }).getByRole("region", { name: "Today" });
  const names = await today.locator("bdi").allTextContents();
  await button("Document").click();
  return names.filter((name) => name.endsWith(".pdf"));
}

test("opens a protected document with its password alone", async () => {
  await tapFile("payslip.pdf");
  await dialog().waitFor();
  // Left at the question for the password, the document was never opened and must not become a
  // recent one.
  await page.goBack();
  await list().waitFor();
  // The one opened last comes first: the search test opened the report after the first test had
  // opened the contract.
  expect(await readRecent()).toEqual(["report.pdf", "contract.pdf"]);

  await tapFile("payslip.pdf");
  await page.getByRole("textbox").fill("guess");
  await button("Confirm").click();
  await page.getByText("Wrong password, please try again").waitFor();
  await page.getByRole("textbox").fill("secret");
  await button("Confirm").click();
  await position("1/2");

  // Tools know what opened it, for as long as it is open.
  await button("More").last().click();
  await button("Split PDF").click();
  // The pages are there without another question, so the tool got the password from the reader.
  await page.getByRole("checkbox", { name: "Page 2" }).click();
  await page.goBack();
  await position("1/2");
  await page.goBack();
  await list().waitFor();
  // From the name up to its whole row, to find the menu button of this file and no other.
  await row("payslip.pdf")
    .locator("xpath=ancestor::*[@data-row]")
    .getByRole("button", { name: /^More/ })
    .click();
  await button("Split PDF").click();
  // The reader is closed, so its password is forgotten and the tool has to ask.
  await page.getByRole("textbox", { name: "Password" }).waitFor();
  await button("Cancel").click();
  await list().waitFor();
});

test("says why a damaged document is not shown, and keeps it in the list", async () => {
  for (const name of ["damaged.pdf", "empty.pdf"]) {
    await tapFile(name);
    await page.getByText("corrupted or not a PDF").waitFor();
    await button("OK").click();
    await dialog().waitFor({ state: "detached" });
    await row(name).waitFor();
  }
  // Neither of the two files that failed is among the recent ones, while the protected one, opened
  // since, now leads.
  expect(await readRecent()).toEqual(["payslip.pdf", "report.pdf", "contract.pdf"]);
  // All five still have their old date, so neither opening them nor failing to has written to
  // them.
  expect(await row(`01/01/${lastYear.getFullYear()}`).count()).toBe(5);
});

test("asks for the password of a document that others lock once nothing lies above it any more", async () => {
  writeInto(application.storage, "plan.pdf", makePdf(["1", "2"]));
  await page.reload();
  await tapFile("plan.pdf");
  await position("1/2");
  await button("More").last().click();
  await button("Split PDF").click();
  const tile = page.getByRole("checkbox", { name: "Page 2" });
  await tile.click();

  // Takes the place of the file that is open, now under a password the reader doesn't know.
  writeInto(application.storage, "plan.pdf", makePdf(["1", "2"], "secret"));
  // The reader looks at its file, and lets go of what it showed.
  await page.evaluate(() => document.dispatchEvent(new Event("visibilitychange")));
  await page.getByText("1/2", { exact: true }).waitFor({ state: "detached" });
  // Gives a question that comes too early the time to appear. None may cover the tool, and the
  // chosen page has to stay chosen.
  await page.waitForTimeout(500);
  expect([await dialog().count(), await tile.isChecked()]).toEqual([0, true]);

  // With the tool gone the reader lies on top again, and now it asks.
  await page.goBack();
  await page.getByRole("textbox", { name: "Password" }).fill("secret");
  await button("Confirm").click();
  await position("1/2");
  await page.goBack();
  await list().waitFor();
});

// The file is protected, so opening it without a password fails. The three moments put that
// failure before the renaming, between the renaming on the server and its answer, and after the
// page shows the new name.
test.each(["before", "while", "after"])(
  "a document that can't be opened %s it gets another name is opened under that, once",
  async (moment) => {
    writeInto(application.storage, "plan.pdf", makePdf(["1"], "secret"));
    await page.reload();
    // Set up before the tap, so that the failure comes only when the test lets it.
    const release = await holdBack(page, "**/files?*plan.pdf");
    await tapFile("plan.pdf");
    await page
      .getByRole("main", { name: "plan.pdf" })
      .getByRole("button", { name: "More" })
      .click();
    await button("Rename").click();
    await page.getByRole("textbox", { name: "File name" }).fill(moment);
    const fail = async () => {
      release();
      // The progress bar goes when the page has dealt with the answer, so the failure is complete
      // before the test goes on.
      await page.locator("[role=progressbar]").waitFor({ state: "detached" });
    };
    if (moment === "before") await fail();
    await page.route("**/files/name?*", async (route) => {
      // The server has renamed the file by now, but the page doesn't know yet. In "while" the
      // opening fails in just this gap.
      const response = await route.fetch();
      if (moment === "while") await fail();
      await route.fulfill({ response });
    });
    await button("Save").click();
    await page.getByRole("main", { name: `${moment}.pdf` }).waitFor();
    // For "after" the request is still held back, and fails only here, under the old name.
    release();
    await page.getByRole("textbox", { name: "Password" }).fill("secret");
    await button("Confirm").click();
    await position("1/1");
    // A second attempt to open the document would ask again.
    await expect.poll(() => dialog().count()).toBe(0);
    await page.unrouteAll();
    await page.goBack();
    await list().waitFor();
  },
);

test("a document that takes long to be deleted closes no other one", async () => {
  writeInto(application.storage, "draft.pdf", makePdf(["1"]));
  await page.reload();
  await tapFile("draft.pdf");
  await position("1/1");
  await button("More").last().click();
  await button("Delete from Device").click();
  // Begins only now that the document is shown, as the same pattern would have held back its
  // reading too.
  const release = await holdBack(page, "**/files?*draft.pdf");
  await button("Delete").click();
  await page.goBack();
  await tapFile("contract.pdf");
  await position("1/5");
  release();
  await expect.poll(() => row("draft.pdf").count()).toBe(0);
  // Time for a late closing, which would hit the contract, as that is the page on top now.
  await page.waitForTimeout(500);
  expect(await page.getByText("1/5", { exact: true }).isVisible()).toBe(true);
  await page.goBack();
  await list().waitFor();
});

test("in large letters a dialog is no higher than the screen, and all tools have their names", async () => {
  // What is left of a screen of 360 by 800 when everything is shown twice as large.
  await page.setViewportSize({ width: 180, height: 400 });
  writeInto(application.storage, "draft.pdf", makePdf(["1"], "secret"));
  await page.reload();
  await tapFile("draft.pdf");
  await page.getByRole("textbox", { name: "Password" }).fill("secret");
  const { y, height } = (await dialog().boundingBox())!;
  // The lower edge of the dialog has to lie within the 400 pixels.
  expect(y + height).toBeLessThan(400);
  await button("Confirm").click();
  await position("1/1");
  for (const name of ["Page", "Edit PDF", "Print", "Share", "More"]) {
    const label = button(name).last().getByText(name);
    // A difference above 0 would mean that the name is wider than its place and cut off.
    expect(await label.evaluate((text) => text.scrollWidth - text.clientWidth)).toBe(0);
  }
});

test("no finger enlarges the screen, and where a trackpad does, it can undo that on the document", async () => {
  // A page of its own, since touch has to be switched on when it is opened.
  page = await application.open({ hasTouch: true });
  const input = await page.context().newCDPSession(page);
  const readScale = () => page.evaluate(() => visualViewport!.scale);
  // Two fingers move apart from the middle at 400: first 40 pixels between them, at the end 300.
  // The first step puts them down and the others move them.
  for (let distance = 20; distance < 160; distance += 10) {
    await input.send("Input.dispatchTouchEvent", {
      type: distance === 20 ? "touchStart" : "touchMove",
      touchPoints: [400 - distance, 400 + distance].map((y, id) => ({ x: 180, y, id })),
    });
  }
  await input.send("Input.dispatchTouchEvent", { type: "touchEnd", touchPoints: [] });
  expect(await readScale()).toBe(1);

  await tapFile("contract.pdf");
  await position("1/5");
  const pinch = (y: number, scaleFactor: number) =>
    input.send("Input.synthesizePinchGesture", {
      ...{ x: 90, y, scaleFactor },
      gestureSourceType: "mouse",
    });
  // On the bar above the pages.
  await pinch(20, 2);
  await expect.poll(readScale).toBeCloseTo(2);
  // From 2 a factor of 0.4 would give 0.8, but the screen gets no smaller than 1. This pinch
  // begins on the document, which must not keep it to itself.
  await pinch(300, 0.4);
  await expect.poll(readScale).toBe(1);
});
