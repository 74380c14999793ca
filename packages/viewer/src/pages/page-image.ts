import type { BitmapToShow } from "./page-image.worker.ts";

let worker: Worker | undefined;

/** A bitmap on an element of its own. Whoever owns it closes it. */
export class PageImage {
  readonly element: HTMLCanvasElement;
  readonly width: number;
  readonly height: number;
  /** Speaks for the image in the worker. */
  readonly #port: MessagePort;

  private constructor(element: HTMLCanvasElement, port: MessagePort) {
    this.element = element;
    this.width = element.width;
    this.height = element.height;
    this.#port = port;
  }

  /**
   * Resolves when the element shows the bitmap, so that it can take another's place unseen. The
   * pixels go to the screen from a worker: large ones would hold up the page for too long.
   */
  static async show(bitmap: ImageBitmap): Promise<PageImage> {
    worker ??= new Worker(new URL("./page-image.worker.ts", import.meta.url), { type: "module" });
    const element = document.createElement("canvas");
    element.width = bitmap.width;
    element.height = bitmap.height;
    const canvas = element.transferControlToOffscreen();
    const { port1, port2: port } = new MessageChannel();
    const image = new PageImage(element, port1);
    const isShown = new Promise((resolve) => {
      port1.onmessage = resolve;
    });
    const message: BitmapToShow = { canvas, bitmap, port };
    worker.postMessage(message, [canvas, bitmap, port]);
    await isShown;
    return image;
  }

  close(): void {
    this.#port.postMessage("close");
  }
}
