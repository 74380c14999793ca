/*
 * Fills in a form in a real browser and then looks at the file on disk, to check when changes are
 * written, where they go and what happens when writing fails or others touch the file. Each test
 * gets its own application, storage and page. Routes on the file requests count, delay or refuse
 * writes, the installed clock lets minutes pass at once, and readName opens the written file with
 * the engine, independently of what the page shows.
 */
import { appendFileSync, readdirSync, readFileSync, rmSync, utimesSync } from "node:fs";
import { join } from "node:path";
import { PdfDocument, type PdfTextBoxField } from "@paperlon/engine";
import type { Page } from "playwright-core";
import { afterEach, beforeEach, expect, test } from "vitest";
import { buildForm, widget } from "../../../../tools/testing/build-form.ts";
import { writeInto } from "../../../../tools/testing/files.ts";
import { type Application, holdBack, startApplication } from "../application.ts";

const form = buildForm({ objects: [widget("/FT/Tx/T(Name)")] });
/**
 * The same form under a password, to see that writing doesn't take the protection away.
 */
const locked = new PdfDocument({ inputBytes: form });
locked.security.userPassword = "secret";
const lockedForm = locked.saveSync();

let application: Application;
let page: Page;

// What one test leaves behind, even a late write, is nothing to the next.
beforeEach(async () => {
  application = await startApplication();
  writeInto(application.storage, "form.pdf", form);
  writeInto(application.storage, "locked.pdf", lockedForm);
  page = await application.open();
  // From here on tests can stop the page's time or run it forward, which the writes at intervals
  // need.
  await page.clock.install();
});
afterEach(() => application.close());

const button = (name: string) => page.getByRole("button", { name, exact: true });
const field = () => page.getByRole("textbox", { name: "Name" });
const notice = (text: string) => page.getByRole("status").getByText(text);
const rows = () => page.getByRole("tabpanel", { name: "All" }).locator("bdi");
const open = (file: string) => rows().getByText(file).click();
const read = (file: string) => readFileSync(join(application.storage, file));

/**
 * Throws for a protected file when no password is given, which one test uses to prove that the
 * protection is still there.
 */
function readName(file: string, password?: string): string {
  const document = new PdfDocument({ inputBytes: read(file), password });
  return (document.form.fields.at(0) as PdfTextBoxField).text;
}

test("has what was filled in in the file when the reader leaves, not at every key", async () => {
  await open("form.pdf");
  await field().fill("Ada");
  // Filling in alone has left the file as it was, byte for byte.
  expect(Buffer.compare(read("form.pdf"), form)).toBe(0);
  await page.goBack();
  await field().waitFor({ state: "detached" });
  await notice("Saved successfully").waitFor();
  // The list has heard of it too.
  await expect.poll(() => rows().first().textContent()).toBe("form.pdf");
  expect(readName("form.pdf")).toBe("Ada");
  // The old bytes are still the beginning of the file: a change is appended and rewrites nothing
  // before it.
  expect(Buffer.compare(read("form.pdf").subarray(0, form.length), form)).toBe(0);
});

test("writes also what is typed while it writes, and asks before it leaves what it can't", async () => {
  await open("form.pdf");
  await field().fill("Ada L");
  // Counts only PUT requests. The first two belong to the first visit: one carries "Ada L", and
  // the other what is typed while that one is under way. The later ones are refused.
  let writes = 0;
  await page.route("**/files?*", async (route) => {
    if (route.request().method() !== "PUT") return route.continue();
    writes += 1;
    if (writes === 1) await field().fill("Ada Lovelace");
    // Who is impatient is asked once.
    if (writes === 3) await page.goBack();
    await (writes < 3 ? route.continue() : route.abort());
  });
  await page.goBack();
  await field().waitFor({ state: "detached" });
  expect(readName("form.pdf")).toBe("Ada Lovelace");

  await open("form.pdf");
  await field().fill("Ada");
  await page.goBack();
  // Write 3 is refused while the reader goes back a second time, and write 4 is refused too. The
  // click below needs a single Cancel button, so two questions would fail it.
  await expect.poll(() => writes).toBe(4);
  await button("Cancel").click();
  await field().fill("Ada again");
  await page.unroute("**/files?*");
  await page.goBack();
  await field().waitFor({ state: "detached" });
  expect(readName("form.pdf")).toBe("Ada again");
});

