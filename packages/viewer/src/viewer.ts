import type { PdfPageRotateAngle, PdfPoint, PdfRectangle, PdfSize } from "@paperlon/engine";
import type { Hands } from "./hands.ts";
import type { PageGeometry } from "./layout/page-geometry.ts";

/** What the rooms ask of the viewer around them. */
export interface Viewer {
  readonly hands: Hands;
  /** The current page, from 1; 0 without a document. */
  readonly pageNumber: number;
  /** In CSS pixels. */
  readonly viewportSize: PdfSize;
  readonly canSelectText: boolean;
  /** Where the points of a page lie; fails for a page that only the renderer can read. */
  getPageGeometry(pageNumber: number): Promise<PageGeometry>;
  /** The same at once, for a page that is known to be turned like this. */
  findPageGeometry(pageNumber: number, rotation: PdfPageRotateAngle): PageGeometry;
  /** Where on a page an event happened, in points of the unturned page. It may lie beside the page. */
  locate(event: MouseEvent, geometry: PageGeometry): PdfPoint;
  /** Where a place on a page is seen now, from the viewer's top left corner. */
  find(place: PdfRectangle, geometry: PageGeometry): PdfRectangle;
  /** Brings a place on a page into sight, in points of the unturned page, unless it is there. */
  reveal(place: PdfRectangle, geometry: PageGeometry): void;
  /** Shows what lies over a page in sight without waiting for its bitmap. */
  cover(geometry: PageGeometry): void;
  /** Brings a place on a page to the top left corner, below what may lie over the viewer there. */
  goTo(place: PdfRectangle, geometry: PageGeometry): void;
  /** Ignores a page that isn't there. */
  jumpToPage(pageNumber: number): void;
  /** Tells the application that a link has led to its place. */
  reportLink(): void;
}
