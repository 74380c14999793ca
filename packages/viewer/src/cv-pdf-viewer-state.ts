import { PdfSize } from "@paperlon/engine";
import { type ColumnPadding, noPadding, PageLayout } from "./layout/page-layout.ts";
import { DocumentLoader } from "./loading/document-loader.ts";
import type { PdfDocumentLoadFailedDetails } from "./loading/load-failure.ts";
import type { OpenDocument } from "./loading/open-document.ts";
import { PageStage, type StagedPages } from "./pages/page-stage.ts";
import { type ControllerProperty, PdfViewerController } from "./pdf-viewer-controller.ts";
import { PdfScrollable } from "./scrolling/pdf-scrollable.ts";
import { ViewMotion } from "./scrolling/view-motion.ts";

export interface CvPdfViewerOptions {
  /** The file's path in the phone's storage. */
  readonly file: string;
  readonly password?: string | undefined;
  /** Drives the viewer from outside. */
  readonly controller?: PdfViewerController | undefined;
  /** Whether a double tap zooms in and out; true unless said otherwise. */
  readonly enableDoubleTapZooming?: boolean | undefined;
  /** 3 unless said otherwise. */
  readonly maxZoomLevel?: number | undefined;
  /** Room for what lies over the viewer's edges, in CSS pixels at zoom 1. */
  readonly padding?: ColumnPadding | undefined;
  readonly onDocumentLoaded?: (() => void) | undefined;
  readonly onDocumentLoadFailed?: ((details: PdfDocumentLoadFailedDetails) => void) | undefined;
  readonly onPageChanged?: ((details: PdfPageChangedDetails) => void) | undefined;
  readonly onTap?: (() => void) | undefined;
}

export interface PdfPageChangedDetails {
  readonly newPageNumber: number;
}

export type ViewerContent = "loading" | "failed" | StagedPages;

/** Owns what one open document needs, and does what hands, the controller and the file ask for. */
export class CvPdfViewerState {
  readonly motion: ViewMotion;
  readonly #scrollable = new PdfScrollable();
  readonly #stage: PageStage;
  readonly #loader: DocumentLoader;
  readonly #listeners = new Set<() => void>();
  readonly #ownController = new PdfViewerController();
  #controller: PdfViewerController | undefined;
  #options: CvPdfViewerOptions | undefined;
  #content: ViewerContent = "loading";
  #document: OpenDocument | undefined;
  #saving: Promise<unknown> = Promise.resolve();
  #viewportSize = new PdfSize(0, 0);
  #devicePixelRatio = 1;
  #previousPageNumber = 1;
  /** The element that holds the pages, and which ones it holds. */
  #placed: { readonly element: HTMLElement; readonly pages: StagedPages } | undefined;

