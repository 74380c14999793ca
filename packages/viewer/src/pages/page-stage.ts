import { PdfRectangle } from "@paperlon/engine";
import type { PdfViewerPlugin } from "../document/pdf-viewer-plugin.ts";
import type { PageGeometry } from "../layout/page-geometry.ts";
import { PixelGrid } from "../layout/pixel-grid.ts";
import type { PdfScrollable } from "../scrolling/pdf-scrollable.ts";
import { PageImage } from "./page-image.ts";
import { PdfPageViewState } from "./pdf-page-view-state.ts";

/** Tiles are worth their work only once the view rests. */
const tileDelay = 400;

/** Browsers place things less exactly far away from an element's origin, so it follows the view. */
const maxDistance = 500_000;

/** The pages that have elements, and where they stand. */
export interface StagedPages {
  readonly grid: PixelGrid;
  readonly views: readonly PdfPageViewState[];
  /** The height in the column, in device pixels, from which the elements' places count. */
  readonly origin: number;
  readonly currentPage: number;
}

export interface StageListener {
  /** Other pages have to be shown, or the same at other places. */
  onStage(pages: StagedPages): void;
  /** Whether a page has to stay, wherever the view is. */
  isHeld(pageNumber: number): boolean;
}

/**
 * The pages on the screen and one neighbour on each side: only these have elements and bitmaps, and
 * what a hand is busy with. Scrolling and zooming move the element that holds them all.
 */
export class PageStage {
  readonly #scrollable: PdfScrollable;
  readonly #listener: StageListener;
  readonly #views = new Map<number, PdfPageViewState>();
  #plugin: PdfViewerPlugin | undefined;
  #grid: PixelGrid | undefined;
  #pages: StagedPages | undefined;
  /** The element that holds the pages, and which ones it holds. */
  #placed: { readonly element: HTMLElement; readonly pages: StagedPages } | undefined;
  #tileTimer: ReturnType<typeof setTimeout> | undefined;

  constructor(scrollable: PdfScrollable, listener: StageListener) {
    this.#scrollable = scrollable;
    this.#listener = listener;
  }

  open(plugin: PdfViewerPlugin): void {
    PageImage.prepare();
    this.#plugin = plugin;
  }

