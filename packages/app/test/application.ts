import { readdirSync, rmSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { fileURLToPath } from "node:url";
import type { BrowserContextOptions, Page } from "playwright-core";
import { servePage } from "../../../tools/testing/serve-page.ts";
import type {} from "./stage/stage.ts";

export interface Application {
  /** The folder that plays the phone's storage. */
  readonly storage: string;
  /** The folder with the settings, and one in it for those that belong to the storage. */
  readonly settings: string;
  /** The file with some of the latter, once it was written. */
  findSettings(name: "preferences" | "snapshots"): string;
  /** Opens the application in a browser of its own, for somebody who knows it, and waits for the shell. */
  open(options?: BrowserContextOptions): Promise<Page>;
  /** The same for somebody who has never used it, and waits for what greets them. */
  openNew(options?: BrowserContextOptions): Promise<Page>;
  /** Stops and starts what serves the application, as after a restart of the machine. */
  restart(): Promise<void>;
  close(): Promise<void>;
}

/** Builds the application in a flavour, and serves it with an empty folder of documents. */
export async function startApplication(flavor = "prod"): Promise<Application> {
  const { phone, browser, end } = await servePage(new URL("stage", import.meta.url), {
    mode: flavor,
    publicDir: fileURLToPath(new URL("../public", import.meta.url)),
    configFile: fileURLToPath(new URL("../vite.config.ts", import.meta.url)),
  });
  const { storage, settings } = phone;
  writeFileSync(join(settings, "common.json"), JSON.stringify({ isFirstUseApp: false }));
  const open = async (options?: BrowserContextOptions) => {
    const viewport = { width: 360, height: 800 };
    const context = await browser.newContext({
      viewport,
      // Who allows them is asked nothing.
      permissions: ["notifications"],
      // What moves takes no taps, and how long it moves depends on the machine.
      reducedMotion: "reduce",
      ...options,
    });
    const page = await context.newPage();
    await page.goto(phone.host.address);
    restBeforeLeaving(page);
    return page;
  };
  return {
    storage,
    settings,
    findSettings(name) {
      // It is named after a digest of the storage's path.
      const own = readdirSync(settings).find((entry) => /^[0-9a-f]{16}$/.test(entry))!;
      return join(settings, own, `${name}.json`);
    },
    async open(options) {
      const page = await open(options);
      await page.getByRole("navigation").waitFor();
      return page;
    },
    async openNew(options) {
      // What earlier pages still write would make somebody who has used it before.
      await Promise.all(browser.contexts().map((context) => context.close()));
      await phone.restart();
      for (const file of readdirSync(settings, { recursive: true, encoding: "utf8" })) {
        if (file.endsWith(".json")) rmSync(join(settings, file));
      }
      const page = await open(options);
      await page.getByRole("button").first().waitFor();
      return page;
    },
    restart: phone.restart,
    close: end,
  };
}

/**
 * The page may take a step of its own in its history just when a test loads it anew, which keeps it from
 * coming, or goes back. That leads nowhere then, since a test looks up the entry before it goes there. The
 * browser's own button does both at once.
 */
function restBeforeLeaving(page: Page): void {
  const { goto, goBack, reload } = page;
  const rest = () => page.evaluate(() => stage.appRouter.rest());
  page.goto = async (...address) => {
    await rest();
    return goto.apply(page, address);
  };
  page.goBack = async (...options) => {
    await rest();
    return goBack.apply(page, options);
  };
  page.reload = async (...options) => {
    await rest();
    return reload.apply(page, options);
  };
}

/** Whether the browser asks once more for a script that it could not load. Chromium 150 and older ones never do. */
export function loadsAgain(page: Page): boolean {
  return Number.parseInt(page.context().browser()!.version(), 10) > 150;
}

/**
 * Has what the page asks for wait until the returned function is called, and then come, or fail. The page
 * may hear of that later than of a key that is pressed next.
 */
export async function holdBack(
  page: Page,
  address: string,
  end: "continue" | "abort" = "continue",
): Promise<() => void> {
  let release = () => {};
  const released = new Promise<void>((resolve) => {
    release = resolve;
  });
  await page.route(address, async (route) => {
    await released;
    await route[end]();
  });
  return release;
}

/** Loads the page as the system does that opens a file with the installed application. Without bytes it has gone. */
export async function launchWith(
  page: Page,
  file: { name: string; lastModified: number; bytes?: number[] },
): Promise<void> {
  await page.addInitScript(({ name, lastModified, bytes }) => {
    const getFile = async () => {
      if (!bytes) throw new DOMException("It has gone", "NotFoundError");
      return new File([new Uint8Array(bytes)], name, { lastModified });
    };
    const launch = { files: [{ name, getFile }] };
    const launchQueue = { setConsumer: (take: (given: typeof launch) => void) => take(launch) };
    Object.defineProperty(globalThis, "launchQueue", { value: launchQueue });
  }, file);
  await page.goto(`${new URL(page.url()).origin}/?file`);
}
