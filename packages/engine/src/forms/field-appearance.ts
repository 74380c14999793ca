import type { PdfFont } from "../fonts/font.ts";
import { PdfStandardFont } from "../fonts/standard-font.ts";
import { PdfRectangle, PdfTransformationMatrix } from "../geometry.ts";
import { PdfSolidBrush } from "../graphics/pdf-brush.ts";
import type { PdfGraphics } from "../graphics/pdf-graphics.ts";
import { PdfTemplate } from "../graphics/pdf-template.ts";
import { readShortText } from "../lettering/read-text.ts";
import { drawLine } from "../lettering/text-box.ts";
import { TextFonts } from "../lettering/text-fonts.ts";
import { type PdfDictionary, PdfName, type PdfStream } from "../primitives/index.ts";
import { drawFieldBox } from "./field-box.ts";
import { describeContent } from "./field-content.ts";
import { type PdfFieldStyle, readFieldStyle } from "./field-style.ts";
import { getFieldType, parentsOf } from "./field-tree.ts";

/**
 * Draws a field from its value if it has no appearance, or if its form says that the present ones are out of date. It
 * leaves buttons that only trigger something and signatures alone.
 */
export function createFieldAppearance(
  widget: PdfDictionary,
  form: PdfDictionary | undefined,
  present: PdfStream | undefined,
): PdfStream | undefined {
  const isOutdated = form?.getBoolean("NeedAppearances") === true;
  if (!isOutdated && hasAppearance(widget)) return undefined;
  const type = getFieldType([widget, ...parentsOf(widget)]);
  if (type === "checkBox" || type === "radioButton") {
    // The states of a button never go out of date.
    if (present) return undefined;
    const state = widget.resolve("AS") ?? widget.getValue("V");
    const isOn = state instanceof PdfName && state.value !== "Off";
    return drawButtonState(widget, form, isOn).element;
  }
  if (type === "pushButton") return undefined;
  // Letters that may not be seen are better shown as they were, and where there is nothing else, left out.
  const chooseFont: FontChoice = (fonts, name, text) =>
    present ? fonts.findReliable(name, text) : fonts.findClosest(name, text);
  return drawContent(widget, form, chooseFont, false)?.element;
}

export function hasRoom(widget: PdfDictionary): boolean {
  const { width = 0, height = 0 } = widget.getRectangle("Rect") ?? {};
  return width > 0 && height > 0;
}

export function hasAppearance(widget: PdfDictionary): boolean {
  return widget.getDictionary("AP")?.getDictionary("N") !== undefined;
}

/** What a field shows in one place; undefined for a signature, and where no font at hand has all letters. */
export function drawField(
  widget: PdfDictionary,
  form: PdfDictionary | undefined,
): PdfTemplate | undefined {
  return drawContent(widget, form, (fonts, name, text) => fonts.find(name, text));
}

type FontChoice = (fonts: TextFonts, name: string, text: string) => PdfFont | undefined;

/**
 * Renderers that draw a field themselves begin its text right beside the border; most programs leave as much room again.
 */
function drawContent(
  widget: PdfDictionary,
  form: PdfDictionary | undefined,
  chooseFont: FontChoice,
  hasPadding = true,
): PdfTemplate | undefined {
  const style = readFieldStyle(widget, form);
  const content = describeContent(widget, style);
  const font = content && chooseFont(TextFonts.of(form), style.fontName, content.text);
  if (!font) return undefined;
  return drawWidget(widget, style, false, (graphics, area) => {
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
}

/** A check box or radio button, with its sign if it is on. */
export function drawButtonState(
  widget: PdfDictionary,
  form: PdfDictionary | undefined,
  isOn: boolean,
): PdfTemplate {
  const style = readFieldStyle(widget, form);
  const isRadio = getFieldType([widget, ...parentsOf(widget)]) === "radioButton";
  const caption = readShortText(widget.getDictionary("MK")?.get("CA"));
  const sign = /^[!-~¡-þ]/.exec(caption)?.[0] ?? (isRadio ? "l" : "4");
  const isRound = isRadio && sign === "l";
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