  close(): void {
    clearTimeout(this.#tileTimer);
    this.#tileTimer = undefined;
    for (const view of this.#views.values()) view.clearPageImage();
    this.#views.clear();
    this.#plugin = undefined;
    this.#grid = undefined;
    this.#pages = undefined;
    this.#placed = undefined;
  }

  /** The view rests at its scale: from now on the pages are painted for it. */
  settle(devicePixelRatio: number): void {
    const { layout, scale } = this.#scrollable;
    const grid = new PixelGrid(layout, scale, devicePixelRatio);
    if (!this.#grid?.equals(grid)) this.#grid = grid;
    for (const view of this.#views.values()) view.dropTileImage(grid);
    this.refresh(0);
  }

  /** Follows the view: pages come and go, and bitmaps are asked for, after `delay` milliseconds. */
  refresh(delay?: number): void {
    const plugin = this.#plugin;
    if (!plugin || !this.#grid) return;
    const [first, last] = this.#scrollable.visiblePages;
    const start = Math.max(1, first - 1);
    const end = Math.min(this.#grid.layout.pageCount, last + 1);
    for (const [pageNumber, view] of this.#views) {
      if (pageNumber >= start && pageNumber <= end) continue;
      if (this.#listener.isHeld(pageNumber)) continue;
      view.clearPageImage();
      this.#views.delete(pageNumber);
    }
    for (let pageNumber = start; pageNumber <= end; pageNumber++) {
      if (this.#views.has(pageNumber)) continue;
      const view = new PdfPageViewState(plugin, pageNumber, () => {
        this.#requestPageImages();
        this.#requestTilesLater();
      });
      this.#views.set(pageNumber, view);
    }
    this.#stage(this.#grid, this.#grid.pageBox(start).y);
    this.#requestPageImages(delay);
    clearTimeout(this.#tileTimer);
    this.#tileTimer = undefined;
    this.#requestTilesLater();
  }

  /** Shows what lies over a page in sight without waiting for its bitmap. */
  cover({ pageNumber, rotation }: PageGeometry): void {
    // Since the last frame, other pages may have come into sight.
    this.refresh();
    this.#views.get(pageNumber)?.cover(rotation);
  }

  /** Moves the element with the view. Other pages are placed when their elements are there. */
  follow(): void {
    const placed = this.#placed;
    if (placed && placed.pages === this.#pages) this.place(placed.element, placed.pages);
  }

  /** Moves the element that now holds these pages to where the view is. */
  place(element: HTMLElement, pages: StagedPages): void {
    this.#placed = { element, pages };
    const { grid, origin } = pages;
    const { scale, currentOffset, topMargin } = this.#scrollable;
    const ratio = grid.devicePixelRatio;
    element.toggleAttribute("data-zooming", scale !== grid.zoom);
    if (scale === grid.zoom) {
      const view = this.#viewOn(grid);
      element.style.transform = `translate(${-view.x / ratio}px, ${(origin - view.y) / ratio}px)`;
      return;
    }
    const stretch = scale / grid.zoom;
    const top = (origin / ratio) * stretch - currentOffset.y * scale + topMargin;
    const move = `translate(${-currentOffset.x * scale}px, ${top}px)`;
    element.style.transform = `${move} scale(${stretch})`;
  }

  #stage(grid: PixelGrid, top: number): void {
    const old = this.#pages;
    // In page order, which is also that of the keyboard.
    const views = [...this.#views.values()].sort((a, b) => a.pageNumber - b.pageNumber);
    const isOriginNear = old?.grid === grid && Math.abs(top - old.origin) < maxDistance;
    const origin = isOriginNear ? old.origin : top;
    const currentPage = this.#scrollable.currentPage;
    const isSame =
      old?.grid === grid &&
      old.origin === origin &&
      old.currentPage === currentPage &&
      old.views.length === views.length &&
      old.views.every((view, index) => view === views[index]);
    if (isSame) return;
    this.#pages = { grid, views, origin, currentPage };
    this.#listener.onStage(this.#pages);
  }

  /** Neighbours get their bitmaps once the pages on the screen have theirs. */
  #requestPageImages(delay?: number): void {
    const grid = this.#grid;
    if (!grid) return;
    const [visible, neighbours] = this.#splitViews();
    const isReady = visible.every((view) => view.isReady(grid));
    if (!isReady) for (const view of neighbours) view.dropPageImageRequest();
    for (const view of isReady ? neighbours : visible) {
      view.getPageImage(() => this.#grid ?? grid, delay);
    }
  }

  #requestTilesLater(): void {
    this.#tileTimer ??= setTimeout(() => {
      this.#tileTimer = undefined;
      this.#requestTiles();
    }, tileDelay);
  }

  #requestTiles(): void {
    const grid = this.#grid;
    if (!grid || grid.zoom !== this.#scrollable.scale) return;
    const area = this.#viewOn(grid);
    for (const view of this.#splitViews()[0]) void view.getTileImage(grid, area);
  }

  #splitViews(): readonly [PdfPageViewState[], PdfPageViewState[]] {
    const [first, last] = this.#scrollable.visiblePages;
    const views = [...this.#views.values()];
    const isVisible = ({ pageNumber }: PdfPageViewState) =>
      pageNumber >= first && pageNumber <= last;
    return [views.filter(isVisible), views.filter((view) => !isVisible(view))];
  }

  /** What the viewport shows of the column, in whole device pixels. */
  #viewOn(grid: PixelGrid): PdfRectangle {
    const { currentOffset, topMargin, viewportSize } = this.#scrollable;
    const ratio = grid.devicePixelRatio;
    return new PdfRectangle(
      Math.round(currentOffset.x * grid.scale),
      Math.round(currentOffset.y * grid.scale - topMargin * ratio),
      Math.ceil(viewportSize.width * ratio),
      Math.ceil(viewportSize.height * ratio),
    );
  }
}
