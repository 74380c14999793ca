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
  const { width, height, colors } = await page.evaluate(async (screenshot) => {
    const response = await fetch(`data:image/png;base64,${screenshot}`);
    const image = await createImageBitmap(await response.blob());
    const { width, height } = image;
    const context = new OffscreenCanvas(width, height).getContext("2d")!;
    context.drawImage(image, 0, 0);
    return { width, height, colors: [...context.getImageData(0, 0, width, height).data] };
  }, screenshot);
  // The renderer's begin with blue.
  const pixels = Uint8Array.from(colors, (_, at) => colors[at + [2, 0, -2, 0][at % 4]]);
  return { width, height, pixels };
}
