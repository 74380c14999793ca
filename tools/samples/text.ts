import {
  PdfColor,
  type PdfFont,
  type PdfFontFamily,
  type PdfFontStyle,
  type PdfGraphics,
  PdfPoint,
  PdfRectangle,
  PdfSolidBrush,
  PdfStandardFont,
  PdfStringFormat,
  type PdfTextAlignment,
} from "@paperlon/engine";

/** How a text looks. */
export interface TextStyle {
  readonly font: PdfFont;
  readonly brush: PdfSolidBrush;
  /** Space between letters, in points. */
  readonly tracking: number;
}

/** Where a text stands: its column, and how far apart its lines are. */
export interface Column {
  readonly x: number;
  readonly width: number;
  readonly leading: number;
}

export function rgb(value: number): PdfColor {
  return new PdfColor(value >> 16, (value >> 8) & 255, value & 255);
}

export function textStyle(
  family: PdfFontFamily,
  size: number,
  color: PdfColor,
  { style = "regular", tracking = 0 }: { style?: PdfFontStyle; tracking?: number } = {},
): TextStyle {
  const font = new PdfStandardFont(family, size, { style });
  return { font, brush: new PdfSolidBrush(color), tracking };
}

/** Writes one line that stands on the baseline and begins, ends or has its middle at x. */
export function writeLine(
  graphics: PdfGraphics,
  text: string,
  { font, brush, tracking }: TextStyle,
  x: number,
  baseline: number,
  alignment: PdfTextAlignment = "left",
): void {
  const format = new PdfStringFormat({ alignment, characterSpacing: tracking });
  const location = new PdfPoint(x, baseline - font.baseline);
  graphics.drawString(text, font, { brush, format, location });
}

/** Writes a text into a column, its first line on the baseline, and returns the baseline after its last. */
export function writeText(
  graphics: PdfGraphics,
  text: string,
  { font, brush }: TextStyle,
  { x, width, leading }: Column,
  baseline: number,
): number {
  const format = new PdfStringFormat({ lineSpacing: leading - font.height });
  const bounds = new PdfRectangle(x, baseline - font.baseline, width, 0);
  graphics.drawString(text, font, { brush, format, bounds });
  return baseline + font.measureString(text, format, width).height;
}

export function formatDate(date: Date): string {
  return date.toLocaleDateString("en-GB", { day: "numeric", month: "long", year: "numeric" });
}

export function formatMonth(date: Date): string {
  return date.toLocaleDateString("en-GB", { month: "long", year: "numeric" });
}
