import type { PdfSize } from "@paperlon/engine";
import { breakLines } from "../break-lines.ts";
import { fontFamilies } from "../css-font.ts";
import type { DrawnPicture, DrawnText } from "./drawing.ts";

type Size = Pick<PdfSize, "width" | "height">;

/** Letters that Times lacks. Files write them in a font without serifs. */
const foreign =
  /((?:(?![ŒœŠšŸŽžƒˆ˜])(?![\u0300-\u036f])[\u0100-\u1fff\p{Join_Control}\u2190-\u{10ffff}])+)/u;

/** Such letters in Latin words, which then are in that font throughout. */
const foreignLatin = /(?![ŒœŠšŸŽž])[\u0100-\u024f\u1e00-\u1eff]/;

/** The lines of a text. The screen and the file show them alike, in points from the text's top left corner. */
export interface TextLayout extends Size {
  readonly lines: readonly TextLine[];
}

export interface TextLine {
  readonly text: string;
  /** What the screen writes in one font each. */
  readonly parts: readonly TextPart[];
  readonly x: number;
  /** What its letters stand on. */
  readonly y: number;
  /** As on the screen: a file's fonts may be wider or narrower. */
  readonly width: number;
}

interface TextPart {
  readonly text: string;
  readonly fontFamily: string;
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
  const measure = (line: string) =>
    splitByFont(line, look).reduce((width, part) => width + measureText(part), 0) * fontSize;
  const paragraphs = text.replaceAll("\t", "    ").split(/\r\n?|\n/);
  const texts = paragraphs.flatMap((paragraph) =>
    breakLines(paragraph, (line) => measure(line) <= maxWidth),
  );
  const widths = texts.map(measure);
  const width = Math.max(...widths);
  const lines = texts.map((line, index) => ({
    text: line,
    parts: splitByFont(line, look),
    x: shares[alignment] * (width - widths[index]),
    y: (index + baselines[font]) * fontSize,
    width: widths[index],
  }));
  return { lines, width, height: lines.length * fontSize };
}

/** How much room a text or picture takes, in points and as it was before its turn. */
export function measureDrawing(look: DrawnText | DrawnPicture): Size {
  return look.type === "text" ? layOutText(look) : look;
}

let context: OffscreenCanvasRenderingContext2D | undefined;

/** Texts are drawn in this size, too, and scaled: some systems widen small letters to whole pixels. */
export const measuredSize = 100;

/** A line as its file writes it, too. */
function splitByFont(line: string, { text, font }: DrawnText): TextPart[] {
  const isSplit = font === "timesRoman" && foreign.test(text);
  if (!isSplit) return [{ text: line, fontFamily: fontFamilies[font] }];
  const hasOwn = /\p{Script=Latin}/u.test(text) && !foreignLatin.test(text);
  const families = [fontFamilies[hasOwn ? font : "helvetica"], fontFamilies.helvetica];
  const parts = line
    .split(foreign)
    .map((text, index) => ({ text, fontFamily: families[index % 2] }));
  return parts.filter((part) => part.text !== "");
}

/** The width of a part in sizes of its font. */
function measureText({ text, fontFamily }: TextPart): number {
  if (!context) {
    context = new OffscreenCanvas(1, 1).getContext("2d")!;
    // Files place letter after letter.
    context.fontKerning = "none";
    context.textRendering = "geometricPrecision";
  }
  context.font = `${measuredSize}px ${fontFamily}`;
  return context.measureText(text).width / measuredSize;
}
