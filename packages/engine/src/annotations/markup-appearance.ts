import { PdfPoint, PdfRectangle } from "../geometry.ts";
import { PdfSolidBrush } from "../graphics/pdf-brush.ts";
import { PdfColor } from "../graphics/pdf-color.ts";
import type { PdfGraphics } from "../graphics/pdf-graphics.ts";
import { PdfPath } from "../graphics/pdf-path.ts";
import { PdfPen } from "../graphics/pdf-pen.ts";
import { PdfTemplate } from "../graphics/pdf-template.ts";
import type { PdfDictionary } from "../primitives/index.ts";
import { type Appearance, readColor, readOpacity } from "./annotation-entries.ts";

const yellow = new PdfColor(255, 255, 0);
const black = new PdfColor(0, 0, 0);

/** Marks one line of text, whose box is given. */
type LinePainter = (graphics: PdfGraphics, line: PdfRectangle, color: PdfColor) => void;

/**
 * The keys are matched exactly, capitals included. A missing subtype may be looked up as well and
 * finds no painter.
 */
const linePainters = new Map<string | undefined, LinePainter>([
  [
    "Highlight",
    (graphics, line, color) => graphics.drawRectangle(line, { brush: new PdfSolidBrush(color) }),
  ],
  ["Underline", (graphics, line, color) => drawAcross(graphics, line, line.bottom - 1, color)],
  [
    "StrikeOut",
    (graphics, line, color) => drawAcross(graphics, line, line.y + line.height / 2, color),
  ],
  ["Squiggly", drawWaves],
]);

/** What viewers show for marked text and for notes that have no appearance of their own. */
export function createMarkupAppearance(
  annotation: PdfDictionary,
  place: PdfRectangle,
): Appearance | undefined {
  const kind = annotation.getName("Subtype");
  if (kind === "Text") return createNote(annotation, place);
  const paintLine = linePainters.get(kind);
  const lines = paintLine ? readLines(annotation) : [];
  // Without a complete line there is nothing to draw, and the union below, which has no initial
  // value, would throw on an empty list.
  if (!paintLine || lines.length === 0) return undefined;

  const bounds = lines.reduce((all, line) => all.union(line));
  const template = new PdfTemplate(bounds.width, bounds.height);
  const graphics = template.graphics!;
  const isHighlight = kind === "Highlight";
  // Multiplying lets the dark text beneath a highlight show through, where a normal fill would
  // cover it.
  graphics.setTransparency(readOpacity(annotation), isHighlight ? "multiply" : "normal");
  const color = readColor(annotation, "C") ?? (isHighlight ? yellow : black);
  for (const { x, maxY, width, height } of lines) {
    // Moves the line into the template, measured from its top left. With bounds that reach up to
    // 150, a line whose upper edge is at 130 starts 20 below the top.
    paintLine(graphics, new PdfRectangle(x - bounds.x, bounds.maxY - maxY, width, height), color);
  }
  return { form: template.element, bounds };
}

/** The boxes around the four corners that are given for each line, in the file's own coordinates. */
function readLines(annotation: PdfDictionary): PdfRectangle[] {
  const corners = annotation.getArray("QuadPoints")?.toNumbers() ?? [];
  const lines = [];
  // Eight numbers make a line, and an incomplete rest is dropped: 20 numbers give two lines.
  for (let at = 0; at + 8 <= corners.length; at += 8) {
    const points = [0, 2, 4, 6].map((offset) => {
      return new PdfPoint(corners[at + offset], corners[at + offset + 1]);
    });
    // A box around all four points comes out the same in whatever order the corners are listed.
    lines.push(PdfRectangle.around(points));
  }
  return lines;
}

function drawAcross(graphics: PdfGraphics, line: PdfRectangle, y: number, color: PdfColor): void {
  graphics.drawLine(new PdfPen(color), new PdfPoint(line.x, y), new PdfPoint(line.right, y));
}

function drawWaves(graphics: PdfGraphics, line: PdfRectangle, color: PdfColor): void {
  // A line that is no line of text must not take waves without end.
  const step = Math.max(2, line.width / 1000);
  const points = [];
  for (let x = 0; x <= line.width; x += step) {
    points.push(new PdfPoint(line.x + x, line.bottom - (points.length % 2 === 0 ? 2 : 0)));
  }
  const path = new PdfPath();
  path.addLines(points);
  graphics.drawPath(path, { pen: new PdfPen(color) });
}

const noteSize = 20;

/** A sheet with a few lines and a tail, at the top left of the annotation's rectangle. */
function createNote(annotation: PdfDictionary, place: PdfRectangle): Appearance {
  const template = new PdfTemplate(noteSize, noteSize);
  const graphics = template.graphics!;
  graphics.setTransparency(readOpacity(annotation));
  const pen = new PdfPen(black);
  const brush = new PdfSolidBrush(readColor(annotation, "C") ?? yellow);
  // Pairs of x and y, with y growing down: the sheet ends at 15.5 and the tip of the tail is at
  // 6.5, 19.5. The outline stays half a unit inside the square of 20, so a change of size needs
  // new numbers here too.
  const outline = [0.5, 0.5, 19.5, 0.5, 19.5, 15.5, 8.5, 15.5, 6.5, 19.5, 4.5, 15.5, 0.5, 15.5];
  const corners = [];
  for (let at = 0; at < outline.length; at += 2) {
    corners.push(new PdfPoint(outline[at], outline[at + 1]));
  }
  graphics.drawPolygon(corners, { pen, brush });
  for (const y of [4.25, 8, 11.75])
    graphics.drawLine(pen, new PdfPoint(2.5, y), new PdfPoint(17.5, y));
  // Only the top left corner of the given place counts, not its size. If its upper edge is at 218,
  // the note reaches from 198 to 218.
  return {
    form: template.element,
    bounds: new PdfRectangle(place.x, place.maxY - noteSize, noteSize, noteSize),
  };
}
