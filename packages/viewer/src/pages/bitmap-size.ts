import { PdfSize } from "@paperlon/engine";

/** Larger bitmaps fail on phones, and one page would take the memory of all others. */
const maxPixels = 16 * 2 ** 20;
const maxSide = 8192;

/** How much a bitmap has to shrink to stay within the limits; 1 when it fits. */
export function shrinkage({ width, height }: PdfSize): number {
  return Math.min(1, maxSide / width, maxSide / height, Math.sqrt(maxPixels / (width * height)));
}

/** A bitmap's size in whole pixels, scaled down evenly where it would be too large. */
export function bitmapSize(size: PdfSize): PdfSize {
  const factor = shrinkage(size);
  const [width, height] = [size.width, size.height].map((length) =>
    Math.max(1, Math.floor(length * factor)),
  );
  return new PdfSize(width, height);
}
