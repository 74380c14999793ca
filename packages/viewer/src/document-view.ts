import { type PdfPageRotateAngle, PdfPoint, PdfRectangle, PdfSize } from "@paperlon/engine";
import { Hands } from "./hands.ts";
import type { ChangedThing } from "./history.ts";
import { PageGeometry } from "./layout/page-geometry.ts";
import { type ColumnPadding, noPadding, PageLayout } from "./layout/page-layout.ts";
import type { OpenDocument } from "./open-document.ts";
import { PageStage, type StagedPages } from "./pages/page-stage.ts";
import { PdfScrollable } from "./scrolling/pdf-scrollable.ts";
import { ViewMotion } from "./scrolling/view-motion.ts";
import type { ViewPosition } from "./scrolling/view-position.ts";
import { type PdfTextSelectionChangedDetails, reportSelection } from "./text/report-selection.ts";
import type { Viewer } from "./viewer.ts";

export interface ViewOptions {
  /** Whether a double tap zooms in and out; true unless said otherwise. */
  readonly enableDoubleTapZooming?: boolean | undefined;
  /** 3 unless said otherwise. */
  readonly maxZoomLevel?: number | undefined;
  /** Room for what lies over the viewer's edges, in CSS pixels at zoom 1. */
  readonly padding?: ColumnPadding | undefined;
  /** Whether text can be selected; true unless said otherwise. */
  readonly enableTextSelection?: boolean | undefined;
  readonly onDocumentLoaded?: (() => void) | undefined;
  readonly onPageChanged?: ((details: PdfPageChangedDetails) => void) | undefined;
  /** A link within the document, or a bookmark, has led to its place. */
  readonly onLinkFollowed?: (() => void) | undefined;
  /** Told when text was selected, and when it no longer is. */
  readonly onTextSelectionChanged?: ((details: PdfTextSelectionChangedDetails) => void) | undefined;
  /** Told of taps that nothing on the pages takes. */
  readonly onTap?: (() => void) | undefined;
}

export interface PdfPageChangedDetails {
  readonly newPageNumber: number;
}

export interface ViewListener {
  /** A document is laid out, and nothing of it is shown yet. */
  onOpen(): void;
  /** Other pages have to be shown, or the same at other places. */
  onStage(pages: StagedPages): void;
  onMove(position: ViewPosition): void;
}

/** What is seen of a document: goes where hands and callers lead, and says where things on the pages are. */
export class DocumentView implements Viewer {
  readonly hands: Hands;
  readonly #listener: ViewListener;
  readonly #scrollable = new PdfScrollable();
  readonly #stage: PageStage;
  readonly #motion: ViewMotion;
  #options: ViewOptions = {};
  #document: OpenDocument | undefined;
  #viewportSize = new PdfSize(0, 0);
  #devicePixelRatio = 1;
  #previousPageNumber = 1;

