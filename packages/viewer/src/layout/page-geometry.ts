import {
  type PdfPageRotateAngle,
  PdfRectangle,
  PdfSize,
  PdfTransformationMatrix,
} from "@paperlon/engine";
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
    const isOnSide = rotation === "rotateAngle90" || rotation === "rotateAngle270";
    const { width, height } = isOnSide ? new PdfSize(shown.height, shown.width) : shown;
    const turn = {
      rotateAngle0: PdfTransformationMatrix.identity,
      rotateAngle90: new PdfTransformationMatrix(0, 1, -1, 0, height, 0),
      rotateAngle180: new PdfTransformationMatrix(-1, 0, 0, -1, width, height),
      rotateAngle270: new PdfTransformationMatrix(0, -1, 1, 0, 0, width),
    }[rotation];
    const scale = layout.width / shown.width;
    this.pageNumber = pageNumber;
    this.rotation = rotation;
    this.size = new PdfSize(width, height);
    this.toPixels = turn.multiply(PdfTransformationMatrix.placing(0, 0, scale, scale));
    this.toPoints = this.toPixels.inverse;
    this.offset = layout.pageInfo(pageNumber).offset;
  }

  /** Where a place on the page lies in the column, in pixels at zoom 1. */
  toColumn(place: PdfRectangle): PdfRectangle {
    const { x, y, width, height } = this.toPixels.transformBounds(place);
    return new PdfRectangle(x, y + this.offset, width, height);
  }
}
