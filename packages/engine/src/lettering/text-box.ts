// Viewers show the texts of fields in the same way, so that they stay where they are when a document is saved.

import type { PdfFont } from "../fonts/font.ts";
import { PdfStringFormat, type PdfTextAlignment } from "../fonts/string-format.ts";
import { PdfPoint, PdfRectangle, type PdfSize } from "../geometry.ts";
import type { PdfSolidBrush } from "../graphics/pdf-brush.ts";
import type { PdfGraphics } from "../graphics/pdf-graphics.ts";
import { commonFontSizes, fitFontSize } from "./font-size.ts";

/** Where and how a text is drawn. */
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
  const { graphics, brush, alignment, fontSize, padding = 0 } = place;
  const font = place.font.forText(text);
  const area = place.area.inset(padding);
  const measure = (size: number) => {
    font.helper.setSize(size);
    return font.measureString(text, undefined, area.width);
  };
  const sizes = commonFontSizes.filter((size) => size <= 12);
  const fits = (size: number) => measure(size).height <= area.height;
  const size = measure(fontSize || (sizes.findLast(fits) ?? sizes[0]));
  clipped(place, area, size, () => {
    // A last line may be seen in part.
    const bounds = new PdfRectangle(area.x, area.y, area.width, area.height + font.height);
    graphics.drawString(text, font, { brush, bounds, format: new PdfStringFormat({ alignment }) });
  });
}

/** One line in the middle of its area's height. */
export function drawLine(place: TextPlace, text: string): void {
  const { graphics, brush, alignment, fontSize, padding = 0 } = place;
  const line = text.replace(/[\r\n]+/g, " ");
  const font = place.font.forText(line);
  const area = place.area.inset(padding, 0);
  font.helper.setSize(fontSize || fitLines(font, [line], area));
  clipped(place, area, font.measureString(line), () => {
    const shares = { left: 0, justify: 0, center: 0.5, right: 1 };
    const x = area.x + shares[alignment] * area.width;
    const location = new PdfPoint(x, area.y + area.height / 2);
    const format = new PdfStringFormat({ alignment, lineAlignment: "middle" });
    graphics.drawString(line, font, { brush, location, format });
  });
}

/** Each character in the middle of its own cell. The cells take the whole width of the drawing. */
export function drawCells(place: TextPlace, cells: readonly string[]): void {
  const { graphics, area } = place;
  const font = place.font.forText(cells.join(""));
  const width = graphics.clientSize.width / cells.length;
  const cellAt = (index: number) =>
    new PdfRectangle(index * width, area.y, width, area.height).inset(area.x, 0);
  const fontSize = place.fontSize || fitLines(font, cells, cellAt(0));
  for (const [index, character] of cells.entries()) {
    if (character === "") continue;
    const cell = { area: cellAt(index), font, fontSize, alignment: "center", padding: 0 } as const;
    drawLine({ ...place, ...cell }, character);
  }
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
  const width = Math.max(...lines.map((line) => font.getLineWidth(font.prepareText(line))));
  return fitFontSize({ width, height: font.height }, area);
}
