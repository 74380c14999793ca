// ISO 32000-2, 12.5.6.6: free text annotations.

import { PdfSolidBrush } from "../../graphics/pdf-brush.ts";
import { PdfPath } from "../../graphics/pdf-path.ts";
import { readShortText } from "../../lettering/read-text.ts";
import { drawParagraphs } from "../../lettering/text-box.ts";
import type { TextFonts } from "../../lettering/text-fonts.ts";
import { readTextStyle } from "../../lettering/text-style.ts";
import type { PdfDictionary } from "../../primitives/index.ts";
import { type Appearance, readColor } from "../annotation-entries.ts";
import { createBorderPen, PdfAnnotationBorder } from "../pdf-annotation-border.ts";
import { drawAppearance, flip, inset, readInsets, toPoints } from "./drawing.ts";

/** Text typed onto the page, in a box that may have a line leading away from it. */
export function paintFreeText(annotation: PdfDictionary, fonts: TextFonts): Appearance | undefined {
  const rectangle = annotation.getRectangle("Rect");
  // Without a rectangle there is no place to draw, so nothing is painted.
  if (!rectangle) return undefined;
  const bounds = flip(rectangle);
  // After the flip y is the upper edge, so the top inset is added to y. When the insets are
  // unusable, the zeros leave the box as large as the whole rectangle.
  const box = inset(bounds, readInsets(annotation) ?? [0, 0, 0, 0]);
  const border = new PdfAnnotationBorder(annotation);
  const { fontName, fontSize, foreColor, textAlignment } = readTextStyle(annotation, undefined);
  const pen = createBorderPen(foreColor, border);
  const background = readColor(annotation, "C");
  const text = readShortText(annotation.get("Contents"));
  return drawAppearance(annotation, bounds, (graphics) => {
    const leader = new PdfPath();
    // The leader's points count from the page's origin, as the bounds do, so they need no shift.
    // Without the entry the path stays empty.
    leader.addLines(toPoints(annotation.getArray("CL")));
    if (pen) graphics.drawPath(leader, { pen });
    const brush = background && new PdfSolidBrush(background);
    // A pen covers half its width on either side of the edge. With a width of 2 the box shrinks by
    // 1, which keeps the stroke within it. Coming after the leader, the background covers whatever
    // part of it runs into the box.
    graphics.drawRectangle(box.inset(border.width / 2), { pen, brush });
    // The border takes up one width inside the box, and the text keeps one more width clear of it.
    const place = {
      graphics,
      area: box.inset(2 * border.width),
      brush: new PdfSolidBrush(foreColor),
      alignment: textAlignment,
      font: fonts.get(fontName),
      fontSize,
    };
    drawParagraphs(place, text);
  });
}
