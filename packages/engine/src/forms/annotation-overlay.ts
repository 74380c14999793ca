// ISO 32000-2, 12.5.5: appearance streams.

import type { Appearance } from "../annotations/annotation-entries.ts";
import { hasFlag, isShown } from "../annotations/annotation-flags.ts";
import { paintAnnotation } from "../annotations/painting/paint-annotation.ts";
import { findLook } from "../annotations/pdf-appearance.ts";
import { checkLimit } from "../compression/decoded-bytes.ts";
import { formatMatrix } from "../content/number-format.ts";
import { PdfPoint, PdfTransformationMatrix } from "../geometry.ts";
import type { PdfGraphics } from "../graphics/pdf-graphics.ts";
import { PdfTemplate } from "../graphics/pdf-template.ts";
import { TextFonts } from "../lettering/text-fonts.ts";
import { maxDrawnBytes } from "../limits.ts";
import type { PdfPage } from "../pages/pdf-page.ts";
import { type PdfPageRotateAngle, toDegrees } from "../pages/pdf-page-settings.ts";
import {
  PdfArray,
  PdfDictionary,
  PdfReferenceHolder,
  PdfStream,
  StreamFacts,
} from "../primitives/index.ts";
import { createFieldAppearance, type FormLook } from "./field-appearance.ts";

/** What a page's annotations and form fields, or some of them, look like as one form in the page's own coordinates. */
export function createAnnotationOverlay(
  page: PdfPage,
  isIncluded = (_annotation: PdfDictionary) => true,
): PdfStream | undefined {
  const { annotations, displayedBox, document } = page.helper;
  const forms = new PdfDictionary();
  const groups = new PdfDictionary();
  const drawings: string[] = [];
  let drawnBytes = 0;
  const interactiveForm = {
    dictionary: document?.helper.catalog.getDictionary("AcroForm"),
    fonts: TextFonts.of(document),
  };
  for (const annotation of [...annotations].filter(isVisible).filter(isIncluded).sort(fieldsLast)) {
    // One that was changed gets its new look when it is saved.
    for (const prepare of annotation.beginSaveHooks) prepare();
    const appearance = getAppearance(annotation, interactiveForm, page.rotation);
    const turn = hasFlag(annotation, "noRotate") ? toDegrees(page.rotation) : 0;
    const matrix = appearance && getPlace(appearance, turn);
    if (!matrix) continue;
    const { form } = appearance;
    // What was drawn just now is still held plain.
    if (form.compress) drawnBytes += form.dataStream.length;
    checkLimit(drawnBytes, maxDrawnBytes);
    const isIsolated = form.getDictionary("Group")?.getBoolean("I");
    const isReady = !isIsolated && form.getName("Subtype") === "Form";
    const name = `A${forms.count}`;
    forms.addItems(name, new PdfReferenceHolder(isReady ? form : contentForms.of(form)));
    const drawing = `q ${formatMatrix(matrix)}cm /${name} Do Q`;
    const group = annotation.getDictionary("OC") && annotation.get("OC");
    if (group) groups.addItems(name, group);
    drawings.push(group ? `/OC /${name} BDC ${drawing} EMC` : drawing);
  }
  if (drawings.length === 0) return undefined;

  const resources = new PdfDictionary();
  resources.addItems("XObject", forms);
  if (groups.count > 0) resources.addItems("Properties", groups);
  const overlay = new PdfStream();
  overlay.setName("Type", "XObject");
  overlay.setName("Subtype", "Form");
  overlay.addItems("BBox", PdfArray.fromRectangle(displayedBox));
  overlay.addItems("Resources", resources);
  overlay.write(drawings.join("\n"));
  return overlay;
}

/** Draws an overlay on its page, where its annotations and fields lie. */
export function drawOverlay(overlay: PdfStream, page: PdfPage, graphics: PdfGraphics): void {
  const { x, y } = page.helper.displayedBox;
  graphics.drawPdfTemplate(PdfTemplate.fromPdfStream(overlay), new PdfPoint(-x, y));
}

function isVisible(annotation: PdfDictionary): boolean {
  return annotation.getName("Subtype") !== "Popup" && isShown(annotation);
}

const isField = (annotation: PdfDictionary) => annotation.getName("Subtype") === "Widget";

/** The order in which viewers paint. */
function fieldsLast(a: PdfDictionary, b: PdfDictionary): number {
  return Number(isField(a)) - Number(isField(b));
}

function getAppearance(
  annotation: PdfDictionary,
  interactiveForm: FormLook,
  rotation: PdfPageRotateAngle,
): Appearance | undefined {
  const bounds = annotation.getRectangle("Rect");
  if (!bounds) return undefined;
  const present = findLook(annotation, "N");
  const form = isField(annotation)
    ? (createFieldAppearance(annotation, interactiveForm, present) ?? present)
    : present;
  return form ? { form, bounds } : paintAnnotation(annotation, rotation, interactiveForm.fonts);
}

/**
 * Appearances as a page's content can show them. There a form needs its subtype, which viewers don't miss in an
 * appearance. They also let one mix with the page even where it is a group that asks to be isolated: the colour of a
 * highlight would hide its text.
 */
const contentForms = new StreamFacts((form) => {
  const copy = PdfStream.fromSource(form, form.dataStream);
  copy.compress = form.compress;
  copy.setName("Subtype", "Form");
  const group = form.getDictionary("Group");
  if (group) copy.addItems("Group", new PdfDictionary(group)).remove("I");
  return copy;
});

/**
 * Fits the box that an appearance fills, as its own matrix turns it, into its bounds. A page that is turned by an angle
 * may leave it upright: then it stands on the corner that was its top left.
 */
function getPlace(
  { form, bounds }: Appearance,
  angle: number,
): PdfTransformationMatrix | undefined {
  const box = form.getRectangle("BBox");
  if (!box) return undefined;
  const own = PdfTransformationMatrix.fromNumbers(form.getArray("Matrix")?.toNumbers(6));
  const { x, y, width, height } = (own ?? PdfTransformationMatrix.identity).transformBounds(box);
  const [scaleX, scaleY] = [bounds.width / width, bounds.height / height];
  const fit = PdfTransformationMatrix.placing(
    bounds.x - x * scaleX,
    bounds.y - y * scaleY,
    scaleX,
    scaleY,
  );
  const matrix = angle === 0 ? fit : fit.multiply(turnAround(bounds.x, bounds.maxY, angle));
  return matrix.elements.every((element) => Math.abs(element) < maxElement) ? matrix : undefined;
}

/** Above this a number has no plain decimal form; an empty box leads to infinite ones. */
const maxElement = 1e9;

/** A turn to the left that leaves a point where it is. */
function turnAround(x: number, y: number, angle: number): PdfTransformationMatrix {
  return PdfTransformationMatrix.placing(-x, -y)
    .multiply(PdfTransformationMatrix.rotation(angle))
    .multiply(PdfTransformationMatrix.placing(x, y));
}
