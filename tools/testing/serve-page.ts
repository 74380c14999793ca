import { createHash } from "node:crypto";
import { cpSync, existsSync, mkdirSync, readFileSync, renameSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { fileURLToPath } from "node:url";
import { type Browser, chromium } from "playwright-core";
import { build, type InlineConfig } from "vite";
import { inject, vi } from "vitest";
import { type Phone, startPhone } from "./phone.ts";
import type {} from "./run-folder.ts";

export interface ServedPage {
  readonly phone: Phone;
  readonly browser: Browser;
  end(): Promise<void>;
}

/** Has a phone of its own serve the page in a folder to a browser. */
export async function servePage(folder: URL, config: InlineConfig = {}): Promise<ServedPage> {
  const built = await buildPage(fileURLToPath(folder), config);
  const phone = await startPhone();
  cpSync(built, phone.application, { recursive: true });
  const browser = await chromium.launch({
    executablePath: process.env.PAPERLON_CHROMIUM!,
    // Browsers on phones load a page anew that is pulled down.
    args: ["--pull-to-refresh=1"],
  });
  return {
    phone,
    browser,
    async end() {
      await browser.close();
      await phone.end();
    },
  };
}

/** Builds a page once for the whole run. Test files that want it meanwhile wait for the first one. */
async function buildPage(root: string, config: InlineConfig): Promise<string> {
  const name = createHash("sha256").update(`${root}\0${config.mode}`).digest("hex");
  const outDir = join(inject("runFolder"), name);
  /** Says what went wrong, if anything, and is there once the build is over. */
  const report = `${outDir}.txt`;
  if (mkdirSync(outDir, { recursive: true })) {
    const options = { outDir, target: "es2023" };
    const failure = await build({
      configFile: false,
      ...config,
      root,
      build: options,
      logLevel: "error",
    }).then(() => "", String);
    writeFileSync(`${report}.new`, failure);
    renameSync(`${report}.new`, report);
  }
  await vi.waitUntil(() => existsSync(report), { timeout: 120_000 });
  const failure = readFileSync(report, "utf8");
  if (failure) throw new Error(failure);
  return outDir;
}
