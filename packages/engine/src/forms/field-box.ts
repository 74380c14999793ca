/*
 * Paints the background and border of a form field and works out the area that remains for its
 * content. Content has to be drawn after the box, since the fill would cover it. The dividers of
 * cells use a pen made from the same style as the border, so the two match. Coordinates start at
 * the top left, with y growing downwards.
 */
import { createBorderPen } from "../annotations/pdf-annotation-border.ts";
import { PdfPoint, PdfRectangle } from "../geometry.ts";
import { type PdfBrush, PdfBrushes, PdfSolidBrush } from "../graphics/pdf-brush.ts";
import { PdfColor } from "../graphics/pdf-color.ts";
import type { PdfGraphics } from "../graphics/pdf-graphics.ts";
import { PdfPen } from "../graphics/pdf-pen.ts";
import type { PdfFieldStyle } from "./field-style.ts";

/** Draws a field's background and border, and gives what they leave for its value. */
export function drawFieldBox(
  graphics: PdfGraphics,
  style: PdfFieldStyle,
  isRound: boolean,
): PdfRectangle {
  const { backColor, borderWidth, borderStyle } = style;
  const { width, height } = graphics.clientSize;
  const whole = new PdfRectangle(0, 0, width, height);
  const box = isRound ? squareIn(whole) : whole;
  const borderPen = borderPenOf(style);
  const pen = borderStyle === "underline" ? undefined : borderPen;
  const brush = backColor && new PdfSolidBrush(backColor);
  // A stroke lies half on each side of its path, so the path moves in by half the width: a border
  // of 2 is drawn at 1 and covers 0 to 2. Without a pen the fill reaches the rim.
  const outline = box.inset(pen ? borderWidth / 2 : 0);
  if (isRound) graphics.drawEllipse(outline, { pen, brush });
  else if (pen || brush) graphics.drawRectangle(outline, { pen, brush });
  // Only an underlined field gets here with a pen: one line at the bottom, not a frame.
  if (borderPen && !pen) {
    const y = height - borderWidth / 2;
    graphics.drawLine(borderPen, new PdfPoint(0, y), new PdfPoint(width, y));
  }

  // The width is taken off even if no border was drawn.
  if (borderStyle !== "beveled" && borderStyle !== "inset") return box.inset(borderWidth);
  const { white, silver, gray } = PdfBrushes;
  // The first brush is for left and top, the second for right and bottom; gray stands in where
  // there is no background to darken.
  const edges = borderStyle === "beveled" ? [white, shade(backColor) ?? gray] : [gray, silver];
  drawEdges(graphics, box.inset(borderWidth), borderWidth, edges, isRound);
  // Border and edge each take one width: at 1, a field of 100 by 20 leaves 96 by 16.
  return box.inset(2 * borderWidth);
}

/** What is round stays a circle in a field that is wider than high. */
function squareIn({ width, height }: PdfRectangle): PdfRectangle {
  // A field of 100 by 20 gives a square of 20 at x 40, y 0.
  const side = Math.min(width, height);
  return new PdfRectangle((width - side) / 2, (height - side) / 2, side, side);
}

/** Parts a field that has a border into cells. */
export function drawCellBorders(graphics: PdfGraphics, style: PdfFieldStyle, count: number): void {
  const pen = borderPenOf(style);
  const { width, height } = graphics.clientSize;
  // Only inner lines are drawn: 4 cells in a width of 100 give lines at 25, 50 and 75.
  for (let cell = 1; pen && cell < count; cell++) {
    const x = (cell * width) / count;
    graphics.drawLine(pen, new PdfPoint(x, 0), new PdfPoint(x, height));
  }
}

function borderPenOf({ borderColor, borderWidth, ...style }: PdfFieldStyle): PdfPen | undefined {
  return createBorderPen(borderColor, { ...style, width: borderWidth });
}

/** Half as light as the background. */
function shade(color: PdfColor | undefined): PdfSolidBrush | undefined {
  return color && new PdfSolidBrush(new PdfColor(color.r >> 1, color.g >> 1, color.b >> 1));
}

/** The lit and the shaded edge that make a field stand out of the page, or sink into it. */
function drawEdges(
  graphics: PdfGraphics,
  box: PdfRectangle,
  width: number,
  [leftTop, rightBottom]: readonly PdfSolidBrush[],
  isRound: boolean,
): void {
  if (isRound) {
    // The two half circles meet on the diagonal from bottom left to top right, as the straight
    // edges do below.
    const middle = box.inset(width / 2);
    graphics.drawArc(middle, 135, 180, PdfPen.fromBrush(leftTop, { width }));
    graphics.drawArc(middle, -45, 180, PdfPen.fromBrush(rightBottom, { width }));
    return;
  }
  const inner = box.inset(width);
  const [outerCorner, innerCorner] = [
    new PdfPoint(box.x, box.bottom),
    new PdfPoint(inner.x, inner.bottom),
  ];
  const [outerTurn, innerTurn] = [
    new PdfPoint(box.right, box.y),
    new PdfPoint(inner.right, inner.y),
  ];
  // Each edge is an L of six corners, out along the outer side and back along the inner one. Both
  // share their ends, so only the corner in the middle differs.
  const drawEdge = (outer: PdfPoint, middle: PdfPoint, brush: PdfBrush) => {
    const corners = [outerCorner, outer, outerTurn, innerTurn, middle, innerCorner];
    graphics.drawPolygon(corners, { brush });
  };
  drawEdge(box.location, inner.location, leftTop);
  drawEdge(
    new PdfPoint(box.right, box.bottom),
    new PdfPoint(inner.right, inner.bottom),
    rightBottom,
  );
}
