// ISO 32000-2, 12.5.6.4: text annotations.

import { PdfRectangle, PdfTransformationMatrix } from "../../geometry.ts";
import { PdfBrushes, PdfSolidBrush } from "../../graphics/pdf-brush.ts";
import { PdfColor } from "../../graphics/pdf-color.ts";
import { PdfPath } from "../../graphics/pdf-path.ts";
import { PdfPen } from "../../graphics/pdf-pen.ts";
import { type PdfPageRotateAngle, toDegrees } from "../../pages/pdf-page-settings.ts";
import { type PdfDictionary, PdfName, PdfString } from "../../primitives/index.ts";
import { type Appearance, readColor } from "../annotation-entries.ts";
import { hasFlag } from "../annotation-flags.ts";
import { drawAppearance } from "./drawing.ts";
import { noteIcons, noteLineWidth, type PdfPopupIcon } from "./note-icons.ts";

export function readIcon(annotation: PdfDictionary): PdfPopupIcon {
  const value = annotation.resolve("Name");
  const name = value instanceof PdfName || value instanceof PdfString ? value.value : "";
  const icons = Object.keys(noteIcons) as PdfPopupIcon[];
  return icons.find((icon) => icon.toLowerCase() === name.toLowerCase()) ?? "note";
}

/** What a note is filled with, also where the file names no colour. */
export function readNoteColor(annotation: PdfDictionary): PdfColor {
  return readColor(annotation, "C") ?? PdfBrushes.gold.color;
}

/** Smaller ones can't be seen, in points. */
const smallestNote = 8;

/** Where a note is seen, in the file's own coordinates. One without a size to speak of gets that of its icon. */
export function readNotePlace(annotation: PdfDictionary): PdfRectangle | undefined {
  const place = annotation.getRectangle("Rect");
  if (!place || Math.min(place.width, place.height) >= smallestNote) return place;
  const { width, height } = noteIcons[readIcon(annotation)].size;
  return new PdfRectangle(place.x, place.maxY - height, width, height);
}

/**
 * The icon in its own space: fitting it into the note's rectangle stretches it. It stands upright on a turned page, where
 * viewers turn others by themselves.
 */
export function paintNote(
  annotation: PdfDictionary,
  rotation: PdfPageRotateAngle,
): Appearance | undefined {
  const bounds = readNotePlace(annotation);
  if (!bounds) return undefined;
  const { box, outline, marks } = noteIcons[readIcon(annotation)];
  const pen = new PdfPen(new PdfColor(0, 0, 0), { width: noteLineWidth });
  const brush = new PdfSolidBrush(readNoteColor(annotation));
  const { form } = drawAppearance(annotation, box, (graphics) => {
    graphics.drawPath(PdfPath.fromData(outline), { pen, brush });
    graphics.drawPath(PdfPath.fromData(marks), { pen });
  });
  const turn = hasFlag(annotation, "noRotate") ? 0 : toDegrees(rotation);
  if (turn !== 0) form.setArray("Matrix", PdfTransformationMatrix.quarterTurn(turn).elements);
  return { form, bounds };
}
