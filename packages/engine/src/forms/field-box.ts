import { createBorderPen } from "../annotations/pdf-annotation-border.ts";
import { PdfPoint, PdfRectangle } from "../geometry.ts";
import { type PdfBrush, PdfBrushes, PdfSolidBrush } from "../graphics/pdf-brush.ts";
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
  const box = new PdfRectangle(0, 0, width, height);
  const pen = borderPenOf(style);
  const outline = inset(box, pen ? borderWidth / 2 : 0);
  const tools = {
    pen: borderStyle === "underline" ? undefined : pen,
    brush: backColor && new PdfSolidBrush(backColor),
  };
  if (isRound) graphics.drawEllipse(outline, tools);
  else if (tools.pen || tools.brush) graphics.drawRectangle(outline, tools);
  if (pen && borderStyle === "underline") {
    const y = height - borderWidth / 2;
    graphics.drawLine(pen, new PdfPoint(0, y), new PdfPoint(width, y));
  }

  const edges = {
    beveled: [PdfBrushes.white, PdfBrushes.gray],
    inset: [PdfBrushes.gray, PdfBrushes.silver],
  }[borderStyle as string];
  if (edges) drawEdges(graphics, inset(box, borderWidth), borderWidth, edges, isRound);
  return inset(box, edges ? 2 * borderWidth : borderWidth);
}

/** Parts an area into cells, in a field that has a border. */
export function drawCellBorders(
  graphics: PdfGraphics,
  style: PdfFieldStyle,
  { x, y, width, bottom }: PdfRectangle,
  count: number,
): void {
  const pen = borderPenOf(style);
  if (!pen) return;
  for (let cell = 1; cell < count; cell++) {
    const edge = x + (cell * width) / count;
    graphics.drawLine(pen, new PdfPoint(edge, y), new PdfPoint(edge, bottom));
  }
}

function borderPenOf({ borderColor, borderWidth, ...style }: PdfFieldStyle): PdfPen | undefined {
  return createBorderPen(borderColor, { ...style, width: borderWidth });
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
    const middle = inset(box, width / 2);
    graphics.drawArc(middle, 135, 180, PdfPen.fromBrush(leftTop, { width }));
    graphics.drawArc(middle, -45, 180, PdfPen.fromBrush(rightBottom, { width }));
    return;
  }
  const inner = inset(box, width);
  const [outerCorner, innerCorner] = [
    new PdfPoint(box.x, box.bottom),
    new PdfPoint(inner.x, inner.bottom),
  ];
  const [outerTurn, innerTurn] = [
    new PdfPoint(box.right, box.y),
    new PdfPoint(inner.right, inner.y),
  ];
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

function inset({ x, y, width, height }: PdfRectangle, distance: number): PdfRectangle {
  return new PdfRectangle(x + distance, y + distance, width - 2 * distance, height - 2 * distance);
}
