import { fileURLToPath } from "node:url";
import { chromium, type Page } from "playwright-core";
import { build } from "vite";
import { type Phone, startPhone } from "../../../tools/testing/phone.ts";

export interface TestPage {
  readonly phone: Phone;
  /** A tab that has not been anywhere yet. */
  readonly page: Page;
  close(): Promise<void>;
}

/** Builds the page that shows the platform to tests, and serves it. */
export async function startTestPage(): Promise<TestPage> {
  const phone = await startPhone();
  await build({
    root: fileURLToPath(new URL("page", import.meta.url)),
    configFile: false,
    build: { outDir: phone.application, target: "es2023" },
    logLevel: "error",
  });
  const browser = await chromium.launch({ executablePath: process.env.PAPERLON_CHROMIUM! });
  return {
    phone,
    page: await browser.newPage(),
    async close() {
      await browser.close();
      await phone.end();
    },
  };
}
