import { PdfRectangle } from "@paperlon/engine";

/** A rectangle in points of the unturned page, as it comes out of a worker. */
export type Box = Pick<PdfRectangle, "x" | "y" | "width" | "height">;

export function toRectangle({ x, y, width, height }: Box): PdfRectangle {
  return new PdfRectangle(x, y, width, height);
}
