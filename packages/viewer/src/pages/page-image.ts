import { WatchedWorker } from "@paperlon/platform";
import type { PageImageTasks } from "./page-image.worker.ts";

const worker = new WatchedWorker<PageImageTasks>(
  () => new Worker(new URL("./page-image.worker.ts", import.meta.url), { type: "module" }),
);

let lastID = 0;

/** A bitmap on an element of its own. Whoever owns it closes it. */
export class PageImage {
  readonly element: HTMLCanvasElement;
  readonly width: number;
  readonly height: number;
  /** The same, small, if it was wanted. */
  preview: ImageBitmap | undefined;
  /** Names the image in the worker. */
  readonly #id: number;

  private constructor(element: HTMLCanvasElement, id: number) {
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
    const canvas = element.transferControlToOffscreen();
    const id = ++lastID;
    const image = new PageImage(element, id);
    const request = { id, canvas, bitmap, hasPreview };
    image.preview = await worker.call("show", request, { transfer: [canvas, bitmap] });
    return image;
  }

  close(): void {
    // With its worker the image is gone too.
    worker.call("close", this.#id).catch(() => undefined);
  }
}
