import { type PdfPoint, PdfRectangle } from "@paperlon/engine";

/** A rectangle in points of the unturned page, as it comes out of a worker. */
export type Box = Pick<PdfRectangle, "x" | "y" | "width" | "height">;

export function toRectangle({ x, y, width, height }: Box): PdfRectangle {
  return new PdfRectangle(x, y, width, height);
}

export function styleBox({ x, y, width, height }: Box) {
  return { left: x, top: y, width, height };
}

export function isInside(box: Box, { x, y }: PdfPoint): boolean {
  return x >= box.x && x < box.x + box.width && y >= box.y && y < box.y + box.height;
}
