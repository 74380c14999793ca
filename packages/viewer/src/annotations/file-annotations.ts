import {
  type PdfAnnotation,
  type PdfDocument,
  PdfPopupAnnotation,
  PdfTextMarkupAnnotation,
} from "@paperlon/engine";
import { fromCssColor, toCssColor } from "../css-color.ts";
import { toRectangle } from "../layout/box.ts";
import type {
  AnnotationChange,
  AnnotationEntries,
  AnnotationRecord,
} from "./annotation-entries.ts";

/** The marks and notes that are to be seen on a page, from the bottom up. */
export function readAnnotations(document: PdfDocument, pageNumber: number): AnnotationRecord[] {
  const { annotations } = document.pages.at(pageNumber - 1);
  const records: AnnotationRecord[] = [];
  for (const annotation of annotations) {
    const entries = readEntries(annotation);
    const flags = annotation.annotationFlags;
    if (!entries || flags.includes("hidden") || flags.includes("noView")) continue;
    records.push({
      place: annotations.placeOf(annotation),
      answers: annotations.placesOfAnswers(annotation),
      isLocked: flags.includes("locked"),
      entries,
    });
  }
  return records;
}

function readEntries(annotation: PdfAnnotation): AnnotationEntries | undefined {
  const { opacity } = annotation;
  if (annotation instanceof PdfTextMarkupAnnotation) {
    const { textMarkupAnnotationType: type, boundsCollection: boxes, shownColor } = annotation;
    return { type, boxes, color: toCssColor(shownColor), opacity, text: "" };
  }
  if (!(annotation instanceof PdfPopupAnnotation)) return undefined;
  const { icon, shownBounds, shownColor, text, annotationFlags } = annotation;
  return {
    type: "stickyNote",
    boxes: [shownBounds],
    color: toCssColor(shownColor),
    opacity,
    text,
    icon,
    isHanging: annotationFlags.includes("noRotate"),
  };
}

/** Makes changes in a document as it was opened, and leaves alone what they don't name. */
export function writeAnnotations(
  document: PdfDocument,
  changes: readonly AnnotationChange[],
): void {
  // All are looked up first, since removing one moves the others.
  const found = changes.map((change) => {
    const { annotations } = document.pages.at(change.pageNumber - 1);
    return { ...change, annotations, annotation: annotations.atPlace(change.place ?? -1) };
  });
  for (const { annotations, annotation, before, after } of found) {
    if (!before && after) annotations.add(createAnnotation(after));
    else if (annotation && !after) annotations.remove(annotation);
    else if (annotation && before && after) changeAnnotation(annotation, before, after);
  }
}

function createAnnotation(entries: AnnotationEntries): PdfAnnotation {
  const boxes = entries.boxes.map(toRectangle);
  const color = fromCssColor(entries.color);
  let annotation: PdfAnnotation;
  if (entries.type === "stickyNote") {
    const note = new PdfPopupAnnotation({ bounds: boxes[0], text: entries.text });
    note.icon = entries.icon;
    note.color = color;
    note.annotationFlags = ["print", "noZoom", "noRotate"];
    annotation = note;
  } else {
    const mark = new PdfTextMarkupAnnotation({ bounds: boxes[0], color });
    mark.boundsCollection = boxes;
    mark.textMarkupAnnotationType = entries.type;
    mark.annotationFlags = ["print"];
    annotation = mark;
  }
  annotation.opacity = entries.opacity;
  annotation.setAppearance = true;
  return annotation;
}

function changeAnnotation(
  annotation: PdfAnnotation,
  before: AnnotationEntries,
  after: AnnotationEntries,
): void {
  if (after.color !== before.color) annotation.color = fromCssColor(after.color);
  if (after.opacity !== before.opacity) annotation.opacity = after.opacity;
  if (after.color !== before.color || after.opacity !== before.opacity) {
    // From now on it looks in every program as it does here.
    annotation.setAppearance = true;
  }
  if (after.type !== "stickyNote") return;
  const bounds = toRectangle(after.boxes[0]);
  if (!bounds.equals(toRectangle(before.boxes[0]))) annotation.bounds = bounds;
  annotation.text = after.text;
}
