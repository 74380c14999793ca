import { utimesSync } from "node:fs";
import type { Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { makePdf, writeInto } from "../../../../tools/testing/files.ts";
import { type Application, startApplication } from "../application.ts";

let application: Application;
let page: Page;

/** Stands for the notifications, which no test can tap. */
function replaceNotifications(): void {
  const shown: EventTarget[] = [];
  class Notification extends EventTarget {
    static readonly permission = "granted";
    readonly text: string;

    constructor(title: string, { body }: NotificationOptions) {
      super();
      this.text = `${title} ${body}`;
      shown.push(this);
    }

    close(): void {}
  }
  // `shown` becomes global as well, because the helpers below read it through expressions that run
  // in the page.
  Object.assign(globalThis, { Notification, shown });
}

beforeAll(async () => {
  application = await startApplication();
  write("Old.pdf");
  page = await application.open();
  // Such a script runs only when a document loads, so the reload is what puts the replacement in
  // place, ahead of the page's own code.
  await page.addInitScript(replaceNotifications);
  await page.clock.install();
  await page.reload();
  await page.getByText("Old.pdf").first().waitFor();
});
afterAll(() => application.close());

const write = (name: string) => writeInto(application.storage, name, makePdf([name]));
const button = (name: string) => page.getByRole("button", { name, exact: true });
const reader = (name: string) => page.getByRole("main", { name });
const texts = () => page.evaluate("shown.map(({ text }) => text)");
const tap = () => page.evaluate("shown.at(-1).dispatchEvent(new Event('click')); 0");
/**
 * `configurable` lets the property be defined a second time; without it, setting it back to false
 * would throw.
 */
const hide = (isHidden: boolean) =>
  page.evaluate(
    `Object.defineProperty(document, "hidden", { value: ${isHidden}, configurable: true })`,
  );

test("tells of new documents, once for each kind, while nobody sees the page", async () => {
  // Found while the page is visible, so it must not turn up among the notifications.
  write("Seen.pdf");
  await page.clock.runFor(60_000);
  await hide(true);
  // Two that are written at once can have the same time.
  utimesSync(write("Invoice.pdf"), 1, 1);
  write("Letter.pdf");
  writeInto(application.storage, "Budget.xlsx");
  writeInto(application.storage, "~$Budget.xlsx");
  await page.clock.runFor(60_000);
  // Of two new PDFs only the newer is named, Letter.pdf, since Invoice.pdf was dated back to 1970.
  // The spreadsheet is another kind and gets its own message, and the `~$` file gets none.
  await expect
    .poll(texts)
    .toEqual([
      "✨ You have a new PDF file! Letter.pdf",
      "✨ You have a new Excel spreadsheet! Budget.xlsx",
    ]);
  await page.clock.runFor(60_000);
  write("Contract.pdf");
  await page.clock.runFor(60_000);
  // Exactly one more than before: documents already announced aren't announced again.
  await expect.poll(async () => ((await texts()) as string[]).length).toBe(3);
  await hide(false);
});

test("opens it from there, after whatever is open was left as back leaves it", async () => {
  await button("Select").click();
  await page.getByRole("checkbox", { name: "Old.pdf" }).click();
  // The selection counts as something open, so the tap asks first, and "Cancel" must leave it as
  // it was.
  await tap();
  await page.getByRole("dialog").getByRole("button", { name: "Cancel" }).click();
  await button("Discard").waitFor({ state: "detached" });
  expect(await page.getByText("Selected: 1").isVisible()).toBe(true);

  // While the overlay is up, the tap is held back rather than dropped: a second later there is
  // still no question, and it comes once the overlay is gone.
  await page.evaluate(() => stage.LoadingOverlay.show());
  await tap();
  await page.clock.runFor(1000);
  expect(await button("Discard").count()).toBe(0);
  await page.evaluate(() => stage.LoadingOverlay.hide());
  await button("Discard").click();
  await reader("Contract.pdf").waitFor();
  // Back leads to the start screen, as the selection was given up before the document opened.
  await page.goBack();
  await reader("Contract.pdf").waitFor({ state: "detached" });
  expect(await page.getByRole("navigation").isVisible()).toBe(true);
});
