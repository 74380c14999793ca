import { WatchedWorker } from "@paperlon/platform";
import { fillCanvas } from "./fill-canvas.ts";
import type { PageImageTasks } from "./page-image.worker.ts";

const worker = new WatchedWorker<PageImageTasks>(
  () => new Worker(new URL("./page-image.worker.ts", import.meta.url), { type: "module" }),
);

/**
 * WebKit on Linux blends marks only with what is painted into the same layer, and a canvas that a
 * worker fills has one of its own.
 */
const linuxWebKit = /Linux.*AppleWebKit(?!.*Chrom)/;

let lastID = 0;

/** A bitmap on an element of its own. Whoever owns it closes it. */
export class PageImage {
  readonly element: HTMLCanvasElement;
  readonly width: number;
  readonly height: number;
  /** The same, small, if it was wanted. */
  preview: ImageBitmap | undefined;
  /** Names the image in the worker, if that has it. */
  readonly #id: number | undefined;

  private constructor(element: HTMLCanvasElement, id?: number) {
    this.element = element;
    this.width = element.width;
    this.height = element.height;
    this.#id = id;
  }

  /** Starts the worker, which the first bitmap would have to wait for. */
  static prepare(): void {
    void worker.get();
  }

  /**
   * Resolves when the element shows the bitmap, so that it can take another's place unseen. The
   * pixels go to the screen from a worker: large ones would hold up the page for too long.
   */
  static async show(bitmap: ImageBitmap, hasPreview = false): Promise<PageImage> {
    const element = document.createElement("canvas");
    element.width = bitmap.width;
    element.height = bitmap.height;
    if (linuxWebKit.test(navigator.userAgent)) {
      const image = new PageImage(element);
      image.preview = await fillCanvas(element, bitmap, hasPreview);
      return image;
    }
    const canvas = element.transferControlToOffscreen();
    const id = ++lastID;
    const image = new PageImage(element, id);
    const request = { id, canvas, bitmap, hasPreview };
    image.preview = await worker.call("show", request, { transfer: [canvas, bitmap] });
    return image;
  }

  close(): void {
    if (this.#id === undefined) this.element.width = this.element.height = 0;
    // With its worker the image is gone too.
    else worker.call("close", this.#id).catch(() => undefined);
  }
}
