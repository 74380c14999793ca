import { fileURLToPath } from "node:url";
import { type Browser, chromium } from "playwright-core";
import { build, type InlineConfig } from "vite";
import { type Phone, startPhone } from "./phone.ts";

export interface ServedPage {
  readonly phone: Phone;
  readonly browser: Browser;
  end(): Promise<void>;
}

/** Builds the page in a folder, and has a phone of its own serve it to a browser. */
export async function servePage(folder: URL, config: InlineConfig = {}): Promise<ServedPage> {
  const phone = await startPhone();
  await build({
    configFile: false,
    ...config,
    root: fileURLToPath(folder),
    build: { outDir: phone.application, target: "es2023" },
    logLevel: "error",
  });
  const browser = await chromium.launch({ executablePath: process.env.PAPERLON_CHROMIUM! });
  return {
    phone,
    browser,
    async end() {
      await browser.close();
      await phone.end();
    },
  };
}
