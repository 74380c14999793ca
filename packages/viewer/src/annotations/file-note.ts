/*
 * Reads, creates and moves popup annotations, whose entries hold a single box. The caller writes
 * changes of colour, opacity and texts, which leaves the position to `change`.
 */
import { PdfPopupAnnotation } from "@paperlon/engine";
import { fromCssColor, toCssColor } from "../css-color.ts";
import { toRectangle } from "../layout/box.ts";
import type { NoteEntries } from "./annotation-entries.ts";
import type { FileKind } from "./file-kinds.ts";

export const fileNote: FileKind<NoteEntries> = {
  read(annotation, common) {
    if (!(annotation instanceof PdfPopupAnnotation)) return undefined;
    const { icon, shownBounds, shownColor, annotationFlags } = annotation;
    return {
      ...common,
      type: "stickyNote",
      boxes: [shownBounds],
      color: toCssColor(shownColor),
      icon,
      isHanging: annotationFlags.includes("noRotate"),
    };
  },

  create({ boxes, icon, color }) {
    const note = new PdfPopupAnnotation({ bounds: toRectangle(boxes[0]) });
    note.icon = icon;
    note.color = fromCssColor(color);
    // `read` takes `noRotate` for `isHanging`, so a new note is read back as a hanging one.
    note.annotationFlags = ["print", "noZoom", "noRotate"];
    return note;
  },

  change(note, before, after) {
    const bounds = toRectangle(after.boxes[0]);
    // Compared by value, since a new box object may hold the same numbers.
    if (!bounds.equals(toRectangle(before.boxes[0]))) note.bounds = bounds;
  },
};