const edit = () => button("Edit PDF").click();
const showMenu = () => button("More").last().click();
const openPages = () => page.evaluate(() => stage.appRouter.pageCount);

const written = "**/files?*kept=*";
/**
 * Each entry has a name for the title, the request that is held back, and the step that leads to
 * that request.
 */
const ways: [string, string, () => Promise<unknown>][] = [
  ["back", written, () => page.goBack()],
  ["the editor", written, edit],
  [
    "the assistant",
    "**/assistant",
    async () => {
      // Listens before the clicks, so that the request can't slip by, and returns only once it is
      // under way.
      const asked = page.waitForRequest("**/assistant");
      await button("AI Assistant").last().click();
      await button("AI Summary").click();
      await asked;
    },
  ],
];

async function openNoted(): Promise<void> {
  const note = "<</Type/Annot/Subtype/Text/Rect[150 80 170 100]/Contents(Old)/F 28>>";
  const objects = [widget("/FT/Tx/T(Name)"), note];
  writeInto(application.storage, "noted.pdf", buildForm({ objects, widgets: [5, 6] }));
  // The file came into the storage after the page was opened, so the list has to be loaded again
  // to show it.
  await page.reload();
  await open("noted.pdf");
}

async function writeNote(): Promise<void> {
  await page.getByRole("button", { name: "Note: Old" }).dblclick();
  await page.locator("textarea").fill("New");
}

// The step that was asked for first is held back, and a note is begun meanwhile. When the answer
// comes, that step must not be carried out any more, as it would take the unsaved note away.
test.each(ways)("stays while a note is written, though %s was to come first", async (...way) => {
  const [, awaited, go] = way;
  await openNoted();
  await field().fill("Ada");
  const release = await holdBack(page, awaited);
  await go();
  await writeNote();
  // Set up before the release, or the answer could be there before anybody waits for it.
  const answered = page.waitForResponse(awaited);
  release();
  await answered;
  await notice("Saved successfully").waitFor();
  await button("Save").click();
  await page.getByRole("button", { name: "Note: New" }).waitFor();
  // The list and the reader: nothing was closed, and no editor or other page was opened on top.
  expect(await openPages()).toBe(2);
});

test("who taps a notification while they write a note is asked whether to give that up", async () => {
  await openNoted();
  await writeNote();
  // The void keeps evaluate from waiting for the result, which may depend on the answer to the
  // question that the test has yet to give.
  const follow = () => page.evaluate(() => void stage.handleTapActionOnNotification("openRecent"));
  await follow();
  const question = page.getByRole("dialog", { name: "Exit and discard the changes?" });
  await question.getByRole("button", { name: "Cancel" }).click();
  await button("Save").click();
  await page.getByRole("button", { name: "Note: New" }).dblclick();
  await page.keyboard.type("er");
  await follow();
  await button("Discard").click();
  await page.getByRole("heading", { name: "Recent" }).waitFor();
  const { annotations } = new PdfDocument({ inputBytes: read("noted.pdf") }).pages.at(0);
  // The saved "New" is in the file, and the "er" that was typed after it and given up is not.
  expect(annotations.atPlace(1)?.text).toBe("New");

  // Now nothing else is to be written.
  await open("noted.pdf");
  const note = page.getByRole("button", { name: "Note: New" });
  await note.dblclick();
  await page.keyboard.type("er");
  await follow();
  await button("Discard").click();
  await note.waitFor({ state: "detached" });
});

test("does what was asked for last while it wrote, and once", async () => {
  await open("form.pdf");
  await field().fill("Ada");
  // Three wishes come while the write is held back: back, then the menu twice. Only the menu may
  // follow, so the reader stays open, and a second menu would give waitFor two Rename buttons and
  // make it fail.
  let release = await holdBack(page, written);
  await page.goBack();
  await showMenu();
  await showMenu();
  release();
  await button("Rename").waitFor();
  expect(await openPages()).toBe(2);
  await page.goBack();

  await field().fill("Ada L");
  // The other way round, back comes last and wins over the editor, which leaves only the list.
  release = await holdBack(page, written);
  await edit();
  await page.goBack();
  release();
  await expect.poll(openPages).toBe(1);
});

