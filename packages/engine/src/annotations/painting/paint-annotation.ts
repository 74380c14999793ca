import type { TextFonts } from "../../lettering/text-fonts.ts";
import type { PdfPageRotateAngle } from "../../pages/pdf-page-settings.ts";
import type { PdfDictionary } from "../../primitives/index.ts";
import type { Appearance } from "../annotation-entries.ts";
import { paintFreeText } from "./free-text.ts";
import { paintInk } from "./ink.ts";
import { paintLine } from "./line.ts";
import { paintMarkup } from "./markup.ts";
import { paintNote } from "./note.ts";
import { paintPolygon, paintPolyline } from "./polygon.ts";
import { paintSquareOrCircle } from "./square-circle.ts";

type Painter = (
  annotation: PdfDictionary,
  rotation: PdfPageRotateAngle,
  fonts: TextFonts,
) => Appearance | undefined;

const painters = new Map<string | undefined, Painter>([
  ["highlight", (annotation, rotation) => paintMarkup(annotation, "highlight", rotation)],
  ["underline", (annotation, rotation) => paintMarkup(annotation, "underline", rotation)],
  ["squiggly", (annotation, rotation) => paintMarkup(annotation, "squiggly", rotation)],
  ["strikeout", (annotation, rotation) => paintMarkup(annotation, "strikethrough", rotation)],
  ["text", paintNote],
  ["square", (annotation) => paintSquareOrCircle(annotation, false)],
  ["circle", (annotation) => paintSquareOrCircle(annotation, true)],
  ["polygon", paintPolygon],
  ["polyline", paintPolyline],
  ["line", (annotation, _, fonts) => paintLine(annotation, fonts)],
  ["ink", paintInk],
  ["freetext", (annotation, _, fonts) => paintFreeText(annotation, fonts)],
]);

/**
 * The one look that an annotation's entries give it, for the file that it is saved in and for pages that it is made a
 * part of; undefined for kinds that only their own appearance shows. `rotation` is the page's.
 */
export function paintAnnotation(
  annotation: PdfDictionary,
  rotation: PdfPageRotateAngle,
  fonts: TextFonts,
): Appearance | undefined {
  return painters.get(annotation.getName("Subtype")?.toLowerCase())?.(annotation, rotation, fonts);
}
