export interface BitmapToShow {
  readonly canvas: OffscreenCanvas;
  readonly bitmap: ImageBitmap;
  /** Hears when the bitmap is on the canvas, and says when it may go. */
  readonly port: MessagePort;
}

/** A page in the background has no frames to wait for. */
const maxFrameTime = 250;

addEventListener("message", async ({ data }: MessageEvent<BitmapToShow>) => {
  const { canvas, bitmap, port } = data;
  port.onmessage = () => {
    // Otherwise the pixels would live until the canvas is collected.
    canvas.width = canvas.height = 0;
    port.close();
  };
  canvas.getContext("bitmaprenderer")!.transferFromImageBitmap(bitmap);
  // The next frame carries the bitmap, the one after it says that it has arrived.
  await nextFrame();
  await nextFrame();
  port.postMessage("shown");
});

function nextFrame(): Promise<unknown> {
  return new Promise((resolve) => {
    requestAnimationFrame(resolve);
    setTimeout(resolve, maxFrameTime);
  });
}
