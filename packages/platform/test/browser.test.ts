import { writeFileSync } from "node:fs";
import { join } from "node:path";
import { fileURLToPath } from "node:url";
import type * as platform from "@paperlon/platform";
import { type Browser, chromium, type Page } from "playwright-core";
import { build } from "vite";
import { afterAll, beforeAll, expect, it } from "vitest";
import { type Phone, startPhone } from "../../../tools/testing/phone.ts";

declare const phone: Pick<typeof platform, "files" | "settings">;

const path = "/storage/emulated/0/a.pdf";
let host: Phone;
let browser: Browser;

beforeAll(async () => {
  host = await startPhone();
  writeFileSync(join(host.storage, "a.pdf"), "document");
  const source = (name: string) =>
    fileURLToPath(new URL(`../src/${name}/client.ts`, import.meta.url));
  writeFileSync(
    join(host.settings, "main.js"),
    `export { files } from ${JSON.stringify(source("files"))};
     export { settings } from ${JSON.stringify(source("preferences"))};`,
  );
  await build({
    configFile: false,
    root: host.settings,
    logLevel: "warn",
    build: {
      outDir: host.application,
      emptyOutDir: false,
      lib: { entry: "main.js", formats: ["es"], fileName: () => "phone.js" },
    },
  });
  writeFileSync(
    join(host.application, "worker.js"),
    `import { files } from "./phone.js";
     files.read(${JSON.stringify(path)}).then((bytes) => postMessage(bytes.length));`,
  );
  writeFileSync(
    join(host.application, "index.html"),
    '<script type="module" src="page.js"></script>',
  );
  writeFileSync(
    join(host.application, "page.js"),
    `globalThis.phone = await import("./phone.js");
     await phone.settings.load();
     document.title = "Ready";`,
  );
  browser = await chromium.launch({ executablePath: process.env.PAPERLON_CHROMIUM });
});

afterAll(async () => {
  await browser?.close();
  await host?.end();
});

async function openTab(address: string, tab: Promise<Page>): Promise<Page> {
  const page = await tab;
  await page.goto(address);
  await page.waitForFunction(() => document.title === "Ready");
  return page;
}

it("serves the page, its workers and its other tabs after one visit to the printed address", async () => {
  const context = await browser.newContext();
  const page = await openTab(host.host.address, context.newPage());
  const { origin } = new URL(host.host.address);
  expect(page.url()).toBe(`${origin}/`);
  expect(await page.evaluate(() => document.cookie)).toBe("");
  const length = await page.evaluate(
    () =>
      new Promise((resolve) => {
        const worker = new Worker("/worker.js", { type: "module" });
        worker.onmessage = ({ data }) => resolve(data);
      }),
  );
  expect(length).toBe("document".length);

  const other = await openTab(origin, context.newPage());
  await page.evaluate(() => phone.settings.set("language", "de"));
  await other.waitForFunction(() => phone.settings.get("language") === "de");
  await context.close();
});
