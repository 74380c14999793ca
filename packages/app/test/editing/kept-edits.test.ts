/*
 * Follows unsaved edits of two password-protected files through hidden, reopened and closed tabs.
 * While a page is hidden the application keeps a copy among its settings, which countKept counts
 * on disk. Coming back or leaving on purpose removes the copy; closing the hidden page leaves it,
 * and the next start turns it into a file in Download. The steps build on each other, so their
 * order matters.
 */
import { readdirSync, readFileSync } from "node:fs";
import { join } from "node:path";
import type { Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { makePdf, writeInto } from "../../../../tools/testing/files.ts";
import { RenderedFile } from "../../../../tools/testing/renderer.ts";
import { type Application, startApplication } from "../application.ts";

let application: Application;

beforeAll(async () => {
  application = await startApplication();
});
afterAll(() => application.close());

const button = (page: Page, name: string) => page.getByRole("button", { name, exact: true });
const read = (name: string) => readFileSync(join(application.storage, name));

async function edit(page: Page, name: string): Promise<void> {
  await page.getByRole("tabpanel", { name: "All" }).getByText(name).click();
  await page.getByRole("textbox", { name: "Password" }).fill("secret");
  await button(page, "Confirm").click();
  await page.getByText("1/1", { exact: true }).waitFor();
  await button(page, "Edit PDF").click();
  await button(page, "Add").click();
}

/**
 * The text box stays open with its text not yet entered, and that is the state in which the page
 * is then hidden.
 */
async function type(page: Page, text: string): Promise<void> {
  await button(page, "Add text").click();
  await page.getByRole("textbox", { name: "Add text" }).fill(text);
}

/** Goes to another tab, or returns. */
async function turn(page: Page, hidden: boolean): Promise<void> {
  await page.evaluate((value) => {
    Object.defineProperty(document, "hidden", { value, configurable: true });
    document.dispatchEvent(new Event("visibilitychange"));
    // A page that is hidden is told nothing more when it is closed.
    const ignore = (event: Event) => event.isTrusted && event.stopImmediatePropagation();
    // Capturing listeners on the window run before those on the document, so the browser's own
    // event stops here. The one dispatched above has isTrusted false and has already had its turn.
    addEventListener("visibilitychange", ignore, true);
  }, hidden);
}

/** The host is down when the page asks it next about what it keeps. */
async function miss(page: Page): Promise<void> {
  // Only the first matching request fails, so the copy has to be made or removed by another
  // attempt.
  await page.route(/document_/, (route) => route.abort(), { times: 1 });
}

function countKept(): number {
  const own = readdirSync(application.settings, { recursive: true, encoding: "utf8" });
  return own.filter((name) => /document_.*\.pdf$/.test(name)).length;
}

test("edits are stored as a new document when the browser has ended their hidden page, and only then", async () => {
  const deed = makePdf(["A deed"], "secret");
  // As long as file systems take.
  const draft = `${"draft".padEnd(251, "t")}.pdf`;
  // The 251 characters and `.pdf` make 255, which leaves no room for adding anything to the name.
  for (const name of ["deed.pdf", draft]) writeInto(application.storage, name, deed);
  const page = await application.open();
  const context = page.context();
  const start = async () => {
    const other = await context.newPage();
    await other.goto(page.url());
    await other.getByText(draft).first().waitFor();
    return other;
  };
  await edit(page, "deed.pdf");
  await type(page, "5");
  await miss(page);
  await turn(page, true);
  await expect.poll(countKept).toBe(1);

  const other = await start();
  await edit(other, draft);
  await type(other, "Given up");
  await turn(other, true);
  await expect.poll(countKept).toBe(2);
  const asked = other.waitForEvent("dialog");
  await other.close({ runBeforeUnload: true });
  await (await asked).accept();
  // The copy that is left belongs to deed.pdf.
  await expect.poll(countKept).toBe(1);

  await miss(page);
  await turn(page, false);
  await expect.poll(countKept).toBe(0);
  await page.keyboard.type(" June");
  await page.keyboard.press("Enter");
  // The whole text is one step.
  await button(page, "Undo").click();
  await button(page, "Save").waitFor({ state: "hidden" });
  await button(page, "Redo").click();
  await type(page, "Ada");
  await turn(page, true);
  await expect.poll(countKept).toBe(1);
  // Unlike the close above, this one skips the beforeunload question, so the page has no say in
  // its end.
  await page.close();

  const last = await start();
  await last.getByText(/^Saved successfully: .*Download\/deed\.pdf/).waitFor();
  const locked = last.getByRole("tabpanel", { name: "All" }).getByText("Password");
  // Both originals and the new file are locked.
  await expect.poll(() => locked.count()).toBe(3);
  expect(readdirSync(join(application.storage, "Download"))).toEqual(["deed.pdf"]);
  const text = new RenderedFile(read("Download/deed.pdf"), "secret").text(0);
  for (const part of ["A deed", "5 June", "Ada"]) expect(text).toContain(part);
  expect(() => new RenderedFile(read("Download/deed.pdf"))).toThrow("code 4");
  // The original keeps its bytes; the edits are only in the new file.
  expect(read("deed.pdf").equals(deed)).toBe(true);
});
