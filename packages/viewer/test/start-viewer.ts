import { fileURLToPath } from "node:url";
import { type Browser, type BrowserContextOptions, chromium, type Page } from "playwright-core";
import { build } from "vite";
import { type Phone, startPhone } from "../../../tools/testing/phone.ts";

export type Touch = (
  type: "touchStart" | "touchMove" | "touchEnd",
  ...points: [x: number, y: number][]
) => Promise<unknown>;

export const width = 360;
export const height = 800;

/** Shows viewers to tests in tabs of a browser, each as large as a phone's screen. */
export class ViewerTabs {
  readonly phone: Phone;
  readonly #browser: Browser;

  private constructor(phone: Phone, browser: Browser) {
    this.phone = phone;
    this.#browser = browser;
  }

  static async start(): Promise<ViewerTabs> {
    const phone = await startPhone();
    await build({
      root: fileURLToPath(new URL("page", import.meta.url)),
      configFile: false,
      build: { outDir: phone.application, target: "es2023" },
      logLevel: "error",
    });
    const browser = await chromium.launch({ executablePath: process.env.PAPERLON_CHROMIUM! });
    return new ViewerTabs(phone, browser);
  }

  async open(options: BrowserContextOptions = {}): Promise<Page> {
    const context = await this.#browser.newContext({ viewport: { width, height }, ...options });
    const tab = await context.newPage();
    await tab.goto(this.phone.host.address);
    return tab;
  }

  /** Opens a tab that fingers use. */
  async openPhone(): Promise<{ readonly tab: Page; readonly touch: Touch }> {
    const tab = await this.open({ hasTouch: true, isMobile: true, deviceScaleFactor: 1 });
    const input = await tab.context().newCDPSession(tab);
    const touch: Touch = (type, ...points) =>
      input.send("Input.dispatchTouchEvent", {
        type,
        touchPoints: points.map(([x, y], id) => ({ x, y, id })),
      });
    return { tab, touch };
  }

  async closeAll(): Promise<void> {
    await Promise.all(this.#browser.contexts().map((context) => context.close()));
  }

  async end(): Promise<void> {
    await this.#browser.close();
    await this.phone.end();
  }
}
