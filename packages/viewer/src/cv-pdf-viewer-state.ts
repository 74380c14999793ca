import { PdfPoint, PdfRectangle, PdfSize } from "@paperlon/engine";
import type { FileInfo } from "@paperlon/platform";
import { ChangeNotifier } from "./change-notifier.ts";
import { Hands } from "./hands.ts";
import type { ChangedThing, UndoHistoryController } from "./history.ts";
import { PageGeometry } from "./layout/page-geometry.ts";
import { type ColumnPadding, noPadding, PageLayout } from "./layout/page-layout.ts";
import { DocumentLoader, type WriteOptions } from "./loading/document-loader.ts";
import type { PdfDocumentLoadFailedDetails } from "./loading/load-failure.ts";
import type { OpenDocument } from "./open-document.ts";
import { PageStage, type StagedPages } from "./pages/page-stage.ts";
import { PasswordPrompt } from "./password/password-prompt.ts";
import { PdfViewerController } from "./pdf-viewer-controller.ts";
import { PdfScrollable } from "./scrolling/pdf-scrollable.ts";
import { ViewMotion } from "./scrolling/view-motion.ts";
import type { SelectedText, TextSelection } from "./text/text-selection.ts";
import type { Viewer } from "./viewer.ts";

export interface CvPdfViewerOptions {
  /** The file's path in the phone's storage. */
  readonly file: string;
  readonly password?: string | undefined;
  /** Drives the viewer from outside. */
  readonly controller?: PdfViewerController | undefined;
  /** Undoes and redoes from outside. */
  readonly undoController?: UndoHistoryController | undefined;
  /** Whether a double tap zooms in and out; true unless said otherwise. */
  readonly enableDoubleTapZooming?: boolean | undefined;
  /** 3 unless said otherwise. */
  readonly maxZoomLevel?: number | undefined;
  /** Room for what lies over the viewer's edges, in CSS pixels at zoom 1. */
  readonly padding?: ColumnPadding | undefined;
  /** Whether people are asked for a missing or wrong password; true unless said otherwise. */
  readonly canShowPasswordDialog?: boolean | undefined;
  /** Whether text can be selected; true unless said otherwise. */
  readonly enableTextSelection?: boolean | undefined;
  readonly onDocumentLoaded?: (() => void) | undefined;
  readonly onDocumentLoadFailed?: ((details: PdfDocumentLoadFailedDetails) => void) | undefined;
  readonly onPageChanged?: ((details: PdfPageChangedDetails) => void) | undefined;
  /** A link within the document, or a bookmark, has led to its place. */
  readonly onLinkFollowed?: (() => void) | undefined;
  /** Told when text was selected, and when it no longer is. */
  readonly onTextSelectionChanged?: ((details: PdfTextSelectionChangedDetails) => void) | undefined;
  readonly onTap?: (() => void) | undefined;
}

export interface PdfPageChangedDetails {
  readonly newPageNumber: number;
}

export interface PdfTextSelectionChangedDetails {
  /** Undefined without a selection, and while a hand is changing it or the pages move. */
  readonly selectedText: string | undefined;
  /** Where it lies in the browser's window, in CSS pixels, for what an application puts beside it. */
  readonly globalSelectedRegion: PdfRectangle | undefined;
}

export type ViewerContent = "loading" | "failed" | StagedPages;

