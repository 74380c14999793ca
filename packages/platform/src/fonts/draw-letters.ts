interface LetterStyle {
  readonly isBold: boolean;
  readonly isItalic: boolean;
}

/** The height of the letters in pixels. They are drawn in one colour, without shades, so they need many. */
const fontSize = 128;

/** The sides of a canvas that all browsers can make. */
const longestSide = 8192;

/** Draws letters with the fonts that the browser has for them. Works in workers too. */
export function drawLetters(letters: string, style: LetterStyle) {
  const { width } = prepare(style, fontSize).measureText(letters);
  const size = Math.min(fontSize, (fontSize * longestSide) / (2 * width));
  return { width: width / fontSize, paint: () => paint(letters, style, size) };
}

/** Undefined for blanks. */
function paint(letters: string, style: LetterStyle, size: number) {
  const measures = prepare(style, size).measureText(letters);
  const left = Math.ceil(measures.actualBoundingBoxLeft) + 1;
  const top = Math.ceil(measures.actualBoundingBoxAscent) + 1;
  const width = left + Math.ceil(measures.actualBoundingBoxRight) + 1;
  const height = top + Math.ceil(measures.actualBoundingBoxDescent) + 1;
  if (width <= 2 || height <= 2) return undefined;
  const context = prepare(style, size, width, height);
  context.fillText(letters, left, top);
  const pixels = context.getImageData(0, 0, width, height);
  const bounds = { x: -left / size, y: -top / size, width: width / size, height: height / size };
  return { pixels, bounds };
}

let canvas: OffscreenCanvasRenderingContext2D | undefined;

/** An empty canvas that writes in a font. */
function prepare({ isBold, isItalic }: LetterStyle, size: number, width = 1, height = 1) {
  canvas ??= new OffscreenCanvas(1, 1).getContext("2d", { willReadFrequently: true })!;
  Object.assign(canvas.canvas, { width, height });
  canvas.font = `${isItalic ? "italic " : ""}${isBold ? "bold " : ""}${size}px sans-serif`;
  return canvas;
}
