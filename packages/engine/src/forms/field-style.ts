// ISO 32000-2, 12.5.6.19: widget annotations.

import { readColor } from "../annotations/annotation-entries.ts";
import { PdfAnnotationBorder, type PdfBorderStyle } from "../annotations/pdf-annotation-border.ts";
import { findLook } from "../annotations/pdf-appearance.ts";
import type { PdfRectangle } from "../geometry.ts";
import type { PdfColor } from "../graphics/pdf-color.ts";
import { readShortText } from "../lettering/read-text.ts";
import { readTextStyle, type TextStyle } from "../lettering/text-style.ts";
import type { PdfDictionary } from "../primitives/index.ts";

/** How a field looks in one place, whatever its value. */
export interface PdfFieldStyle extends TextStyle {
  /** Undefined without a background. */
  readonly backColor: PdfColor | undefined;
  /** Undefined without a border. */
  readonly borderColor: PdfColor | undefined;
  readonly borderWidth: number;
  readonly borderStyle: PdfBorderStyle;
  /** Lengths of dashes and gaps in turn, in points. */
  readonly dashArray: readonly number[];
  /** How far the field is turned to the left, in degrees: a multiple of 90. */
  readonly rotation: number;
}

export function readFieldStyle(
  widget: PdfDictionary,
  form: PdfDictionary | undefined,
): PdfFieldStyle {
  const look = widget.getDictionary("MK");
  const border = new PdfAnnotationBorder(widget);
  const rotation = look?.getNumber("R") ?? findTurn(widget);
  return {
    ...readTextStyle(widget, form),
    backColor: look && readColor(look, "BG"),
    borderColor: look && readColor(look, "BC"),
    borderWidth: border.width,
    borderStyle: border.borderStyle,
    dashArray: border.dashArray,
    rotation: rotation % 90 === 0 ? ((rotation % 360) + 360) % 360 : 0,
  };
}

/** What stands on a button, or names its sign. */
export function readCaption(widget: PdfDictionary): string {
  return readShortText(widget.getDictionary("MK")?.get("CA"));
}

/** By how many degrees the present appearance stands turned to the left. */
function findTurn(widget: PdfDictionary): number {
  const matrix = findLook(widget, "N")?.getArray("Matrix")?.toNumbers(6);
  const [a = 1, b = 0] = matrix ?? [];
  return (Math.atan2(b, a) * 180) / Math.PI;
}

/** How many options a list box has room for; a line is somewhat higher than its letters. */
export function countRows(bounds: PdfRectangle, style: PdfFieldStyle): number {
  const height = style.rotation % 180 === 0 ? bounds.height : bounds.width;
  return Math.floor((height - 4 * style.borderWidth) / (1.2 * (style.fontSize || 12)));
}
