import { type FontRun, FontStyleBits, type PdfFont } from "../fonts/font.ts";
import type { PdfStringFormat } from "../fonts/string-format.ts";
import {
  getLineIndent,
  type LineInfo,
  LineType,
  PdfStringLayouter,
  type PdfStringLayoutResult,
} from "../fonts/string-layouter.ts";
import { StringTokenizer } from "../fonts/string-tokenizer.ts";
import { PdfPoint, PdfRectangle, type PdfSize, PdfTransformationMatrix } from "../geometry.ts";
import { PdfString } from "../primitives/index.ts";
import { PdfSolidBrush } from "./pdf-brush.ts";
import { PdfColor } from "./pdf-color.ts";
import type { PdfGraphics } from "./pdf-graphics.ts";
import type { PdfGraphicsHelper } from "./pdf-graphics-helper.ts";
import { PdfPen } from "./pdf-pen.ts";

export interface PdfTextOptions {
  /** Black when absent. */
  readonly brush?: PdfSolidBrush;
  /** The box to fill. Without a width only the text's own line breaks end lines; without a height all lines fit. */
  readonly bounds?: PdfRectangle;
  /** In place of bounds: the point that the text begins at, ends at or has its middle at, as its alignments say. */
  readonly location?: PdfPoint;
  readonly format?: PdfStringFormat;
}

/** A text with everything that says how it looks. */
interface TextBlock {
  readonly font: PdfFont;
  readonly brush: PdfSolidBrush;
  readonly format: PdfStringFormat | undefined;
  readonly layout: PdfStringLayoutResult;
  readonly box: PdfRectangle;
  /** The first line's. */
  readonly baseline: number;
}

export function drawString(
  graphics: PdfGraphics,
  text: string,
  textFont: PdfFont,
  options: PdfTextOptions = {},
): void {
  const font = textFont.forText(text);
  const { format, location = new PdfPoint(0, 0) } = options;
  const bounds = options.bounds ?? new PdfRectangle(location.x, location.y, 0, 0);
  const layout = new PdfStringLayouter().layout(text, font, format, bounds);
  if (layout.isEmpty) return;
  const box = completeBounds(bounds, layout.size, format);
  const space = format?.lineAlignment === "middle" ? box.height - layout.size.height : 0;
  const baseline = box.y + space / 2 + font.baseline;
  const brush = options.brush ?? new PdfSolidBrush(new PdfColor(0, 0, 0));
  const block = { font, brush, format, layout, box, baseline };
  showText(graphics.helper, block);
  drawTextLines(graphics, block);
  graphics.helper.resources.requireProcset("Text");
}

/** Bounds without a width or a height get the text's own, aligned to their location. */
function completeBounds(
  bounds: PdfRectangle,
  { width, height }: PdfSize,
  format: PdfStringFormat | undefined,
): PdfRectangle {
  let { x, y } = bounds;
  if (bounds.width <= 0) {
    if (format?.alignment === "center") x -= width / 2;
    if (format?.alignment === "right") x -= width;
  }
  if (bounds.height <= 0 && format?.lineAlignment === "middle") y -= height / 2;
  return new PdfRectangle(
    x,
    y,
    bounds.width > 0 ? bounds.width : width,
    bounds.height > 0 ? bounds.height : height,
  );
}

/** The way italic letters lean. */
export const slant = PdfTransformationMatrix.skew(0, 11);

function showText(helper: PdfGraphicsHelper, block: TextBlock): void {
  const { font, layout, box, baseline } = block;
  const { writer } = helper;
  let selected: PdfFont | undefined;
  writer.writeOperator("BT");
  layout.lines.forEach((line, index) => {
    let x = box.x + getLineStart(line, block);
    const y = baseline + index * layout.lineHeight;
    const spacing = getWordSpacing(line, block);
    for (const run of font.arrangeLine(line.text, line.isRightToLeft)) {
      if (run.text === "") continue;
      run.font.helper.setSize(font.size);
      if (run.font !== selected) selectTextSettings(helper, run.font, block);
      selected = run.font;
      const isSlanted = (run.font.imitatedStyleBits & FontStyleBits.italic) !== 0;
      const place = PdfTransformationMatrix.placing(x, -y);
      writer.modifyTransformationMatrix(isSlanted ? slant.multiply(place) : place);
      x += showRun(helper, run, spacing, block);
    }
  });
  writer.endText();
}

