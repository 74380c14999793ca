import { PdfPoint, PdfRectangle, PdfSize } from "@paperlon/engine";
import { PageLayout, pageSpacing } from "../layout/page-layout.ts";

/** A page that only touches the viewport's edge is not on the screen. */
const touching = 1e-6;

/** How far below the viewport's top a place comes to lie that was out of sight. */
const revealMargin = 20;

/**
 * Which part of the page column is on the screen: a scale and the layout point at the viewport's
 * top left corner. Every move ends within the column, and every zoom within 1 and `maxZoomLevel`.
 */
export class PdfScrollable {
  maxZoomLevel = 3;
  #layout = new PageLayout([], 0);
  #viewportSize = new PdfSize(0, 0);
  #scale = 1;
  #x = 0;
  #y = 0;

  get layout(): PageLayout {
    return this.#layout;
  }

  get viewportSize(): PdfSize {
    return this.#viewportSize;
  }

  get scale(): number {
    return this.#scale;
  }

  get currentOffset(): PdfPoint {
    return new PdfPoint(this.#x, this.#y);
  }

  /** The offset at the top of the column, where the room for a bar doesn't grow with the pages. */
  get minScrollExtent(): number {
    return this.#layout.padding.top * (1 - 1 / this.#scale);
  }

  get maxScrollExtent(): number {
    return Math.max(this.minScrollExtent, this.#end);
  }

  /** How far from the viewport's top a column begins that is too short to fill it. */
  get topMargin(): number {
    return Math.max(0, ((this.minScrollExtent - this.#end) * this.#scale) / 2);
  }

  /** The offset at which the column's end is at that of the viewport, even if it is too short to get there. */
  get #end(): number {
    const { height, padding } = this.#layout;
    const hidden = padding.bottom * (1 - 1 / this.#scale);
    return height - hidden - this.#viewportSize.height / this.#scale;
  }

  /** Forgets the document. */
  reset(): void {
    this.#layout = new PageLayout([], 0);
    this.#scale = 1;
    this.#x = 0;
    this.#y = 0;
  }

  /** Takes a new layout or viewport; the page at the top stays there. */
  setArea(layout: PageLayout, viewportSize: PdfSize): void {
    const old = this.#layout;
    const page = old.pageAt(this.#y);
    const before = old.pageCount > 0 ? old.pageInfo(page) : undefined;
    const x = old.width > 0 ? (this.#x * layout.width) / old.width : 0;
    this.#layout = layout;
    this.#viewportSize = viewportSize;
    if (before && page <= layout.pageCount) {
      const after = layout.pageInfo(page);
      const share = (this.#y - before.offset) / before.pageSize.height;
      const isAboveAll = page === 1 && share <= 0;
      this.jumpTo(isAboveAll ? this.#y : after.offset + share * after.pageSize.height, x);
    } else {
      this.jumpTo(0, 0);
    }
  }

  /** Brings a layout point to the top left corner; without `xOffset` only the height changes. */
  jumpTo(yOffset: number, xOffset = this.#x): void {
    const maxX = Math.max(0, this.#layout.width - this.#viewportSize.width / this.#scale);
    this.#x = clamp(xOffset, 0, maxX, this.#x);
    this.#y = clamp(yOffset, this.minScrollExtent, this.maxScrollExtent, this.#y);
  }

  /** Moves what is shown by a distance on the screen. */
  moveBy(distanceX: number, distanceY: number): void {
    this.jumpTo(this.#y - distanceY / this.#scale, this.#x - distanceX / this.#scale);
  }

  /** Zooms; the layout point at the top left corner stays. */
  scaleTo(zoom: number): void {
    this.#scale = clamp(zoom, 1, this.maxZoomLevel, this.#scale);
    this.jumpTo(this.#y);
  }

  /** Zooms and brings what was shown at `from` in the viewport to `to`. */
  zoomAt(zoom: number, from: PdfPoint, to = from): void {
    this.show(this.pointAt(from), to, zoom);
  }

  /** The layout point that is shown at a place in the viewport. */
  pointAt({ x, y }: PdfPoint): PdfPoint {
    return new PdfPoint(this.#x + x / this.#scale, this.#y + (y - this.topMargin) / this.#scale);
  }

  /** Where a place in the column is shown in the viewport, or beside it. */
  toViewport({ x, y, width, height }: PdfRectangle): PdfRectangle {
    const scale = this.#scale;
    const top = (y - this.#y) * scale + this.topMargin;
    return new PdfRectangle((x - this.#x) * scale, top, width * scale, height * scale);
  }

  /** Where to scroll to for a place in the column, on each axis only if it is hidden there; undefined while nothing hides it. */
  offsetFor(place: PdfRectangle): PdfPoint | undefined {
    const { width, height } = this.#viewportSize;
    const top = this.#layout.padding.top / this.#scale;
    const bottom = (height - this.#layout.padding.bottom) / this.#scale;
    const isAside = isHidden(place.x, place.right, this.#x, this.#x + width / this.#scale);
    const isAbove = isHidden(place.y, place.bottom, this.#y + top, this.#y + bottom);
    if (!isAside && !isAbove) return undefined;
    return new PdfPoint(
      isAside ? place.x : this.#x,
      isAbove ? place.y - top - revealMargin : this.#y,
    );
  }

  /** Zooms and brings a layout point to a place in the viewport. */
  show(point: PdfPoint, place: PdfPoint, zoom: number): void {
    this.#scale = clamp(zoom, 1, this.maxZoomLevel, this.#scale);
    this.jumpTo(
      point.y - (place.y - this.topMargin) / this.#scale,
      point.x - place.x / this.#scale,
    );
  }

  /**
   * The current page for a scroll offset: the one at the top, below what may lie over it there, and the
   * last one at the end.
   */
  getPageNumber(offset: number): number {
    const { pageCount, padding } = this.#layout;
    if (Math.round(offset) >= Math.round(this.maxScrollExtent)) return pageCount;
    return this.#layout.pageAt(offset + padding.top / this.#scale, Math.round);
  }

  /** 0 without pages. */
  get currentPage(): number {
    if (this.#layout.pageCount === 0) return 0;
    return this.#y > this.minScrollExtent ? this.getPageNumber(this.#y) : 1;
  }

  /** The first and the last page of which something is on the screen. */
  get visiblePages(): readonly [number, number] {
    const bottom = this.#y + this.#viewportSize.height / this.#scale;
    const first = this.#layout.pageAt(this.#y + pageSpacing);
    return [first, Math.max(first, this.#layout.pageAt(bottom - touching))];
  }
}

/** Whether something lies out of sight at least in part, or altogether if the view is too small for it. */
function isHidden(start: number, end: number, viewStart: number, viewEnd: number): boolean {
  if (end - start > viewEnd - viewStart) return end <= viewStart || start >= viewEnd;
  return start < viewStart || end > viewEnd;
}

/** What is not a number changes nothing. */
function clamp(value: number, min: number, max: number, current: number): number {
  return Number.isNaN(value) ? current : Math.min(Math.max(value, min), max);
}
