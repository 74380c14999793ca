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
  const measures = prepare(style, fontSize).measureText(letters);
  const { width } = measures;
  return { width: width / fontSize, paint: () => paint(letters, style, measures) };
}

/** Whether the browser has fonts for a text. It shows all other letters as the same box. */
export function canDraw(text: string): boolean {
  const context = prepare({ isBold: false, isItalic: false }, fontSize);
  const measure = (letter: string) => {
    const { width, actualBoundingBoxRight, actualBoundingBoxAscent } = context.measureText(letter);
    return `${width} ${actualBoundingBoxRight} ${actualBoundingBoxAscent}`;
  };
  // No font has this one.
  const box = measure("\u{10ffff}");
  return Array.from(text.matchAll(/\p{L}/gu)).every(([letter]) => measure(letter) !== box);
}

/** Undefined for blanks. */
function paint(letters: string, style: LetterStyle, measures: TextMetrics) {
  const scale = Math.min(1, longestSide / (2 * measures.width));
  const reach = (length: number) => Math.ceil(length * scale) + 1;
  const left = reach(measures.actualBoundingBoxLeft);
  const top = reach(measures.actualBoundingBoxAscent);
  const width = left + reach(measures.actualBoundingBoxRight);
  const height = top + reach(measures.actualBoundingBoxDescent);
  if (width <= 2 || height <= 2) return undefined;
  const size = fontSize * scale;
  const context = prepare(style, size, width, height);
  context.fillText(letters, left, top);
  const pixels = context.getImageData(0, 0, width, height);
  const bounds = { x: -left / size, y: -top / size, width: width / size, height: height / size };
  return { pixels, bounds };
}

let canvas: OffscreenCanvasRenderingContext2D | undefined;

/** A canvas that writes in a font, with room for letters if they are to be painted. */
function prepare({ isBold, isItalic }: LetterStyle, size: number, width = 0, height = 0) {
  canvas ??= new OffscreenCanvas(256, 256).getContext("2d", { willReadFrequently: true })!;
  const element = canvas.canvas;
  // Another size takes much longer than to empty what is there.
  if (width > element.width) element.width = width;
  if (height > element.height) element.height = height;
  canvas.clearRect(0, 0, width, height);
  canvas.font = `${isItalic ? "italic " : ""}${isBold ? "bold " : ""}${size}px sans-serif`;
  return canvas;
}
