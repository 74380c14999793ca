import { writeFileSync } from "node:fs";
import { join } from "node:path";
import { afterAll, beforeAll, expect, it } from "vitest";
import type { Platform } from "./page/main.ts";
import { startTestPage, type TestPage } from "./test-page.ts";

declare const platform: Platform;

let open: TestPage;

beforeAll(async () => {
  open = await startTestPage();
  writeFileSync(join(open.phone.storage, "a.pdf"), "document");
});
afterAll(() => open.end());

it("serves the page, its workers and its other tabs after one visit to the printed address", async () => {
  const { page, phone } = open;
  const { origin } = new URL(phone.host.address);
  await page.goto(phone.host.address);
  await page.evaluate(() => platform.settings.load());
  expect(page.url()).toBe(`${origin}/`);
  expect(await page.evaluate(() => document.cookie)).toBe("");
  const length = await page.evaluate(() =>
    platform.worker.call("measure", "/storage/emulated/0/a.pdf"),
  );
  expect(length).toBe("document".length);

  const other = await page.context().newPage();
  await other.goto(origin);
  await other.evaluate(() => platform.settings.load());
  await page.evaluate(() => platform.settings.set("language", "de"));
  await other.waitForFunction(() => platform.settings.get("language") === "de");
});