  constructor(listener: ViewListener) {
    this.#listener = listener;
    this.#stage = new PageStage(this.#scrollable, {
      onStage: (pages) => listener.onStage(pages),
      isHeld: (pageNumber) => this.hands.areOn(pageNumber),
    });
    this.#motion = new ViewMotion(this.#scrollable, {
      onMove: () => {
        this.#stage.refresh();
        this.report();
        this.#stage.follow();
      },
      onRest: () => this.#stage.settle(this.#devicePixelRatio),
      onTap: () => {
        this.#document?.endSelection();
        this.#options.onTap?.();
      },
    });
    this.hands = new Hands(this.#motion);
  }

  /** What is shown, with all that people did to it. */
  get document(): OpenDocument | undefined {
    return this.#document;
  }

  get pageNumber(): number {
    return this.#scrollable.currentPage;
  }

  get viewportSize(): PdfSize {
    return this.#viewportSize;
  }

  get canSelectText(): boolean {
    return this.#options.enableTextSelection ?? true;
  }

  /** Takes a new configuration, which may be the old one. */
  update(options: ViewOptions): void {
    this.#options = options;
    this.#scrollable.maxZoomLevel = Math.max(1, options.maxZoomLevel ?? 3);
    this.#motion.enableDoubleTapZooming = options.enableDoubleTapZooming ?? true;
    // Nothing else here may touch the layout: hands may be in the middle of a zoom.
    if (this.#isLaidOut && !this.#hasPadding(options.padding)) this.#layOut();
  }

  /** The view has another size, in CSS pixels, or another screen. */
  resize(viewportSize: PdfSize, devicePixelRatio: number): void {
    if (this.#viewportSize.equals(viewportSize) && this.#devicePixelRatio === devicePixelRatio) {
      return;
    }
    this.#viewportSize = viewportSize;
    this.#devicePixelRatio = devicePixelRatio;
    this.#layOut();
  }

  /** Told of the element that now holds these pages. */
  place(element: HTMLElement, pages: StagedPages): void {
    this.#stage.place(element, pages);
  }

  /** Shows a document as soon as there is room for it. */
  open(document: OpenDocument): void {
    this.#document = document;
    // The renderer leaves out what is drawn over the page.
    document.annotations.addListener(() => this.#stage.refresh());
    document.form.addListener(() => this.#stage.refresh());
    reportSelection(document.selection, this, (details) =>
      this.#options.onTextSelectionChanged?.(details),
    );
    document.history.onReplay = (thing) => void this.#showChange(document, thing);
    this.#layOut();
  }

  /** Closes the document, but keeps the place in it: another one may follow at once. */
  close(): void {
    this.hands.release();
    this.#document?.selection.clear();
    this.#motion.stop();
    this.#stage.close();
    this.#document?.close();
    this.#document = undefined;
  }

  /** Forgets the place, too. */
  reset(): void {
    this.#scrollable.reset();
    this.#previousPageNumber = 1;
    this.report();
  }

  /** Says where it is. */
  report(): void {
    const { scale, currentPage, currentOffset, layout } = this.#scrollable;
    this.#document?.selection.move();
    this.#listener.onMove({
      zoomLevel: scale,
      pageNumber: currentPage,
      pageCount: layout.pageCount,
      scrollOffset: currentOffset,
    });
    if (currentPage === this.#previousPageNumber || currentPage === 0) return;
    this.#previousPageNumber = currentPage;
    this.#options.onPageChanged?.({ newPageNumber: currentPage });
  }

  /** Keeps the zoom within its bounds. */
  zoomTo(zoomLevel: number): void {
    this.#motion.halt();
    this.#scrollable.scaleTo(zoomLevel);
    this.#rest();
  }

  /** Whether the document is scrolled to its end. One that needn't be scrolled never is. */
  get isAtEnd(): boolean {
    const { currentOffset, minScrollExtent, maxScrollExtent } = this.#scrollable;
    return currentOffset.y > Math.max(minScrollExtent, maxScrollExtent - 1);
  }

  /** How much of the way to its end the document is scrolled; undefined for a short one. */
  get scrollShare(): number | undefined {
    const { layout, viewportSize, minScrollExtent, maxScrollExtent } = this.#scrollable;
    const isShort = layout.pageCount < 2 || layout.height <= viewportSize.height;
    const done = this.#scrollable.currentOffset.y - minScrollExtent;
    return isShort ? undefined : done / (maxScrollExtent - minScrollExtent);
  }

  /** Scrolls to a share of the way, as a hand drags: pages that only fly by are not painted. */
  scrollTo(share: number): void {
    this.#motion.halt();
    const { minScrollExtent, maxScrollExtent } = this.#scrollable;
    this.#scrollable.jumpTo(minScrollExtent + share * (maxScrollExtent - minScrollExtent));
    this.#motion.moved();
  }

  jumpTo({ x, y }: PdfPoint): void {
    this.#document?.selection.clear();
    this.#motion.halt();
    this.#scrollable.jumpTo(y, x);
    this.#rest();
  }

  jumpToPage(pageNumber: number): void {
    this.#document?.selection.clear();
    const { layout } = this.#scrollable;
    if (!Number.isInteger(pageNumber) || pageNumber < 1 || pageNumber > layout.pageCount) return;
    this.#motion.halt();
    this.#scrollable.jumpTo(layout.startOf(pageNumber));
    this.#rest();
  }

  reveal(place: PdfRectangle, geometry: PageGeometry): void {
    const offset = this.#scrollable.offsetFor(geometry.toColumn(place));
    if (offset) this.jumpTo(offset);
  }

  cover(geometry: PageGeometry): void {
    this.#stage.cover(geometry);
  }

  goTo(place: PdfRectangle, geometry: PageGeometry): void {
    const { layout, scale } = this.#scrollable;
    const { x, y } = geometry.toColumn(place);
    // A view that was wider than the page begins above it.
    const start = layout.startOf(geometry.pageNumber);
    this.jumpTo(new PdfPoint(x, Math.max(start, y - layout.padding.top / scale)));
  }

  reportLink(): void {
    this.#options.onLinkFollowed?.();
  }

  async getPageGeometry(pageNumber: number): Promise<PageGeometry> {
    const rotation = await this.#document!.rotations.get(pageNumber);
    return this.findPageGeometry(pageNumber, rotation);
  }

  findPageGeometry(pageNumber: number, rotation: PdfPageRotateAngle): PageGeometry {
    return new PageGeometry(this.#scrollable.layout, pageNumber, rotation);
  }

  find(place: PdfRectangle, geometry: PageGeometry): PdfRectangle {
    return this.#scrollable.toViewport(geometry.toColumn(place));
  }

  locate(event: MouseEvent, { offset, toPoints }: PageGeometry): PdfPoint {
    const { x, y } = this.#scrollable.pointAt(this.hands.locate(event));
    return toPoints.transform(new PdfPoint(x, y - offset));
  }

  /** Whether the document has a layout yet. The one before it leaves its own, with the place in it. */
  get #isLaidOut(): boolean {
    return this.#scrollable.layout.pointSizes === this.#document?.pageSizes;
  }

  #hasPadding({ top, bottom } = noPadding): boolean {
    const { padding } = this.#scrollable.layout;
    return padding.top === top && padding.bottom === bottom;
  }

  #layOut(): void {
    const document = this.#document;
    const { width, height } = this.#viewportSize;
    if (!document || width === 0 || height === 0) return;
    const isFirst = !this.#isLaidOut;
    const { layout } = this.#scrollable;
    const { padding } = this.#options;
    const isSame = !isFirst && layout.width === width && this.#hasPadding(padding);
    this.#scrollable.setArea(
      isSame ? layout : new PageLayout(document.pageSizes, width, padding),
      this.#viewportSize,
    );
    if (isFirst) {
      this.report();
      this.#listener.onOpen();
      this.#stage.open(document.plugin);
    }
    this.#rest();
    if (isFirst) this.#options.onDocumentLoaded?.();
  }

  /** The view has gone where it was sent, and stays there for now. */
  #rest(): void {
    this.#stage.settle(this.#devicePixelRatio);
    // Whoever measures the pages before the next frame finds them there.
    this.#stage.follow();
    this.report();
    this.#motion.moved();
  }

  /** Goes where something was undone or redone, unless some of it is in sight. */
  async #showChange(document: OpenDocument, thing: ChangedThing): Promise<void> {
    const geometry = await this.getPageGeometry(thing.pageNumber).catch(() => undefined);
    if (!geometry || this.#document !== document) return;
    const bounds = thing.findBounds(geometry.rotation);
    const { width, height } = this.#viewportSize;
    const isSeen = this.find(bounds, geometry).intersection(new PdfRectangle(0, 0, width, height));
    if (!isSeen) this.reveal(bounds, geometry);
  }
}
