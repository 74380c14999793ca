const previewPixels = 2 ** 14;

/** Has a canvas show a bitmap, and returns a small picture of that if it is wanted. */
export function fillCanvas(
  canvas: HTMLCanvasElement | OffscreenCanvas,
  bitmap: ImageBitmap,
  hasPreview: boolean,
): Promise<ImageBitmap> | undefined {
  // It takes its pixels now.
  const shrinking = hasPreview ? shrink(bitmap) : undefined;
  const context = canvas.getContext("bitmaprenderer") as ImageBitmapRenderingContext;
  context.transferFromImageBitmap(bitmap);
  return shrinking;
}

function shrink(bitmap: ImageBitmap): Promise<ImageBitmap> {
  const { width, height } = bitmap;
  const scale = Math.min(1, Math.sqrt(previewPixels / (width * height)));
  return createImageBitmap(bitmap, {
    resizeWidth: Math.ceil(width * scale),
    resizeHeight: Math.ceil(height * scale),
    resizeQuality: "medium",
  });
}
