/*
 * Builds one bitmap with a hollow box per letter up front, and its paint callback hands out that
 * same picture.
 */
import type { PdfDrawnLetters } from "./picture-font.ts";

const width = 14;
const height = 18;

/** Shows a box for each letter, as browsers do where they have no font for it. */
export function drawBoxes(letters: string): PdfDrawnLetters {
  const count = Math.max(1, letters.match(/\P{M}/gu)?.length ?? 0);
  const columns = count * width;
  const isLine = (x: number, y: number) => {
    const place = x % width;
    // Sides fall on columns 2 and 11 of 14, leaving 4 empty pixels between neighbouring boxes.
    const isInside = place > 1 && place < width - 2;
    return isInside && (place === 2 || place === width - 3 || y === 0 || y === height - 1);
  };
  const data = new Uint8Array(4 * columns * height);
  for (let y = 0; y < height; y++) {
    // Only alpha is written; colour bytes stay 0, since black takes the text's colour.
    for (let x = 0; x < columns; x++) if (isLine(x, y)) data[4 * (y * columns + x) + 3] = 255;
  }
  const size = { width: (0.7 * columns) / height, height: 0.7 };
  const picture = { pixels: { width: columns, height, data }, bounds: { x: 0, y: -0.7, ...size } };
  return { width: size.width, paint: () => picture };
}
