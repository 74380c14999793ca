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
  const { width, height, data } = await page.evaluate(async (screenshot) => {
    const response = await fetch(`data:image/png;base64,${screenshot}`);
    const image = await createImageBitmap(await response.blob());
    const { width, height } = image;
    const context = new OffscreenCanvas(width, height).getContext("2d")!;
    context.drawImage(image, 0, 0);
    const reader = new FileReader();
    const isRead = new Promise((resolve) => reader.addEventListener("load", resolve));
    reader.readAsDataURL(new Blob([context.getImageData(0, 0, width, height).data]));
    await isRead;
    return { width, height, data: reader.result as string };
  }, screenshot);
  const colors = Buffer.from(data.slice(data.indexOf(",") + 1), "base64");
  // The renderer's begin with blue.
  const pixels = colors.map((_, at) => colors[at + [2, 0, -2, 0][at % 4]]);
  return { width, height, pixels };
}
