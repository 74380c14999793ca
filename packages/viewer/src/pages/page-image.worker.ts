import { serveTasks } from "@paperlon/platform";

interface BitmapToShow {
  readonly id: number;
  readonly canvas: OffscreenCanvas;
  readonly bitmap: ImageBitmap;
}

/** A page in the background has no frames to wait for. */
const maxFrameTime = 250;

const canvases = new Map<number, OffscreenCanvas>();

const tasks = {
  /** Completes when the bitmap is on the screen. */
  async show({ id, canvas, bitmap }: BitmapToShow): Promise<void> {
    canvases.set(id, canvas);
    canvas.getContext("bitmaprenderer")!.transferFromImageBitmap(bitmap);
    // The next frame carries the bitmap, the one after it says that it has arrived.
    await nextFrame();
    await nextFrame();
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
