import { fileURLToPath } from "node:url";
import type { BrowserContextOptions, Page } from "playwright-core";
import { servePage } from "../../../tools/testing/serve-page.ts";
import type {} from "./stage/stage.ts";

export interface Application {
  /** The folder that plays the phone's storage. */
  readonly storage: string;
  /** The folder with the settings, which are in one named after the storage. */
  readonly settings: string;
  /** Opens the application in a browser of its own and waits for the shell. */
  open(options?: BrowserContextOptions): Promise<Page>;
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
  return {
    storage: phone.storage,
    settings: phone.settings,
    async open(options) {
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
      await page.getByRole("navigation").waitFor();
      return page;
    },
    restart: phone.restart,
    close: end,
  };
}
