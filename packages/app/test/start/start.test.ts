import type { Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { type Application, startApplication } from "../application.ts";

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

test("without its settings the application starts with the defaults", async () => {
  await page.route("**/settings", (route) => route.abort());
  await page.reload();
  await page.getByRole("navigation").waitFor();
});

test("where nothing helps, a page says what is wrong", async () => {
  await page.addInitScript(
    "Intl.PluralRules = function () { throw new Error('No plurals here'); }",
  );
  await page.reload();
  await page.getByText("No plurals here").waitFor();
});
