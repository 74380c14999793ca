import type { Page } from "playwright-core";
import type { Picture } from "../../../../tools/testing/renderer.ts";

interface Area {
  readonly x: number;
  readonly y: number;
  readonly width: number;
  readonly height: number;
}

/** What is seen in an area of the window, as the renderer gives its pictures. */
export async function takePicture(page: Page, clip: Area): Promise<Picture> {
  const screenshot = (await page.screenshot({ clip })).toString("base64");
  const { halves, ...size } = await page.evaluate(async (file) => {
    const image = await createImageBitmap(await (await fetch(`data:;base64,${file}`)).blob());
    const { width, height } = image;
    const context = new OffscreenCanvas(width, height).getContext("2d")!;
    context.drawImage(image, 0, 0);
    const { data } = context.getImageData(0, 0, width, height);
    // As a text they travel fast.
    return { width, height, halves: new TextDecoder().decode(data.map((value) => value >> 1)) };
  }, screenshot);
  const colors = Buffer.from(halves);
  // The renderer's begin with blue.
  return { ...size, pixels: colors.map((_, at) => 2 * colors[at + [2, 0, -2, 0][at % 4]]) };
}
