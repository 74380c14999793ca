import { writeFile } from "node:fs/promises";
import { join } from "node:path";
import type { BrowserContextOptions, Page, PageScreenshotOptions } from "playwright-core";
import { fingersOn, type Touch } from "../../../tools/testing/fingers-on.ts";
import { flick } from "../../../tools/testing/flick.ts";
import type { Phone } from "../../../tools/testing/phone.ts";
import { type ServedPage, servePage } from "../../../tools/testing/serve-page.ts";
import type { ViewerPage } from "./page/main.tsx";

declare const page: ViewerPage;

/** A tab that fingers use. */
export interface PhoneTab {
  readonly tab: Page;
  readonly touch: Touch;
  readonly flick: (x: number, from: number, to: number) => Promise<void>;
}

export const width = 360;
export const height = 800;

/** Where the viewer finds the files of the phone's storage. */
export const storage = "/storage/emulated/0/";

/** Shows viewers to tests in tabs of a browser, each as large as a phone's screen. */
export class ViewerTabs {
  readonly phone: Phone;
  readonly #served: ServedPage;

  private constructor(served: ServedPage) {
    this.phone = served.phone;
    this.#served = served;
  }

  static async start(): Promise<ViewerTabs> {
    return new ViewerTabs(await servePage(new URL("page", import.meta.url)));
  }

  async open(options: BrowserContextOptions = {}): Promise<Page> {
    const context = await this.#served.browser.newContext({
      viewport: { width, height },
      ...options,
    });
    const tab = await context.newPage();
    await tab.goto(this.phone.host.address);
    return tab;
  }

  async openPhone(): Promise<PhoneTab> {
    const tab = await this.open({ hasTouch: true, isMobile: true, deviceScaleFactor: 1 });
    const input = await tab.context().newCDPSession(tab);
    return { tab, touch: fingersOn(input), flick: (x, from, to) => flick(input, x, from, to) };
  }

  /** Puts a file into the phone's storage and shows it. */
  async show(tab: Page, name: string, file: Uint8Array): Promise<void> {
    await writeFile(join(this.phone.storage, name), file);
    await tab.evaluate((path) => page.show({ file: path }), storage + name);
  }

  /** Shows a file, and waits until its first page is painted. */
  async showPainted(tab: Page, name: string, file: Uint8Array): Promise<void> {
    await this.show(tab, name, file);
    await tab.waitForFunction(() => page.events.splice(0).includes("loaded"));
    await tab.locator("canvas").first().waitFor();
  }

  async closeAll(): Promise<void> {
    await Promise.all(this.#served.browser.contexts().map((context) => context.close()));
  }

  end(): Promise<void> {
    return this.#served.end();
  }
}

/** A picture of what a tab shows, as an address that its page can read. */
export async function takePicture(tab: Page, options?: PageScreenshotOptions): Promise<string> {
  return `data:image/png;base64,${(await tab.screenshot(options)).toString("base64")}`;
}

/** The shown document as a file, with all that was done to it. */
export async function saveDocument(tab: Page): Promise<Uint8Array> {
  const bytes = await tab.evaluate(async () => Array.from(await page.controller.saveDocument()));
  return new Uint8Array(bytes);
}