function selectTextSettings(
  helper: PdfGraphicsHelper,
  font: PdfFont,
  { brush, format }: TextBlock,
): void {
  const { state, writer } = helper;
  const isBold = (font.imitatedStyleBits & FontStyleBits.bold) !== 0;
  const pen = isBold ? new PdfPen(brush.color, { width: font.size / 30 }) : undefined;
  helper.stateControl({ pen, brush, font });

  const renderingMode = isBold ? 2 : 0;
  if (state.textRenderingMode !== renderingMode) {
    writer.setTextRenderingMode(renderingMode);
    state.textRenderingMode = renderingMode;
  }
  const characterSpacing = format?.characterSpacing ?? 0;
  if (state.characterSpacing !== characterSpacing) {
    writer.setCharacterSpacing(characterSpacing);
    state.characterSpacing = characterSpacing;
  }
  selectWordSpacing(helper, format?.wordSpacing ?? 0);
  if (state.textScaling !== 100) {
    writer.setTextScaling(100);
    state.textScaling = 100;
  }
}

function selectWordSpacing({ state, writer }: PdfGraphicsHelper, spacing: number): void {
  if (state.wordSpacing === spacing) return;
  writer.setWordSpacing(spacing);
  state.wordSpacing = spacing;
}

/** Shows letters from where the text stands, and returns how far they lead. */
function showRun(
  helper: PdfGraphicsHelper,
  { font, text }: FontRun,
  wordSpacing: number,
  { format }: TextBlock,
): number {
  const { writer } = helper;
  const placesWords = font.placesWords && wordSpacing !== 0;
  if (!placesWords) selectWordSpacing(helper, wordSpacing);
  const characterSpacing = format?.characterSpacing ?? 0;
  let start = 0;
  let width = 0;
  for (const part of placesWords ? text.split(/(?<= )/) : [text]) {
    if (width > 0) writer.startNextLine(width, 0);
    writer.showNextLineText(PdfString.fromBytes(font.encodeText(part), false));
    start += width;
    const spaces = StringTokenizer.getCharacterCount(part);
    width = font.getTextWidth(part, 0, part.length) * 0.001 * font.size;
    width += part.length * characterSpacing + spaces * wordSpacing;
  }
  return start + width;
}

/** Where a line starts in its box. */
function getLineStart(line: LineInfo, { format, box }: TextBlock): number {
  const indent = getLineIndent(line, format, box.width);
  if (format?.alignment === "center") return indent + (box.width - line.width) / 2;
  if (format?.alignment === "right") return indent + box.width - line.width;
  return indent;
}

/** Only the lines that wrapping ended are stretched, not a paragraph's last. */
function isJustified(line: LineInfo, { format, box }: TextBlock): boolean {
  return (
    format?.alignment === "justify" &&
    (line.lineType & LineType.layoutBreak) !== 0 &&
    box.width > line.width &&
    !line.text.startsWith(" ") &&
    line.text.includes(" ")
  );
}

function getWordSpacing(line: LineInfo, block: TextBlock): number {
  const spacing = block.format?.wordSpacing ?? 0;
  if (!isJustified(line, block)) return spacing;
  const missing = block.box.width - line.width;
  return spacing + missing / StringTokenizer.getCharacterCount(line.text);
}

/** Underlines and strikes out, if the font says so. */
function drawTextLines(graphics: PdfGraphics, block: TextBlock): void {
  const { font, brush, format, layout, box, baseline } = block;
  const { metrics, styleBits } = font.helper;
  const width = font.size / 20;
  const middle = metrics.getHeight() / 2 - metrics.getAscent();
  const heights: number[] = [];
  if (styleBits & FontStyleBits.underline) heights.push(0);
  if (styleBits & FontStyleBits.strikeOut) heights.push(middle);
  if (heights.length === 0) return;

  const pen = PdfPen.fromBrush(brush, { width });
  layout.lines.forEach((line, index) => {
    const start = box.x + getLineStart(line, block);
    const end = isJustified(line, block)
      ? box.x + box.width
      : start + line.width - getLineIndent(line, format, box.width);
    for (const height of heights) {
      const y = baseline + index * layout.lineHeight + height + 1.5 * width;
      graphics.drawLine(pen, new PdfPoint(start, y), new PdfPoint(end, y));
    }
  });
}
