import type { PdfFont } from "../fonts/font.ts";
import { isRightToLeft, toVisualLine } from "../fonts/rtl/visual-line.ts";
import { PdfStringFormat, type PdfTextAlignment } from "../fonts/string-format.ts";
import { LineType, PdfStringLayouter } from "../fonts/string-layouter.ts";
import { PdfPoint, PdfRectangle, type PdfSize } from "../geometry.ts";
import type { PdfSolidBrush } from "../graphics/pdf-brush.ts";
import type { PdfGraphics } from "../graphics/pdf-graphics.ts";
import { commonFontSizes, fitFontSize } from "./font-size.ts";

/** Where and how a field's text is drawn. */
export interface TextPlace {
  readonly graphics: PdfGraphics;
  readonly area: PdfRectangle;
  readonly brush: PdfSolidBrush;
  readonly alignment: PdfTextAlignment;
  readonly font: PdfFont;
  /** 0 for a size that fits. */
  readonly fontSize: number;
  /** How far text stays away from the area's edges. */
  readonly padding?: number;
}

/** A text that wraps and begins at the top of its area. */
export function drawParagraphs(place: TextPlace, text: string): void {
  const { font, fontSize, padding = 0 } = place;
  const area = place.area.inset(padding);
  const layout = (size: number) => {
    font.helper.setSize(size);
    return new PdfStringLayouter().layout(text, font, undefined, { width: area.width });
  };
  const sizes = commonFontSizes.filter((size) => size <= 12);
  const fits = (size: number) => layout(size).size.height <= area.height;
  const { lines, lineHeight, size } = layout(fontSize || (sizes.findLast(fits) ?? sizes[0]));
  clipped(place, area, size, () => {
    let isToLeft = false;
    for (const [index, { text: line, lineType }] of lines.entries()) {
      const y = area.y + index * lineHeight;
      if (y >= area.bottom) break;
      if (lineType & LineType.firstParagraphLine) isToLeft = isRightToLeft(line);
      drawAt(place, toVisualLine(line, isToLeft), area, y, "top");
    }
  });
}

/** One line in the middle of its area's height. */
export function drawLine(place: TextPlace, text: string): void {
  const { font, fontSize, padding = 0 } = place;
  const area = place.area.inset(padding, 0);
  const line = text.replace(/[\r\n]+/g, " ");
  font.helper.setSize(fontSize || fitLines(font, [line], area));
  clipped(place, area, font.measureString(line), () => {
    drawAt(place, toVisualLine(line), area, area.y + area.height / 2, "middle");
  });
}

/** Each character in the middle of its own cell. The cells take the whole width of the field. */
export function drawCells(place: TextPlace, cells: readonly string[]): void {
  const { graphics, area, font } = place;
  const width = graphics.clientSize.width / cells.length;
  const cellAt = (index: number) =>
    new PdfRectangle(index * width, area.y, width, area.height).inset(area.x, 0);
  const fontSize = place.fontSize || fitLines(font, cells, cellAt(0));
  for (const [index, character] of cells.entries()) {
    if (character === "") continue;
    const cell = { area: cellAt(index), fontSize, alignment: "center", padding: 0 } as const;
    drawLine({ ...place, ...cell }, character);
  }
}

function drawAt(
  { graphics, brush, alignment, font }: TextPlace,
  line: string,
  area: PdfRectangle,
  y: number,
  lineAlignment: "top" | "middle",
): void {
  const shares = { left: 0, justify: 0, center: 0.5, right: 1 };
  const location = new PdfPoint(area.x + shares[alignment] * area.width, y);
  const format = new PdfStringFormat({ alignment, lineAlignment });
  graphics.drawString(line, font, { brush, location, format });
}

/** Keeps what is too large within the area; what fits is left whole, as letters may lean over its edge. */
function clipped(
  { graphics }: TextPlace,
  area: PdfRectangle,
  { width, height }: PdfSize,
  draw: () => void,
): void {
  const isTooLarge = width > area.width || height > area.height;
  if (isTooLarge) {
    graphics.save();
    graphics.setClip(area);
  }
  draw();
  if (isTooLarge) graphics.restore();
}

/** The size at which each of the lines fits into the area. */
function fitLines(font: PdfFont, lines: readonly string[], area: PdfRectangle): number {
  font.helper.setSize(1);
  const width = Math.max(...lines.map((line) => font.getLineWidth(line)));
  return fitFontSize({ width, height: font.height }, area);
}