test("takes nothing for a document that is still moving out of sight", async () => {
  await open("form.pdf");
  // A handle stays with this very element, while a locator would look for it anew after the page
  // was left.
  const left = await field().elementHandle();
  // It has gone only when time goes on.
  await page.clock.pauseAt(Date.now() + 60_000);
  // Only starts the move. As time stands still, the field remains where it can be clicked.
  await page.evaluate(() => stage.appRouter.pop());
  const { x, y } = (await left.boundingBox())!;
  await page.mouse.click(x + 5, y + 5);
  expect(await page.evaluate(() => document.activeElement!.matches("input"))).toBe(false);
});

test("knows the file again by what is in it", async () => {
  await open("form.pdf");
  await field().fill("Ada L");
  // It is written, but the answer is lost.
  await page.route("**/files?*", async (route) => {
    if (route.request().method() !== "PUT") return route.continue();
    // Passes the request on, so the server does write the file; the abort after it makes the page
    // believe that it failed.
    await route.fetch();
    await route.abort();
  });
  await page.goBack();
  await notice("no longer running").waitFor();
  await page.unroute("**/files?*");

  await button("Cancel").click();
  await button("More").last().click();
  await button("Rename").click();
  await page.getByRole("dialog").getByRole("textbox").fill("renamed");
  await page.keyboard.press("Enter");
  // The new name has to be in force before the file is touched on disk under it.
  await expect.poll(() => page.getByRole("dialog").count()).toBe(0);
  // With another time on the renamed file and a new file under the old name, neither date nor name
  // tells any more which file is the right one. Only the content does.
  utimesSync(join(application.storage, "renamed.pdf"), 1e9, 1e9);
  writeInto(application.storage, "form.pdf", form);
  await field().fill("Ada Lovelace");
  await page.goBack();
  await field().waitFor({ state: "detached" });
  expect(readName("renamed.pdf")).toBe("Ada Lovelace");
  expect(Buffer.compare(read("form.pdf"), form)).toBe(0);
});

test("writes when the page is hidden, and keeps the protection", async () => {
  await open("locked.pdf");
  await page.getByRole("dialog").getByRole("textbox").fill("secret");
  await button("Confirm").click();
  await field().fill("Grace");
  await page.evaluate(() => {
    // The property on the document itself hides the browser's own one. It is configurable so that
    // it can be deleted afterwards, and listeners run within dispatchEvent, so they still see it.
    Object.defineProperty(document, "hidden", { value: true, configurable: true });
    document.dispatchEvent(new Event("visibilitychange"));
    Reflect.deleteProperty(document, "hidden");
  });
  await expect.poll(() => readName("locked.pdf", "secret")).toBe("Grace");
  expect(() => readName("locked.pdf")).toThrow("encrypted");
  await page.goBack();
  await field().waitFor({ state: "detached" });
  await expect.poll(() => rows().first().textContent()).toBe("locked.pdf");
});

test("shows what others wrote when people return to the page", async () => {
  const document = new PdfDocument({ inputBytes: form });
  await open("form.pdf");
  await field().waitFor();
  (document.form.fields.at(0) as PdfTextBoxField).text = "By others";
  writeInto(application.storage, "form.pdf", document.saveSync());
  // The page isn't hidden here, so the same event means that somebody has come back.
  await page.evaluate(() => window.document.dispatchEvent(new Event("visibilitychange")));
  await expect.poll(() => field().inputValue()).toBe("By others");
  await field().fill("Ada");
  await page.goBack();
  await field().waitFor({ state: "detached" });
  // The next write goes into the same file, on top of what the others wrote.
  expect(readName("form.pdf")).toBe("Ada");
});

