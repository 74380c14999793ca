// ISO 32000-2, 12.7: the appearance of variable text.

import { PdfStandardFont } from "../fonts/standard-font.ts";
import { PdfRectangle, PdfTransformationMatrix } from "../geometry.ts";
import { PdfSolidBrush } from "../graphics/pdf-brush.ts";
import type { PdfGraphics } from "../graphics/pdf-graphics.ts";
import { PdfTemplate } from "../graphics/pdf-template.ts";
import { drawLine } from "../lettering/text-box.ts";
import type { TextFonts } from "../lettering/text-fonts.ts";
import { type PdfDictionary, PdfName, PdfStream } from "../primitives/index.ts";
import { readSign } from "./check-sign.ts";
import { drawFieldBox } from "./field-box.ts";
import { describeContent } from "./field-content.ts";
import { type PdfFieldStyle, readFieldStyle } from "./field-style.ts";
import { getWidgetType } from "./field-tree.ts";

/** What fields share. */
export interface FormLook {
  /** Undefined for a document without a form. */
  readonly dictionary: PdfDictionary | undefined;
  readonly fonts: TextFonts;
}

/**
 * Draws a field from its value if it has no appearance, or if its form says that the present ones are out of date. The
 * icons of buttons never are, and it leaves signatures alone.
 */
export function createFieldAppearance(
  widget: PdfDictionary,
  form: FormLook,
  present: PdfStream | undefined,
): PdfStream | undefined {
  const isOutdated = form.dictionary?.getBoolean("NeedAppearances") === true;
  if (!isOutdated && hasAppearance(widget)) return undefined;
  const type = getWidgetType(widget);
  if (type === "checkBox" || type === "radioButton") {
    const state = widget.resolve("AS") ?? widget.getValue("V");
    const isOn = state instanceof PdfName && state.value !== "Off";
    return drawButtonState(widget, form, isOn).element;
  }
  if (type === "pushButton" && present) return undefined;
  const drawn = drawField(widget, form, false);
  // Letters that may not be seen are better shown as they were.
  return drawn?.isWhole || !present ? drawn?.template.element : undefined;
}

export function hasRoom(widget: PdfDictionary): boolean {
  const { width = 0, height = 0 } = widget.getRectangle("Rect") ?? {};
  return width > 0 && height > 0;
}

export function hasAppearance(widget: PdfDictionary): boolean {
  return widget.getDictionary("AP")?.getDictionary("N") !== undefined;
}

/** The states that a button has an appearance for; none for other fields. */
export function listStates(widget: PdfDictionary): string[] {
  const normal = widget.getDictionary("AP")?.getDictionary("N");
  if (!normal || normal instanceof PdfStream) return [];
  return Array.from(normal.entries(), ([state]) => state);
}

/**
 * What a text or a choice shows in one place, and whether all programs see it whole; undefined for other fields. Renderers
 * that draw a field themselves begin its text right beside the border; most programs leave as much room again.
 */
export function drawField(
  widget: PdfDictionary,
  form: FormLook,
  hasPadding = true,
): { readonly template: PdfTemplate; readonly isWhole: boolean } | undefined {
  const style = readFieldStyle(widget, form.dictionary);
  const content = describeContent(widget, style);
  if (!content) return undefined;
  const font = form.fonts.get(style.fontName);
  const template = drawWidget(widget, style, false, (graphics, area) => {
    const { writer } = graphics.helper;
    // Other programs replace what stands between these two when the value changes.
    writer.writeOperator("/Tx BMC");
    content.draw({
      graphics,
      area,
      font,
      fontSize: style.fontSize,
      brush: new PdfSolidBrush(style.foreColor),
      alignment: style.textAlignment,
      padding: hasPadding ? area.x : 0,
    });
    writer.writeOperator("EMC");
  });
  return { template, isWhole: font.canShow(content.text) };
}

/** Whether a field's box is a circle. */
export function isRoundButton(widget: PdfDictionary): boolean {
  return getWidgetType(widget) === "radioButton" && readSign(widget) === "l";
}

/** A check box or radio button, with its sign if it is on. */
export function drawButtonState(widget: PdfDictionary, form: FormLook, isOn: boolean): PdfTemplate {
  const style = readFieldStyle(widget, form.dictionary);
  const sign = readSign(widget);
  const isRound = isRoundButton(widget);
  return drawWidget(widget, style, isRound, (graphics, area) => {
    if (!isOn) return;
    const { x, y, width, height } = area;
    const brush = new PdfSolidBrush(style.foreColor);
    if (isRound) {
      const dot = new PdfRectangle(x + width / 4, y + height / 4, width / 2, height / 2);
      graphics.drawEllipse(dot, { brush });
      return;
    }
    const font = new PdfStandardFont("zapfDingbats", 12);
    const fontSize = style.fontSize || Math.min(width, height);
    drawLine({ graphics, area, brush, font, fontSize, alignment: "center" }, sign);
  });
}

/** The widget's box, then what stands in it, turned the way the widget says. */
function drawWidget(
  widget: PdfDictionary,
  style: PdfFieldStyle,
  isRound: boolean,
  draw: (graphics: PdfGraphics, area: PdfRectangle) => void,
): PdfTemplate {
  const { width, height } = widget.getRectangle("Rect") ?? new PdfRectangle(0, 0, 0, 0);
  const isOnSide = style.rotation % 180 !== 0;
  const template = isOnSide ? new PdfTemplate(height, width) : new PdfTemplate(width, height);
  if (style.rotation !== 0) {
    const { elements } = PdfTransformationMatrix.quarterTurn(style.rotation);
    template.element.setArray("Matrix", elements);
  }
  const graphics = template.graphics!;
  draw(graphics, drawFieldBox(graphics, style, isRound));
  return template;
}
