import type { PdfFont } from "../fonts/font.ts";
import { PdfStandardFont } from "../fonts/standard-font.ts";
import { PdfStringFormat, type PdfTextAlignment } from "../fonts/string-format.ts";
import { PdfPoint, PdfRectangle } from "../geometry.ts";
import { PdfBrushes, PdfSolidBrush } from "../graphics/pdf-brush.ts";
import { PdfColor } from "../graphics/pdf-color.ts";
import type { PdfGraphics } from "../graphics/pdf-graphics.ts";
import { maxFieldLength } from "../limits.ts";
import {
  dereference,
  type IPdfPrimitive,
  PdfArray,
  type PdfDictionary,
  PdfName,
  PdfNumber,
  PdfStream,
  PdfString,
  StreamFacts,
} from "../primitives/index.ts";
import { drawablePart } from "./field-text-style.ts";

/** Bits of a field's /Ff. */
export const FieldFlags = {
  multiline: 1 << 12,
  password: 1 << 13,
  radio: 1 << 15,
  pushButton: 1 << 16,
  combo: 1 << 17,
  comb: 1 << 24,
} as const;

/** A field, and what its value is drawn with. */
export interface FieldPainting {
  readonly field: PdfDictionary;
  readonly flags: number;
  readonly graphics: PdfGraphics;
  /** What the border leaves. */
  readonly area: PdfRectangle;
  readonly brush: PdfSolidBrush;
  readonly alignment: PdfTextAlignment;
  /** 0 for a size that fits. */
  readonly fontSize: number;
  createFont(size: number): PdfFont;
}

/** The sign of a check box or radio button that is on. */
export function drawButtonSign(painting: FieldPainting): void {
  const { field, flags, area, fontSize } = painting;
  const state = field.resolve("AS") ?? field.getValue("V");
  if (!(state instanceof PdfName) || state.value === "Off") return;
  const given = /^[!-~¡-þ]/.exec(textOf(field.getDictionary("MK")?.get("CA")));
  const sign = given?.[0] ?? (flags & FieldFlags.radio ? "l" : "4");
  const font = new PdfStandardFont("zapfDingbats", fontSize || Math.min(area.width, area.height));
  drawLine({ ...painting, alignment: "center" }, sign, font);
}

/** The text of a text field, or of the option that a combo box shows. */
export function drawText(painting: FieldPainting): void {
  const { field, flags, graphics, area, brush, alignment, fontSize, createFont } = painting;
  const value = textOf(field.getValue("V"));
  const option = flags & FieldFlags.combo && readOptions(field).find(({ name }) => name === value);
  let text = drawablePart(option ? option.text : value);
  if (flags & FieldFlags.password) text = "*".repeat(text.length);
  if (flags & FieldFlags.multiline) {
    const format = new PdfStringFormat({ alignment, limitToBoundsHeight: false });
    graphics.drawString(text, createFont(fontSize || 12), { brush, bounds: area, format });
    return;
  }

  text = text.replace(/[\r\n]+/g, " ");
  const font = createFont(fontSize || fittingSize(text, painting));
  const cells = flags & FieldFlags.comb ? numberOf(field.getValue("MaxLen")) : 0;
  if (cells <= 0) {
    drawLine(painting, text, font);
    return;
  }
  const width = area.width / cells;
  for (let index = 0; index < Math.min(cells, text.length); index++) {
    const cell = new PdfRectangle(area.x + index * width, area.y, width, area.height);
    drawLine({ ...painting, area: cell, alignment: "center" }, text[index], font);
  }
}

const marker = new PdfSolidBrush(new PdfColor(0, 51, 113));

/** A list's options from the first visible one on, those chosen marked. */
export function drawOptions(painting: FieldPainting): void {
  const { field, graphics, area, fontSize, createFont } = painting;
  const font = createFont(fontSize || 12);
  const value = field.getValue("V");
  const chosen = new Set(
    value instanceof PdfArray
      ? value.elements.slice(0, maxFieldLength).map(textOf)
      : [textOf(value)],
  );
  let { y } = area;
  for (const { name, text } of readOptions(field, numberOf(field.getValue("TI")))) {
    if (y >= area.bottom) break;
    const line = new PdfRectangle(area.x, y, area.width, font.height);
    const isChosen = chosen.has(name) || chosen.has(text);
    if (isChosen) graphics.drawRectangle(line, { brush: marker });
    const brush = isChosen ? PdfBrushes.white : painting.brush;
    drawLine({ ...painting, area: line, brush }, drawablePart(text), font);
    y = line.bottom;
  }
}

/** One line of text in the middle of the area's height; it may be wider than the area. */
function drawLine(painting: FieldPainting, text: string, font: PdfFont): void {
  const { graphics, area, brush, alignment } = painting;
  const shares = { left: 0, justify: 0, center: 0.5, right: 1 };
  const x = area.x + shares[alignment] * area.width;
  const location = new PdfPoint(x, area.y + area.height / 2);
  const format = new PdfStringFormat({ alignment, lineAlignment: "middle" });
  graphics.drawString(text, font, { brush, location, format });
}

/** What viewers choose from when a field leaves the size to them. */
const sizes = [4, 6, 8, 9, 10, 12, 14, 18, 20, 25, 30, 35, 40, 45, 50];

/** The largest size at which a line fits into the area. */
function fittingSize(text: string, { area, createFont }: FieldPainting): number {
  const { width, height } = createFont(1).measureString(text);
  const fits = (size: number) => size * width <= area.width && size * height <= area.height;
  return sizes.findLast(fits) ?? sizes[0];
}

interface FieldOption {
  /** What the field's value calls it. */
  readonly name: string;
  readonly text: string;
}

function readOptions(field: PdfDictionary, first = 0): FieldOption[] {
  const options = field.getValue("Opt");
  if (!(options instanceof PdfArray)) return [];
  const start = Math.max(0, first);
  return options.elements.slice(start, start + maxFieldLength).map((element) => {
    const option = dereference(element);
    const [name, text] = option instanceof PdfArray ? option.elements : [option, option];
    return { name: textOf(name), text: textOf(text) };
  });
}

const longTexts = new StreamFacts((stream) => shortText(stream.getDecompressedData()));

/** The text of a string, or of a stream that stands for a long one. */
export function textOf(value: IPdfPrimitive | undefined): string {
  const source = dereference(value);
  if (source instanceof PdfStream) return longTexts.of(source);
  return source instanceof PdfString ? shortText(source.data) : "";
}

function shortText(data: Uint8Array): string {
  return PdfString.fromBytes(data.subarray(0, 2 * maxFieldLength)).value.slice(0, maxFieldLength);
}

export function numberOf(value: IPdfPrimitive | undefined): number {
  return value instanceof PdfNumber ? value.intValue : 0;
}
