import type { BrowserContextOptions, Page } from "playwright-core";
import type { Phone } from "../../../tools/testing/phone.ts";
import { type ServedPage, servePage } from "../../../tools/testing/serve-page.ts";

type TouchType = "touchStart" | "touchMove" | "touchEnd";

export type Touch = (type: TouchType, ...points: [x: number, y: number][]) => Promise<unknown>;

/** A tab that fingers use. */
export interface PhoneTab {
  readonly tab: Page;
  readonly touch: Touch;
  /** Moves a finger up or down in what the pages take for a tenth of a second, however busy the machine is. */
  flick(x: number, from: number, to: number): Promise<void>;
}

export const width = 360;
export const height = 800;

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
    const send = (type: TouchType, points: [x: number, y: number][], timestamp?: number) => {
      const touchPoints = points.map(([x, y], id) => ({ x, y, id }));
      return input.send("Input.dispatchTouchEvent", { type, touchPoints, timestamp });
    };
    const touch: Touch = (type, ...points) => send(type, points);
    const flick = async (x: number, from: number, to: number) => {
      const begin = Date.now() / 1000;
      await send("touchStart", [[x, from]], begin);
      for (let step = 0.1; step < 1; step += 0.1) {
        await send("touchMove", [[x, from + (to - from) * step]], begin + step / 10);
      }
      await send("touchEnd", [], begin + 0.1);
    };
    return { tab, touch, flick };
  }

  async closeAll(): Promise<void> {
    await Promise.all(this.#served.browser.contexts().map((context) => context.close()));
  }

  end(): Promise<void> {
    return this.#served.end();
  }
}
