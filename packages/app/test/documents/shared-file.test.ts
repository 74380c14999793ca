/*
 * Hands the application documents as another application would, and checks on disk where the
 * changes end up. launchWith passes a name, a time and bytes. When name and time fit a file in the
 * storage, that file itself is edited, and otherwise a copy that is saved to Download. The tests
 * share one application and one storage, so files written by one test are still there for those
 * after it.
 */
import { readdirSync, readFileSync, statSync } from "node:fs";
import { join } from "node:path";
import { PdfDocument, type PdfTextBoxField } from "@paperlon/engine";
import type { Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { buildForm, widget } from "../../../../tools/testing/build-form.ts";
import { writeInto } from "../../../../tools/testing/files.ts";
import { makePng } from "../../../../tools/testing/make-png.ts";
import { type Application, launchWith, startApplication } from "../application.ts";

let application: Application;

const form = buildForm({ objects: [widget("/FT/Tx/T(Name)")] });

beforeAll(async () => {
  application = await startApplication();
});
afterAll(() => application.close());

/**
 * The bytes are spread into a plain array of numbers so that they can be passed on to the browser.
 */
async function openWith(name: string, lastModified: number, bytes = form): Promise<Page> {
  const page = await application.open();
  await launchWith(page, { name, lastModified, bytes: [...bytes] });
  return page;
}

/** Fills the form in, and goes back to the shell. */
async function fillIn(page: Page, text: string): Promise<void> {
  await page.getByRole("textbox", { name: "Name" }).fill(text);
  await page.getByRole("button", { name: "Back" }).click();
  // The tests read the file right after this, so the change has to be on disk by the time the
  // shell appears.
  await page.getByRole("navigation").waitFor();
}

/**
 * Reads the first form field from disk with the engine, independently of what the screen shows.
 */
function readName(path: string, password?: string): string {
  const inputBytes = readFileSync(join(application.storage, path));
  const document = new PdfDocument({ inputBytes, password });
  return (document.form.fields.at(0) as PdfTextBoxField).text;
}

test("a document of the phone is opened itself, and any other one as a copy", async () => {
  const place = writeInto(application.storage, "Forms/Lease.pdf", form);
  const { mtimeMs } = statSync(place);
  // A file time can have fractions of a millisecond, while lastModified is a whole number, so it
  // is rounded down.
  await fillIn(await openWith("Lease.pdf", Math.floor(mtimeMs)), "Ada");
  expect(readName("Forms/Lease.pdf")).toBe("Ada");

  // Name and bytes are the same as before and the time alone differs, which is enough to make it a
  // document from outside.
  const page = await openWith("Lease.pdf", 1e12);
  await fillIn(page, "Grace");
  // The phone's own file keeps the first text, and the second goes to the copy.
  expect(readName("Forms/Lease.pdf")).toBe("Ada");
  expect(readName("Download/Lease.pdf")).toBe("Grace");
  // Looks for working copies below the settings folder. They may go a little after the shell
  // appears, hence the polling.
  const left = () =>
    readdirSync(application.settings, { recursive: true, encoding: "utf8" }).filter((path) =>
      path.endsWith("Lease.pdf"),
    );
  await expect.poll(left).toEqual([]);

  // Loaded anew, the window is one like any other. The browser's history has to rest before.
  await expect.poll(() => page.evaluate(() => history.state?.depth ?? 0)).toBe(0);
  await page.reload();
  await page.getByRole("navigation").waitFor();
});

test("a document from outside goes to Download with its new name, and can't be deleted", async () => {
  const locked = new PdfDocument({ inputBytes: form });
  locked.security.lock("secret");
  // The bytes are encrypted, so the document asks for its password before the form can be seen.
  const page = await openWith("Flat.pdf", 1e12, locked.saveSync());
  const button = (name: string | RegExp) => page.getByRole("button", { name, exact: true });
  await page.getByRole("textbox", { name: "Password" }).fill("secret");
  await button("Confirm").click();
  await page.getByRole("textbox", { name: "Name" }).waitFor();
  await button("More").last().click();
  await button("Rename").waitFor();
  // Rename is visible by now, so the menu is open and a count of zero means that these entries are
  // really missing.
  expect(await button(/Delete from Device|Bookmark, Flat/).count()).toBe(0);
  await button("Rename").click();
  await page.getByRole("textbox", { name: "File name" }).fill("Home");
  await button("Save").click();
  // Saving the new name is what puts the document into Download.
  await page.getByRole("status").getByText("Download/Home.pdf").waitFor();

  await page.getByRole("main", { name: "Home.pdf" }).waitFor();
  await button("More").last().click();
  // Under its new name it is a file of the storage, so the menu now offers the bookmark that was
  // missing before.
  await button("Bookmark, Home.pdf").waitFor();
  await button("Unlock PDF").waitFor();
  // This closes the menu. The Back button in fillIn then leaves the document.
  await page.goBack();
  await fillIn(page, "Mary");
  // The copy is still locked with the same password after the change.
  expect(readName("Download/Home.pdf", "secret")).toBe("Mary");
  // Later changes are written over Home.pdf. A second save as a new file would have got this
  // numbered name.
  expect(readdirSync(join(application.storage, "Download"))).not.toContain("Home (1).pdf");
});

test("a picture is shown, and what has gone since is named", async () => {
  const page = await application.open();
  const picture = [...makePng({ width: 1, height: 1, bitDepth: 8, colorType: 0, samples: [0] })];
  // The ending in capitals has to be recognised as a picture too.
  await launchWith(page, { name: "Lake.PNG", lastModified: 1e12, bytes: picture });
  await page.getByRole("main", { name: "Lake.PNG" }).getByRole("img").waitFor();
  await page.getByRole("button", { name: "Back" }).click();
  await page.getByRole("navigation").waitFor();

  const other = await application.open();
  // Without bytes there is nothing to open. The message names the document, and the shell is shown
  // in its place.
  await launchWith(other, { name: "Gone.pdf", lastModified: 1e12 });
  await other.getByRole("status").getByText("Gone.pdf").waitFor();
  await other.getByRole("navigation").waitFor();
});

test("there is one shell when a tool has led there from a document from outside", async () => {
  writeInto(application.storage, "Rent.pdf", form);
  const page = await openWith("Lease.pdf", 1e12);
  await page.getByRole("textbox", { name: "Name" }).waitFor();
  // The window began with the document and not with the shell, so going home has to put a shell
  // there.
  await page.evaluate(() => stage.appRouter.goHome());
  await page.getByRole("tabpanel", { name: "All" }).getByText("Rent.pdf").click();
  const screen = page.getByRole("main", { name: "Rent.pdf" });
  await screen.getByRole("button", { name: "Back" }).click();
  await screen.waitFor({ state: "detached" });
  // Rent.pdf has been closed again, so one page is left, and a second shell below it would make
  // two.
  expect(await page.evaluate(() => stage.appRouter.pageCount)).toBe(1);
});
