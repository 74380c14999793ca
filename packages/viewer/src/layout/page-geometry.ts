import {
  type PdfPageRotateAngle,
  PdfPoint,
  PdfRectangle,
  type PdfSize,
  PdfTransformationMatrix,
  toDegrees,
  turnBox,
} from "@paperlon/engine";
import type { Box } from "./box.ts";
import type { PageLayout } from "./page-layout.ts";

/**
 * Where the points of a page lie in its view. Points count from the top left corner of the page as
 * it is before it is turned, pixels from that of its view at zoom 1.
 */
export class PageGeometry {
  readonly pageNumber: number;
  readonly rotation: PdfPageRotateAngle;
  /** The unturned page, in points. */
  readonly size: PdfSize;
  readonly toPixels: PdfTransformationMatrix;
  readonly toPoints: PdfTransformationMatrix;
  /** How far below the top of the column the view begins, in pixels at zoom 1. */
  readonly offset: number;

  constructor(layout: PageLayout, pageNumber: number, rotation: PdfPageRotateAngle) {
    const shown = layout.pointSizes[pageNumber - 1];
    const box = new PdfRectangle(0, 0, shown.width, shown.height);
    const { size, matrix } = turnBox(box, -toDegrees(rotation));
    const scale = shown.width / layout.width;
    this.pageNumber = pageNumber;
    this.rotation = rotation;
    this.size = size;
    this.toPoints = PdfTransformationMatrix.placing(0, 0, scale, scale).multiply(matrix);
    this.toPixels = this.toPoints.inverse;
    this.offset = layout.pageInfo(pageNumber).offset;
  }

  /** The page's whole view, in pixels at zoom 1. */
  get view(): PdfRectangle {
    const { width, height } = this.size;
    return this.toPixels.transformBounds(new PdfRectangle(0, 0, width, height));
  }

  /** How many pixels a point takes at zoom 1. */
  get scale(): number {
    return Math.hypot(this.toPixels.a, this.toPixels.b);
  }

  /**
   * Where something that people see upright lies in the page's view, in pixels at zoom 1. Its top left corner
   * is a point of the unturned page, and its size in points is its own.
   */
  findUpright({ x, y, width, height }: Box): PdfRectangle {
    const corner = this.toPixels.transform(new PdfPoint(x, y));
    return new PdfRectangle(corner.x, corner.y, width * this.scale, height * this.scale);
  }

  /** Where a place on the page lies in the column, in pixels at zoom 1. */
  toColumn(place: PdfRectangle): PdfRectangle {
    const { x, y, width, height } = this.toPixels.transformBounds(place);
    return new PdfRectangle(x, y + this.offset, width, height);
  }
}
