import { mkdir, mkdtemp, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { fileURLToPath } from "node:url";
import { startHost } from "@paperlon/platform/host";
import { type BrowserContextOptions, chromium, type Page } from "playwright-core";
import { build } from "vite";
import type {} from "./stage/stage.ts";

export interface Application {
  /** The folder that plays the phone's storage. */
  readonly storage: string;
  /** Opens the application in a browser of its own and waits for the shell. */
  open(options?: BrowserContextOptions): Promise<Page>;
  /** Stops and starts what serves the application, as after a restart of the machine. */
  restart(): Promise<void>;
  close(): Promise<void>;
}

/** Builds the application, and serves it with an empty folder of documents. */
export async function startApplication(): Promise<Application> {
  const folder = await mkdtemp(join(tmpdir(), "paperlon-application-"));
  const [application, storage, settings] = ["dist", "storage", "settings"].map((name) =>
    join(folder, name),
  ) as [string, string, string];
  await mkdir(storage);
  await build({
    root: fileURLToPath(new URL("stage", import.meta.url)),
    publicDir: fileURLToPath(new URL("../public", import.meta.url)),
    configFile: fileURLToPath(new URL("../vite.config.ts", import.meta.url)),
    build: { outDir: application },
    logLevel: "error",
  });
  const start = () => startHost({ storage, application, settings, port: 0 });
  let host = await start();
  const browser = await chromium.launch({ executablePath: process.env.PAPERLON_CHROMIUM! });
  return {
    storage,
    async open(options) {
      const page = await browser.newPage({ viewport: { width: 360, height: 800 }, ...options });
      await page.goto(host.address);
      await page.getByRole("navigation").waitFor();
      return page;
    },
    async restart() {
      await host.close();
      host = await start();
    },
    async close() {
      await browser.close();
      await host.close();
      await rm(folder, { recursive: true });
    },
  };
}