/** Owns what one open document needs, and does what hands, the controller and the file ask for. */
export class CvPdfViewerState extends ChangeNotifier implements Viewer {
  readonly hands: Hands;
  readonly passwordPrompt = new PasswordPrompt((password) => this.#loader.retry(password));
  readonly #motion: ViewMotion;
  readonly #scrollable = new PdfScrollable();
  readonly #stage: PageStage;
  readonly #loader: DocumentLoader;
  readonly #ownController = new PdfViewerController();
  #controller: PdfViewerController | undefined;
  #options: CvPdfViewerOptions | undefined;
  #content: ViewerContent = "loading";
  #document: OpenDocument | undefined;
  #viewportSize = new PdfSize(0, 0);
  #devicePixelRatio = 1;
  #previousPageNumber = 1;
  /** As it was last reported. */
  #selected: SelectedText | undefined;
  /** The element that holds the pages, and which ones it holds. */
  #placed: { readonly element: HTMLElement; readonly pages: StagedPages } | undefined;

  constructor() {
    super();
    this.#stage = new PageStage(this.#scrollable, {
      onStage: (pages) => this.#show(pages),
      isHeld: (pageNumber) => this.hands.areOn(pageNumber),
    });
    this.#loader = new DocumentLoader({
      onLoading: (isRetry) => {
        if (!isRetry) this.passwordPrompt.close();
        this.#close("loading");
      },
      onLoaded: (document) => {
        this.passwordPrompt.close();
        this.#adopt(document);
      },
      onRenewed: (document) => {
        document.drawings.takeOver(this.#document!.drawings);
        document.search.takeOver(this.#document!.search);
        this.#release();
        this.#adopt(document);
      },
      onFailed: (details, isRetry) => {
        this.#close("failed");
        if (details.code !== "password") this.passwordPrompt.close();
        else if (isRetry) this.passwordPrompt.refuse();
        else if (this.#options?.canShowPasswordDialog ?? true) this.passwordPrompt.open();
        this.#options?.onDocumentLoadFailed?.(details);
      },
    });
    this.#motion = new ViewMotion(this.#scrollable, {
      onMove: () => this.#moved(),
      onRest: () => this.#stage.settle(this.#devicePixelRatio),
      onTap: () => this.#tap(),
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

  get canSelectText(): boolean {
    return this.#options?.enableTextSelection ?? true;
  }

  get controller(): PdfViewerController {
    return this.#controller ?? this.#ownController;
  }

  get viewportSize(): PdfSize {
    return this.#viewportSize;
  }

  readonly getContent = (): ViewerContent => this.#content;

  /** Takes a new configuration, which may be the old one. */
  update(options: CvPdfViewerOptions): void {
    const controller = options.controller ?? this.#ownController;
    if (this.#controller !== controller) this.#adoptController(controller);
    // Nothing waits for a document that is shown: it may only have been renamed.
    else if (!this.#isLaidOut && this.#options?.file !== options.file) controller.dropRequests();
    if (this.#options?.undoController !== options.undoController) {
      this.#options?.undoController?.follow(undefined);
      options.undoController?.follow(this.#document?.history);
    }
    this.#options = options;
    this.#scrollable.maxZoomLevel = Math.max(1, options.maxZoomLevel ?? 3);
    this.#motion.enableDoubleTapZooming = options.enableDoubleTapZooming ?? true;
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

  /** Writes what people did into the document's file, as `DocumentLoader` does. */
  writeChanges(options?: WriteOptions): Promise<FileInfo | undefined> {
    return this.#loader.writeChanges(options);
  }

  dispose(): void {
    this.#loader.dispose();
    this.#close("loading");
    this.#controller = undefined;
    this.#options = undefined;
  }

  /** Keeps the zoom within its bounds. */
  zoomTo(zoomLevel: number): void {
    this.#motion.halt();
    this.#scrollable.scaleTo(zoomLevel);
    this.#rest();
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

  find(place: PdfRectangle, geometry: PageGeometry): PdfRectangle {
    return this.#scrollable.toViewport(geometry.toColumn(place));
  }

  reveal(place: PdfRectangle, geometry: PageGeometry): void {
    const offset = this.#scrollable.offsetFor(geometry.toColumn(place));
    if (offset) this.jumpTo(offset);
  }

  goTo(place: PdfRectangle, geometry: PageGeometry): void {
    const { layout, scale } = this.#scrollable;
    const { x, y } = geometry.toColumn(place);
    // A view that was wider than the page begins above it.
    const start = layout.startOf(geometry.pageNumber);
    this.jumpTo(new PdfPoint(x, Math.max(start, y - layout.padding.top / scale)));
  }

  jumpToPage(pageNumber: number): void {
    this.#document?.selection.clear();
    const { layout } = this.#scrollable;
    if (!Number.isInteger(pageNumber) || pageNumber < 1 || pageNumber > layout.pageCount) return;
    this.#motion.halt();
    this.#scrollable.jumpTo(layout.startOf(pageNumber));
    this.#rest();
  }

  reportLink(): void {
    this.#options?.onLinkFollowed?.();
  }

  async getPageGeometry(pageNumber: number): Promise<PageGeometry> {
    const rotation = await this.#document!.rotations.get(pageNumber);
    return new PageGeometry(this.#scrollable.layout, pageNumber, rotation);
  }

  locate(event: MouseEvent, { offset, toPoints }: PageGeometry): PdfPoint {
    const { x, y } = this.#scrollable.pointAt(this.hands.locate(event));
    return toPoints.transform(new PdfPoint(x, y - offset));
  }

  #adoptController(controller: PdfViewerController): void {
    this.#controller?.detach(this);
    this.#controller = controller;
    this.#reportPosition();
    if (this.#isLaidOut) controller.attach(this);
  }

  get #isLaidOut(): boolean {
    return typeof this.#content === "object";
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
      this.#reportPosition();
      this.#controller!.attach(this);
      this.#stage.open(this.#document.plugin);
    }
    this.#rest();
    if (isFirst) this.#options?.onDocumentLoaded?.();
  }

  /** A tap ends the selection, wherever on the pages. Who steps through matches keeps it. */
  endSelection(): void {
    if (this.#document?.search.count === 0) this.#document.selection.clear();
  }

  #tap(): void {
    this.endSelection();
    this.#options?.onTap?.();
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

  /** The view has gone where it was sent, and stays there for now. */
  #rest(): void {
    this.#stage.settle(this.#devicePixelRatio);
    this.#reportPosition();
    this.#motion.moved();
  }

  #reportPosition(): void {
    const { scale, currentPage, currentOffset, layout } = this.#scrollable;
    this.#document?.selection.move();
    this.#controller?.setPosition({
      zoomLevel: scale,
      pageNumber: currentPage,
      pageCount: layout.pageCount,
      scrollOffset: currentOffset,
    });
    if (currentPage === this.#previousPageNumber || currentPage === 0) return;
    this.#previousPageNumber = currentPage;
    this.#options?.onPageChanged?.({ newPageNumber: currentPage });
  }

  async #reportSelection(selection: TextSelection): Promise<void> {
    const { placed } = selection;
    if (placed === this.#selected) return;
    this.#selected = placed;
    if (!placed) {
      const nothing = { selectedText: undefined, globalSelectedRegion: undefined };
      this.#options?.onTextSelectionChanged?.(nothing);
      return;
    }
    const { pageNumber } = placed;
    const rotation = await this.#document!.rotations.get(pageNumber);
    // The document may be closed by now.
    if (placed !== this.#selected) return;
    const geometry = new PageGeometry(this.#scrollable.layout, pageNumber, rotation);
    this.#options?.onTextSelectionChanged?.({
      selectedText: selection.copiedText,
      globalSelectedRegion: this.hands.toWindow(this.find(selection.bounds!, geometry)),
    });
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

  #adopt(document: OpenDocument): void {
    this.#document = document;
    // The renderer leaves out what is drawn over the page.
    document.annotations.addListener(() => this.#stage.refresh());
    document.form.addListener(() => this.#stage.refresh());
    document.selection.addListener(() => this.#reportSelection(document.selection));
    document.history.onReplay = (thing) => void this.#showChange(document, thing);
    this.#options?.undoController?.follow(document.history);
    this.#layOut();
  }

  /** Lets go of the document, but not of the place in it: another one may follow at once. */
  #release(): void {
    this.#controller?.detach(this);
    this.hands.release();
    this.#document?.selection.clear();
    this.#motion.stop();
    this.#stage.close();
    this.#document?.close();
    this.#document = undefined;
    this.#options?.undoController?.follow(undefined);
    this.#placed = undefined;
    this.#content = "loading";
  }

  #close(content: "loading" | "failed"): void {
    this.#release();
    this.#scrollable.reset();
    this.#previousPageNumber = 1;
    this.#show(content);
    this.#reportPosition();
  }

  #show(content: ViewerContent): void {
    this.#content = content;
    this.notifyListeners();
  }
}
