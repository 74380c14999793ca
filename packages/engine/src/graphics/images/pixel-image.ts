import type { PdfStream } from "../../primitives/index.ts";
import { createImage, setAlpha } from "./image-decoder.ts";

/** Red, green, blue and alpha bytes, row by row, as a browser's canvas has them. */
export interface PdfPixels {
  readonly width: number;
  readonly height: number;
  readonly data: ArrayLike<number>;
}

/** Browsers may alter the pixels of a canvas a little, against those who would know them by their fonts. */
const darkest = 32;

/** Whether some pixel is anything but black. */
export function hasColors({ data }: PdfPixels): boolean {
  for (let i = 0; i < data.length; i++) if (i % 4 < 3 && data[i] > darkest) return true;
  return false;
}

export function createColorImage(pixels: PdfPixels): PdfStream {
  const { data } = pixels;
  const colors = new Uint8Array((data.length / 4) * 3);
  const alpha = new Uint8Array(data.length / 4);
  for (let i = 0; i < alpha.length; i++) {
    for (let part = 0; part < 3; part++) colors[3 * i + part] = data[4 * i + part];
    alpha[i] = data[4 * i + 3];
  }
  const image = createImage(pixels, colors, 8);
  image.setName("ColorSpace", "DeviceRGB");
  setAlpha(image, pixels, alpha);
  return image;
}

/** Lets the present colour through wherever a pixel is more opaque than not. */
export function createStencil(pixels: PdfPixels): PdfStream {
  const { width, height, data } = pixels;
  const rowLength = Math.ceil(width / 8);
  const rows = new Uint8Array(rowLength * height).fill(0xff);
  for (let y = 0; y < height; y++) {
    for (let x = 0; x < width; x++) {
      if (data[4 * (y * width + x) + 3] >= 128)
        rows[y * rowLength + (x >> 3)] &= ~(0x80 >> (x & 7));
    }
  }
  const image = createImage(pixels, rows, 1);
  image.setBoolean("ImageMask", true);
  return image;
}
