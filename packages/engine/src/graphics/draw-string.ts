import { FontStyleBits, type PdfFont } from "../fonts/font.ts";
import type { PdfStringFormat } from "../fonts/string-format.ts";
import { getLineIndent, PdfStringLayouter } from "../fonts/string-layouter.ts";
import { PdfPoint, PdfRectangle, type PdfSize } from "../geometry.ts";
import { PdfSolidBrush } from "./pdf-brush.ts";
import { PdfColor } from "./pdf-color.ts";
import type { PdfGraphics } from "./pdf-graphics.ts";
import { PdfPen } from "./pdf-pen.ts";
import { showAsGroup, showText } from "./show-text.ts";
import { getLineStart, isJustified, type TextBlock } from "./text-block.ts";

export interface PdfTextOptions {
  /** Black when absent. */
  readonly brush?: PdfSolidBrush;
  /** The box to fill. Without a width only the text's own line breaks end lines; without a height all lines fit. */
  readonly bounds?: PdfRectangle;
  /** In place of bounds: the text's top left corner. The format's alignments make it the end or the middle. */
  readonly location?: PdfPoint;
  readonly format?: PdfStringFormat;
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
  const opacity = brush.opacity ?? graphics.helper.state.transparency.fill;
  if (font.hasPictures && opacity < 1) showAsGroup(graphics.helper, block);
  else showText(graphics.helper, block);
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