test("goes on as a new file when others changed this one or took it away", async () => {
  for (const [file, password] of [["form.pdf"], ["locked.pdf", "secret"]]) {
    // "form.pdf" becomes "form (1).pdf", the name that the app has to choose for the new file.
    const copy = file.replace(".", " (1).");
    await open(file);
    if (password) {
      await page.getByRole("dialog").getByRole("textbox").fill(password);
      await button("Confirm").click();
    }
    await field().fill("Mary");
    // A comment line at the end changes the file but leaves it a readable PDF.
    appendFileSync(join(application.storage, file), "\n% by somebody else\n");
    const changed = read(file);
    // What the menu offers is done to the new file.
    await button("More").last().click();
    await notice(copy).waitFor();
    await page.getByRole("dialog").getByText(copy).waitFor();
    expect(readName(copy, password)).toBe("Mary");
    await page.goBack();

    await field().fill("Mary S");
    await page.evaluate(() => window.document.dispatchEvent(new Event("visibilitychange")));
    // The new file is gone as well, so the last write can't build on it and has to bring back the
    // whole document under the same name.
    rmSync(join(application.storage, copy));
    await page.goBack();
    await field().waitFor({ state: "detached" });
    expect(readName(copy, password)).toBe("Mary S");
    expect(read(file)).toEqual(changed);
    await expect.poll(() => rows().first().textContent()).toBe(copy);
  }
  // One new file for each of the two documents, and none with a higher number.
  expect(readdirSync(application.storage).filter((name) => name.includes("("))).toHaveLength(2);
});

test("writes now and then while somebody goes on", async () => {
  await open("form.pdf");
  await field().fill("Ada L");
  let writes = 0;
  let isAway = false;
  // Every write that gets through types another "!" before it goes on, so there is always
  // something left to write. The first brings "Ada L" to the file, the second "Ada L!".
  await page.route("**/files?*", async (route) => {
    if (route.request().method() !== "PUT") return route.continue();
    writes += 1;
    if (isAway) return route.abort();
    await field().press("End");
    await page.keyboard.type("!");
    await route.continue();
  });
  await page.clock.runFor(60_000);
  await expect.poll(() => readName("form.pdf")).toBe("Ada L");
  // What was typed meanwhile can wait for the next minute.
  await page.waitForTimeout(500);
  expect(writes).toBe(1);
  await page.clock.runFor(60_000);
  await expect.poll(() => readName("form.pdf")).toBe("Ada L!");

  // That it can't is said once.
  isAway = true;
  await page.clock.runFor(60_000);
  await notice("no longer running").waitFor();
  await page.clock.runFor(60_000);
  // Writes 3 and 4 are both refused, a minute apart. Only the first of them brings the notice,
  // which has gone again by the second.
  await expect.poll(() => writes).toBe(4);
  await page.clock.runFor(500);
  expect(await notice("no longer running").count()).toBe(0);
  await page.unroute("**/files?*");
  await field().fill("Ada L");
  await page.goBack();
  await field().waitFor({ state: "detached" });
});

test("makes no new file every minute for a program that changes each of them", async () => {
  const copies = () => readdirSync(application.storage).filter((name) => name.startsWith("form"));
  await open("form.pdf");
  // One file becomes two and then three, but the third minute adds none although all of them were
  // changed again. Only leaving the document makes the fourth.
  for (const count of [2, 3, 3]) {
    // The number of files differs from the text in the field, so that each round has something to
    // write.
    await field().fill(`${copies().length}`);
    for (const name of copies()) appendFileSync(join(application.storage, name), "\n% changed\n");
    await page.clock.runFor(60_000);
    // In the last round the count is right from the start, so a surplus file needs time to show up
    // before it is checked.
    await page.waitForTimeout(500);
    await expect.poll(() => copies().length).toBe(count);
  }
  await page.goBack();
  await field().waitFor({ state: "detached" });
  expect(copies()).toHaveLength(4);
});

test("asks before the tab is closed or loaded anew over what isn't written", async () => {
  await open("form.pdf");
  // Browsers ask only those who have done something on the page.
  await field().click();
  await page.keyboard.type("Joan");
  const asked = page.waitForEvent("dialog");
  // Not awaited yet, as the reload hangs until the question is answered. Dismissing that keeps the
  // page, so the reload runs into its timeout and gives "stayed".
  const reload = page.reload({ timeout: 1000 }).catch(() => "stayed");
  await (await asked).dismiss();
  expect(await reload).toBe("stayed");
  expect(await field().inputValue()).toBe("Joan");
});