  constructor() {
    this.#stage = new PageStage(this.#scrollable, (pages) => this.#show(pages));
    this.#loader = new DocumentLoader({
      onLoading: () => this.#close("loading"),
      onLoaded: (document) => {
        this.#document = document;
        this.#layOut();
      },
      onFailed: (details) => {
        this.#close("failed");
        this.#options?.onDocumentLoadFailed?.(details);
      },
    });
    this.motion = new ViewMotion(this.#scrollable, {
      onMove: () => this.#moved(),
      onRest: () => this.#settle(),
      onTap: () => this.#options?.onTap?.(),
    });
  }

  readonly subscribe = (listener: () => void): (() => void) => {
    this.#listeners.add(listener);
    return () => this.#listeners.delete(listener);
  };

  readonly getContent = (): ViewerContent => this.#content;

  /** Takes a new configuration, which may be the old one. */
  update(options: CvPdfViewerOptions): void {
    const controller = options.controller ?? this.#ownController;
    if (this.#controller !== controller) this.#adoptController(controller);
    else if (this.#options && this.#options.file !== options.file) controller.clearRequests();
    this.#options = options;
    this.#scrollable.maxZoomLevel = Math.max(1, options.maxZoomLevel ?? 3);
    this.motion.enableDoubleTapZooming = options.enableDoubleTapZooming ?? true;
    this.#loader.show(options.file, options.password ?? "");
    // Nothing else here may touch the layout: hands may be in the middle of a zoom.
    if (this.#isLaidOut && !this.#hasPadding(options.padding)) this.#layOut();
  }

  /** The viewer has another size, in CSS pixels, or another screen. */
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
    this.#placed = { element, pages };
    this.#stage.place(element, pages);
  }

  dispose(): void {
    this.#loader.dispose();
    this.#close("loading");
    this.#controller?.removePropertyListener(this.#handleControllerValueChange);
    this.#controller = undefined;
    this.#options = undefined;
  }

  #adoptController(controller: PdfViewerController): void {
    this.#controller?.removePropertyListener(this.#handleControllerValueChange);
    this.#controller = controller;
    controller.addPropertyListener(this.#handleControllerValueChange);
    this.#settle();
    this.#reportPosition();
  }

  readonly #handleControllerValueChange = (property: ControllerProperty): void => {
    const controller = this.#controller!;
    if (property === "saveDocument") {
      if (this.#document) controller.setSavedBytes(this.#saveDocument(this.#document));
      return;
    }
    if (property === "zoomLevel") {
      const { zoomLevel } = controller;
      const allowed = Math.min(Math.max(zoomLevel, 1), this.#scrollable.maxZoomLevel);
      if (allowed !== zoomLevel) {
        // This comes back here with the allowed value.
        controller.zoomLevel = allowed;
        return;
      }
    }
    if (!this.#isLaidOut) return;
    if (property === "zoomLevel") this.#scrollable.scaleTo(controller.zoomLevel);
    else this.#followRequests(controller);
    this.#settle();
    this.#reportPosition();
    this.motion.moved();
  };

  get #isLaidOut(): boolean {
    return typeof this.#content === "object";
  }

  /** Goes where the application wants, be it from before the document was there. */
  #followRequests(controller: PdfViewerController): void {
    const { jumpTarget, pagination, pageNumber } = controller;
    controller.clearRequests();
    if (jumpTarget) this.#scrollable.jumpTo(jumpTarget.y, jumpTarget.x);
    if (!pagination) return;
    const { layout } = this.#scrollable;
    const steps = { jumpToPage: 0, nextPage: 1, previousPage: -1 };
    const target = (pagination.pageNumber ?? pageNumber) + steps[pagination.navigation];
    if (!Number.isInteger(target) || target < 1 || target > layout.pageCount) return;
    this.#scrollable.jumpTo(layout.startOf(target));
  }

  #hasPadding({ top, bottom } = noPadding): boolean {
    const { padding } = this.#scrollable.layout;
    return padding.top === top && padding.bottom === bottom;
  }

  #layOut(): void {
    const { width, height } = this.#viewportSize;
    if (!this.#document || width === 0 || height === 0) return;
    const isFirst = !this.#isLaidOut;
    const { layout } = this.#scrollable;
    const { padding = noPadding } = this.#options!;
    const isSame = !isFirst && layout.width === width && this.#hasPadding(padding);
    this.#scrollable.setArea(
      isSame ? layout : new PageLayout(this.#document.pageSizes, width, padding),
      this.#viewportSize,
    );
    if (isFirst) {
      this.#controller!.zoomLevel = this.#scrollable.scale;
      this.#reportPosition();
      this.#followRequests(this.#controller!);
      this.#stage.open(this.#document.plugin);
    }
    this.#stage.settle(this.#devicePixelRatio);
    this.#reportPosition();
    if (isFirst) this.#options?.onDocumentLoaded?.();
  }

  /** The view has moved, once a frame at most. */
  #moved(): void {
    const content = this.#content;
    this.#stage.refresh();
    this.#reportPosition();
    // Other pages are placed when their elements are there.
    if (this.#placed && this.#content === content) {
      this.#stage.place(this.#placed.element, this.#placed.pages);
    }
  }

  /** The view stays at its scale for now. */
  #settle(): void {
    if (!this.#isLaidOut) return;
    this.#controller!.zoomLevel = this.#scrollable.scale;
    this.#stage.settle(this.#devicePixelRatio);
  }

  #reportPosition(): void {
    const { currentPage, currentOffset, layout } = this.#scrollable;
    this.#controller?.setPosition(currentPage, layout.pageCount, currentOffset);
    if (currentPage === this.#previousPageNumber || currentPage === 0) return;
    this.#previousPageNumber = currentPage;
    this.#options?.onPageChanged?.({ newPageNumber: currentPage });
  }

  /** One save after the other: each changes the document while it runs. */
  #saveDocument(document: OpenDocument): Promise<Uint8Array> {
    const saved = this.#saving.then(async () => (await document.getDocument()).save());
    this.#saving = saved.then(
      (bytes) => {
        this.#loader.savedBytes = new Blob([bytes as Uint8Array<ArrayBuffer>]);
      },
      () => undefined,
    );
    return saved;
  }

  #close(content: "loading" | "failed"): void {
    this.motion.stop();
    this.#stage.close();
    this.#scrollable.reset();
    this.#document?.close(this.#saving);
    this.#document = undefined;
    this.#placed = undefined;
    this.#previousPageNumber = 1;
    this.#show(content);
    if (this.#controller) this.#controller.zoomLevel = 1;
    this.#reportPosition();
  }

  #show(content: ViewerContent): void {
    this.#content = content;
    for (const listener of this.#listeners) listener();
  }
}
