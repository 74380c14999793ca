import { isShown } from "../annotations/annotation-flags.ts";
import { PdfAppearance } from "../annotations/pdf-appearance.ts";
import { ContentReader } from "../content/content-reader.ts";
import type { PdfRectangle } from "../geometry.ts";
import { PdfSolidBrush } from "../graphics/pdf-brush.ts";
import { PdfTemplate } from "../graphics/pdf-template.ts";
import type { PdfPage } from "../pages/pdf-page.ts";
import { PdfDictionary, PdfStream } from "../primitives/index.ts";
import { createAnnotationOverlay, drawOverlay } from "./annotation-overlay.ts";
import {
  drawButtonState,
  drawField,
  type FormLook,
  isRoundButton,
  listStates,
} from "./field-appearance.ts";
import { readFieldStyle } from "./field-style.ts";
import { getWidgetType } from "./field-tree.ts";

/**
 * Programs paint fields above everything else. So what is opaque of those in some areas becomes a part of the page, to be drawn
 * on. The fields keep their values, which are seen on top.
 */
export function uncoverPage(page: PdfPage, areas: readonly PdfRectangle[], form: FormLook): void {
  for (const widget of page.helper.annotations) {
    const place = widget.getName("Subtype") === "Widget" && widget.getRectangle("Rect");
    if (!place || !isShown(widget)) continue;
    const bounds = page.helper.fromNative.transformBounds(place);
    if (areas.some((area) => bounds.intersection(area))) uncover(widget, page, bounds, form);
  }
}

function uncover(widget: PdfDictionary, page: PdfPage, bounds: PdfRectangle, form: FormLook): void {
  const { backColor } = readFieldStyle(widget, form.dictionary);
  if (!backColor && !hasFilledLook(widget)) return;
  const { graphics } = page;
  const type = getWidgetType(widget);
  // What a button shows, or a signature, is no value that could change.
  const isPicture = type === "pushButton" || type === "signatureField";
  const picture = isPicture && createAnnotationOverlay(page, (each) => each === widget);
  if (picture) {
    drawOverlay(picture, page, graphics);
    new PdfAppearance(widget).normal = new PdfTemplate(bounds.width, bounds.height);
  } else if (backColor) {
    const brush = new PdfSolidBrush(backColor);
    if (isRoundButton(widget)) graphics.drawEllipse(bounds, { brush });
    else graphics.drawRectangle(bounds, { brush });
  }
  // Fields may share it.
  const look = new PdfDictionary(widget.getDictionary("MK"));
  look.remove("BG");
  widget.addItems("MK", look);
  if (isPicture) return;
  const states = listStates(widget).map(
    (state) => [state, drawButtonState(widget, form, state !== "Off")] as const,
  );
  const drawn = states.length > 0 ? new Map(states) : drawField(widget, form)?.template;
  if (drawn) new PdfAppearance(widget).normal = drawn;
}

const fillingOperators = /^(f|F|f\*|B|B\*|b|b\*|sh|Do|ID)$/;

/** Whether a field paints more than lines and its text, as far as its file has it drawn. */
function hasFilledLook(widget: PdfDictionary): boolean {
  const looks = widget.getDictionary("AP")?.getDictionary("N");
  const look = looks instanceof PdfStream ? looks : looks?.resolve("Off");
  if (!(look instanceof PdfStream)) return false;
  const reader = new ContentReader(look.getReadableData());
  let depth = 0;
  for (let operator = reader.next(); operator !== undefined; operator = reader.next()) {
    // The text stands between these two.
    if (operator === "BMC" || operator === "BDC") depth++;
    else if (operator === "EMC") depth--;
    else if (depth === 0 && fillingOperators.test(operator)) return true;
  }
  return false;
}
