import { PdfSize } from "@paperlon/engine";

/** The gap below every page but the last, in layout pixels. */
export const pageSpacing = 4;

/** Where a page stands in the column at zoom 1, in layout pixels, and how large it is there. */
export interface PdfPageInfo {
  readonly offset: number;
  readonly pageSize: PdfSize;
}

/** Room before the first page and after the last, in layout pixels. */
export interface ColumnPadding {
  readonly top: number;
  readonly bottom: number;
}

export const noPadding: ColumnPadding = { top: 0, bottom: 0 };

/** All pages one below the other, each as wide as the viewport. */
export class PageLayout {
  /** The pages' sizes as displayed, in points. */
  readonly pointSizes: readonly PdfSize[];
  readonly width: number;
  readonly padding: ColumnPadding;
  /** Where each page begins; one more entry says where a further page would. */
  readonly #offsets: Float64Array;

  constructor(pointSizes: readonly PdfSize[], width: number, padding = noPadding) {
    this.pointSizes = pointSizes;
    this.width = width;
    this.padding = padding;
    this.#offsets = new Float64Array(pointSizes.length + 1);
    this.#offsets[0] = padding.top;
    pointSizes.forEach((size, index) => {
      const height = (width * size.height) / size.width;
      this.#offsets[index + 1] = this.#offsets[index] + height + pageSpacing;
    });
  }

  get pageCount(): number {
    return this.pointSizes.length;
  }

  /** How high the whole column is. */
  get height(): number {
    return Math.max(0, this.#offsets[this.pageCount] - pageSpacing + this.padding.bottom);
  }

  /** Where to scroll to for a page: the room before the first one belongs to it. */
  startOf(pageNumber: number): number {
    return pageNumber === 1 ? 0 : this.#offsets[pageNumber - 1];
  }

  pageInfo(pageNumber: number): PdfPageInfo {
    const offset = this.#offsets[pageNumber - 1];
    const height = this.#offsets[pageNumber] - offset - pageSpacing;
    return { offset, pageSize: new PdfSize(this.width, height) };
  }

  /** The page in whose slot a height lies, the gap below it included; `round` applies to both. */
  pageAt(y: number, round: (value: number) => number = (value) => value): number {
    let [first, last] = [1, Math.max(1, this.pageCount)];
    while (first < last) {
      const middle = (first + last + 1) >>> 1;
      if (round(this.#offsets[middle - 1]) <= round(y)) first = middle;
      else last = middle - 1;
    }
    return first;
  }
}

/** What pages without a usable size are shown at. */
const defaultSize = new PdfSize(612, 792);

export function displayedSizes(
  widths: readonly number[],
  heights: readonly number[],
): readonly PdfSize[] {
  return widths.map((width, index) => {
    const height = heights[index];
    return width > 0 && height > 0 ? new PdfSize(width, height) : defaultSize;
  });
}
