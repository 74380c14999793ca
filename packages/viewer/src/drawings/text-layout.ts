import type { PdfSize } from "@paperlon/engine";
import { breakLines } from "../break-lines.ts";
import { fontFamilies } from "../css-font.ts";
import type { DrawnPicture, DrawnText } from "./drawing.ts";

type Size = Pick<PdfSize, "width" | "height">;

/** Letters that Times lacks. Files write a text with such letters in a font without serifs. */
const foreign = /(?![ŒœŠšŸŽžƒˆ˜])[\u0100-\u06ff\u10a0-\u10ff\u1e00-\u1fff\u2190-\u27bf]/;

/** The lines of a text. The screen and the file show them alike, in points from the text's top left corner. */
export interface TextLayout extends Size {
  /** What the screen writes it in. */
  readonly fontFamily: string;
  readonly lines: readonly TextLine[];
}

export interface TextLine {
  readonly text: string;
  readonly x: number;
  /** What its letters stand on. */
  readonly y: number;
  /** As on the screen: a file's fonts may be wider or narrower. */
  readonly width: number;
}

/** How far below the top of its line, which is as high as the font, a font's letters stand. */
const baselines = { helvetica: 0.853, timesRoman: 0.84 };

const shares = { left: 0, center: 0.5, right: 1 };

const layouts = new WeakMap<DrawnText, TextLayout>();

export function layOutText(look: DrawnText): TextLayout {
  const layout = layouts.get(look) ?? createLayout(look);
  layouts.set(look, layout);
  return layout;
}

function createLayout(look: DrawnText): TextLayout {
  const { text, font, fontSize, alignment, maxWidth = Number.POSITIVE_INFINITY } = look;
  const fontFamily = fontFamilies[foreign.test(text) ? "helvetica" : font];
  const measure = (line: string) => measureText(line, fontFamily) * fontSize;
  const paragraphs = text.replaceAll("\t", "    ").split(/\r\n?|\n/);
  const texts = paragraphs.flatMap((paragraph) =>
    breakLines(paragraph, (line) => measure(line) <= maxWidth),
  );
  const widths = texts.map(measure);
  const width = Math.max(...widths);
  const lines = texts.map((line, index) => ({
    text: line,
    x: shares[alignment] * (width - widths[index]),
    y: (index + baselines[font]) * fontSize,
    width: widths[index],
  }));
  return { fontFamily, lines, width, height: lines.length * fontSize };
}

/** How much room a text or picture takes, in points and as it was before its turn. */
export function measureDrawing(look: DrawnText | DrawnPicture): Size {
  return look.type === "text" ? layOutText(look) : look;
}

let context: OffscreenCanvasRenderingContext2D | undefined;

const measuredSize = 100;

/** The width of a line in sizes of its font. */
function measureText(line: string, fontFamily: string): number {
  if (!context) {
    context = new OffscreenCanvas(1, 1).getContext("2d")!;
    // Files place letter after letter.
    context.fontKerning = "none";
    context.textRendering = "geometricPrecision";
  }
  context.font = `${measuredSize}px ${fontFamily}`;
  return context.measureText(line).width / measuredSize;
}
