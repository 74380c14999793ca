// ISO 32000-2, 12.5.6.13: ink annotations.

import { PdfRectangle } from "../../geometry.ts";
import { PdfPath } from "../../graphics/pdf-path.ts";
import { dereference, PdfArray, type PdfDictionary } from "../../primitives/index.ts";
import type { Appearance } from "../annotation-entries.ts";
import { drawAppearance, readLineTools, toPoints } from "./drawing.ts";

/** Lines drawn by hand. */
export function paintInk(annotation: PdfDictionary): Appearance | undefined {
  const { pen, width } = readLineTools(annotation);
  const lists = annotation.getArray("InkList")?.elements.map(dereference) ?? [];
  // An entry that is no array becomes a line without points, so it does not stop the others from
  // being drawn.
  const lines = lists.map((list) => toPoints(list instanceof PdfArray ? list : undefined));
  // One line with two points is enough to go on. An empty list ends here too, before a box is
  // sought around no points.
  if (!pen || lines.every((line) => line.length < 2)) return undefined;
  pen.isRound = true;
  // The negative inset enlarges the box: a pen of width 4 reaches 2 beyond the points, and the box
  // leaves 4.
  const bounds = PdfRectangle.around(lines.flat()).inset(-width);
  return drawAppearance(annotation, bounds, (graphics) => {
    for (const line of lines) {
      const path = new PdfPath();
      path.addLines(line);
      graphics.drawPath(path, { pen });
    }
  });
}
