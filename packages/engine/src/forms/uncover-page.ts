import { isShown } from "../annotations/annotation-flags.ts";
import { PdfAppearance } from "../annotations/pdf-appearance.ts";
import { ContentReader } from "../content/content-reader.ts";
import type { PdfRectangle } from "../geometry.ts";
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
import { drawFieldBox } from "./field-box.ts";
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
  const style = readFieldStyle(widget, form.dictionary);
  const present = readLook(widget);
  if (!style.backColor && !present?.isFilled) return;
  const { graphics } = page;
  const type = getWidgetType(widget);
  // What a button shows, or a signature, is no value that could change.
  const isPicture = type === "pushButton" || type === "signatureField";
  const picture = isPicture && createAnnotationOverlay(page, (each) => each === widget);
  if (picture) {
    drawOverlay(picture, page, graphics);
    new PdfAppearance(widget).normal = new PdfTemplate(bounds.width, bounds.height);
  } else {
    const box = new PdfTemplate(bounds.width, bounds.height);
    // The field keeps its border.
    drawFieldBox(box.graphics!, { ...style, borderColor: undefined }, isRoundButton(widget));
    graphics.drawPdfTemplate(box, bounds.location);
  }
  // Fields may share it.
  const look = new PdfDictionary(widget.getDictionary("MK"));
  look.remove("BG");
  widget.addItems("MK", look);
  if (isPicture) return;
  const states = listStates(widget).map(
    (state) => [state, drawButtonState(widget, form, state !== "Off")] as const,
  );
  // Forms may show a text in another way than it is kept, such as a price or a date.
  const text = type === "listBox" ? undefined : present?.text;
  const drawn = states.length > 0 ? new Map(states) : (text ?? drawField(widget, form)?.template);
  if (drawn) new PdfAppearance(widget).normal = drawn;
}

/** What fills areas, and what leaves no more than their outlines. */
const outlines = new Map(
  Object.entries({
    ...{ f: "n", F: "n", "f*": "n", B: "S", "B*": "S", b: "s", "b*": "s" },
    ...{ sh: "", Do: "", BI: "", ID: "" },
  }),
);

interface PresentLook {
  /** Whether there is more than lines and the field's text. */
  readonly isFilled: boolean;
  /** Those alone; undefined where no text is shown. */
  readonly text: PdfTemplate | undefined;
}

/** What a field looks like as far as its file has it drawn. */
function readLook(widget: PdfDictionary): PresentLook | undefined {
  const looks = widget.getDictionary("AP")?.getDictionary("N");
  const look = looks instanceof PdfStream ? looks : looks?.resolve("Off");
  if (!(look instanceof PdfStream)) return undefined;
  const data = look.getReadableData();
  const reader = new ContentReader(data);
  const text = PdfStream.fromSource(look, new Uint8Array());
  text.clearStream();
  let [isFilled, hasText, depth, start] = [false, false, 0, 0];
  for (let operator = reader.next(); operator !== undefined; operator = reader.next()) {
    // The text stands between these two, and the marks of what is chosen.
    if (operator === "BMC" || operator === "BDC") depth++;
    else if (operator === "EMC") depth--;
    else if (operator === "Tj" || operator === "TJ") hasText = true;
    const outline = outlines.get(operator);
    if (outline !== undefined && depth === 0) isFilled = true;
    text.write(outline === undefined ? data.subarray(start, reader.position) : `\n${outline}`);
    start = reader.position;
  }
  const isUsable = hasText && look.getRectangle("BBox");
  return { isFilled, text: isUsable ? PdfTemplate.fromPdfStream(text) : undefined };
}
