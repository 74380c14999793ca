/*
 * Reads and creates text markup annotations; one object serves every mark type, since the type is
 * just a value that is carried along. Later changes of colour, opacity and texts are written by
 * the caller.
 */
import { PdfTextMarkupAnnotation } from "@paperlon/engine";
import { fromCssColor, toCssColor } from "../css-color.ts";
import { toRectangle } from "../layout/box.ts";
import type { MarkEntries } from "./annotation-entries.ts";
import type { FileKind } from "./file-kinds.ts";

export const fileMark: FileKind<MarkEntries> = {
  read(annotation, common) {
    if (!(annotation instanceof PdfTextMarkupAnnotation)) return undefined;
    const { textMarkupAnnotationType: type, boundsCollection: boxes, shownColor } = annotation;
    return { ...common, type, boxes, color: toCssColor(shownColor) };
  },

  create({ type, boxes, color }) {
    const lines = boxes.map(toRectangle);
    const mark = new PdfTextMarkupAnnotation({ bounds: lines[0], color: fromCssColor(color) });
    // The constructor got the first line only; a mark over several lines needs the whole list.
    mark.boundsCollection = lines;
    mark.textMarkupAnnotationType = type;
    mark.annotationFlags = ["print"];
    return mark;
  },

  // It stays with its text.
  change() {},
};
