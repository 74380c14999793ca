import { PdfRectangle } from "@paperlon/engine";
import type { PageLayout } from "./page-layout.ts";

/** Layout pixels are products of fractions, so a whole number may come out a little too small. */
const tolerance = 1e-3;

/** The pages' places in device pixels at one zoom, all of them whole, so that bitmaps fit exactly. */
export class PixelGrid {
  readonly layout: PageLayout;
  readonly zoom: number;
  readonly devicePixelRatio: number;

  constructor(layout: PageLayout, zoom: number, devicePixelRatio: number) {
    this.layout = layout;
    this.zoom = zoom;
    this.devicePixelRatio = devicePixelRatio;
  }

  equals(other: PixelGrid): boolean {
    return (
      this.layout === other.layout &&
      this.zoom === other.zoom &&
      this.devicePixelRatio === other.devicePixelRatio
    );
  }

  /** Device pixels per layout pixel. */
  get scale(): number {
    return this.zoom * this.devicePixelRatio;
  }

  pageBox(pageNumber: number): PdfRectangle {
    const { offset, pageSize } = this.layout.pageInfo(pageNumber);
    const [top, width, height] = [offset, pageSize.width, pageSize.height].map((length) =>
      Math.floor(length * this.scale + tolerance),
    );
    return new PdfRectangle(0, top, Math.max(1, width), Math.max(1, height));
  }
}
