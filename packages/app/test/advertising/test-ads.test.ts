import type { Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { makePdf, writeInto } from "../../../../tools/testing/files.ts";
import { type Application, startApplication } from "../application.ts";

let application: Application;

beforeAll(async () => {
  application = await startApplication("dev");
  writeInto(application.storage, "Report.pdf", makePdf(["One"]));
});
afterAll(() => application.close());

/** Opens the application, and gives the consent that it asks for. */
async function open(): Promise<Page> {
  const page = await application.open();
  await page.getByRole("button", { name: "Agree" }).click();
  return page;
}

const fullScreenAd = (page: Page) => page.locator("dialog").getByText("Test ad");

test("back closes an advertisement, and the document that it came before opens once", async () => {
  const page = await open();
  await page.getByText("Test ad").waitFor();
  await page
    .getByRole("button", { name: /^Report/ })
    .first()
    .click();
  await fullScreenAd(page).waitFor();
  await page.goBack();
  await page.getByRole("main", { name: "Report.pdf" }).waitFor();
  expect(await page.getByRole("main", { name: "Report.pdf" }).count()).toBe(1);
  expect(await fullScreenAd(page).count()).toBe(0);
});

test("an advertisement greets whoever returns, and leaves what is open as it was", async () => {
  const page = await open();
  await page.getByText("Test ad").waitFor();
  await page.getByRole("button", { name: "Sort by" }).click();
  const sheet = page.getByRole("dialog").filter({ hasText: "(A-Z)" });
  await sheet.waitFor();
  await page.evaluate(async () => {
    for (const hidden of [true, false]) {
      Object.defineProperty(document, "hidden", { value: hidden, configurable: true });
      document.dispatchEvent(new Event("visibilitychange"));
    }
  });
  await fullScreenAd(page).click();
  await page.getByRole("button", { name: "Close" }).click();
  await sheet.getByText("(A-Z)").click();
  await sheet.getByRole("button", { name: "Save" }).click();
  await sheet.waitFor({ state: "detached" });
});
