import { serveTasks } from "@paperlon/platform";
import { fillCanvas } from "./fill-canvas.ts";

interface BitmapToShow {
  readonly id: number;
  readonly canvas: OffscreenCanvas;
  readonly bitmap: ImageBitmap;
  /** Whether a small picture of it is wanted too. */
  readonly hasPreview: boolean;
}

/** A page in the background has no frames to wait for. */
const maxFrameTime = 250;

const canvases = new Map<number, OffscreenCanvas>();

const tasks = {
  /** Completes when the bitmap is on the screen. */
  async show(request: BitmapToShow): Promise<ImageBitmap | undefined> {
    const { id, canvas, bitmap, hasPreview } = request;
    canvases.set(id, canvas);
    const shrinking = fillCanvas(canvas, bitmap, hasPreview);
    // The next frame carries the bitmap, the one after it says that it has arrived.
    await nextFrame();
    await nextFrame();
    return shrinking;
  },

  close(id: number): void {
    const canvas = canvases.get(id);
    // Otherwise the pixels would live until the canvas is collected.
    if (canvas) canvas.width = canvas.height = 0;
    canvases.delete(id);
  },
};

export type PageImageTasks = typeof tasks;

void serveTasks(tasks);

function nextFrame(): Promise<unknown> {
  return new Promise((resolve) => {
    requestAnimationFrame(resolve);
    setTimeout(resolve, maxFrameTime);
  });
}
