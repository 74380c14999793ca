import type { TaskContext } from "@paperlon/platform";
import { encodePng } from "./encode-png.ts";

/** So many rows are drawn at a time: browsers make no canvas as high as a long picture. */
const stripHeight = 512;

/** Puts PNG pictures below each other, all as wide as the widest. Reports how many it has. */
export async function mergeImages(
  images: readonly Blob[],
  { report }: TaskContext<number>,
): Promise<Blob> {
  const sizes = await Promise.all(images.map(readSize));
  const width = Math.max(...sizes.map((size) => size.width));
  const heights = sizes.map((size) => Math.trunc((size.height * width) / size.width));
  const height = heights.reduce((sum, next) => sum + next, 0);
  return encodePng(width, height, drawStrips(images, width, heights, report));
}

async function readSize(png: Blob): Promise<{ width: number; height: number }> {
  const header = new DataView(await png.slice(16, 24).arrayBuffer());
  return { width: header.getUint32(0), height: header.getUint32(4) };
}

async function* drawStrips(
  images: readonly Blob[],
  width: number,
  heights: readonly number[],
  report: (done: number) => void,
): AsyncGenerator<Uint8ClampedArray> {
  const canvas = new OffscreenCanvas(width, stripHeight);
  const context = canvas.getContext("2d", { willReadFrequently: true })!;
  for (const [index, image] of images.entries()) {
    const height = heights[index];
    const bitmap = await createImageBitmap(image);
    for (let top = 0; top < height; top += stripHeight) {
      context.drawImage(bitmap, 0, -top, width, height);
      const rows = Math.min(stripHeight, height - top);
      yield context.getImageData(0, 0, width, rows).data;
    }
    bitmap.close();
    report(index + 1);
  }
}
