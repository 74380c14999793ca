import { PdfPoint } from "@paperlon/engine";
import type { FileInfo } from "@paperlon/platform";
import type { Annotation } from "./annotations/annotation.ts";
import { PdfAnnotationSettings } from "./annotations/annotation-settings.ts";
import { ChangeNotifier } from "./change-notifier.ts";
import type { CvPdfViewerState } from "./cv-pdf-viewer-state.ts";
import type { Drawing, DrawingLook } from "./drawings/drawing.ts";
import type { PageGeometry } from "./layout/page-geometry.ts";
import type { PdfTextLine } from "./layout/pdf-text-line.ts";
import type { WriteOptions } from "./loading/document-loader.ts";
import type { ViewPosition } from "./scrolling/view-position.ts";
import { PdfTextSearchResult } from "./text/pdf-text-search-result.ts";

const nowhere: ViewPosition = {
  zoomLevel: 1,
  pageNumber: 0,
  pageCount: 0,
  scrollOffset: new PdfPoint(0, 0),
};

const noDrawings: readonly Drawing[] = [];

/**
 * Drives a `CvPdfViewer` and says where it stands; what is asked before a document shows waits for it.
 * Listeners hear when the view moves, drawings change, and the bookmark view opens or closes.
 */
export class PdfViewerController extends ChangeNotifier implements ViewPosition {
  readonly annotationSettings = new PdfAnnotationSettings();
  #viewer: CvPdfViewerState | undefined;
  #requests: ((viewer: CvPdfViewerState) => void)[] = [];
  #position = nowhere;
  readonly #searchResult = new PdfTextSearchResult();

  /** 1 fits a page's width into the viewer, and is the least. */
  get zoomLevel(): number {
    return this.#position.zoomLevel;
  }

  set zoomLevel(value: number) {
    this.#ask(({ view }) => view.zoomTo(value));
  }

  /** The current page, from 1; 0 without a document. */
  get pageNumber(): number {
    return this.#position.pageNumber;
  }

  get pageCount(): number {
    return this.#position.pageCount;
  }

  /** What lies at the viewer's top left corner, in pixels of the page column at zoom 1. */
  get scrollOffset(): PdfPoint {
    return this.#position.scrollOffset;
  }

  /** Whether the document is scrolled to its end. One that needn't be scrolled never is. */
  get isAtEnd(): boolean {
    return this.#viewer?.view.isAtEnd ?? false;
  }

  /** Moves the view to a `scrollOffset`. */
  jumpTo(xOffset = 0, yOffset = 0): void {
    this.#ask(({ view }) => view.jumpTo(new PdfPoint(xOffset, yOffset)));
  }

  /** Pages count from 1; the view stays when there is no such page. */
  jumpToPage(pageNumber: number): void {
    this.#ask(({ view }) => view.jumpToPage(pageNumber));
  }

  nextPage(): void {
    this.#ask(({ view }) => view.jumpToPage(this.pageNumber + 1));
  }

  previousPage(): void {
    this.#ask(({ view }) => view.jumpToPage(this.pageNumber - 1));
  }

  /** Looks for a text in any case, also inside words. The result is the same object every time. */
  searchText(text: string): PdfTextSearchResult {
    this.#viewer?.document?.annotations.select(undefined);
    this.#searchResult.start(text);
    return this.#searchResult;
  }

  /** Returns whether there was nothing to clear: back then leads away. */
  clearSelection(): boolean {
    return !this.#viewer?.document?.selection.clear();
  }

  /** Returns whether nothing is being written into a note, or the user gives that up when asked. */
  async leaveNote(): Promise<boolean> {
    return (await this.#viewer?.document?.annotations.confirmDiscard?.()) ?? true;
  }

  /** What is selected, wherever the pages move it; undefined while a hand is changing that. */
  get selectedText(): string | undefined {
    const selection = this.#viewer?.document?.selection;
    return selection?.settled && selection.copiedText;
  }

  /** Whether fingers can still change what is selected: a mouse selects anew. */
  get hasSelectionHandles(): boolean {
    return this.#viewer?.document?.selection.current?.hasHandles ?? false;
  }

  /** What is selected, line by line. */
  getSelectedTextLines(): PdfTextLine[] {
    return this.#viewer?.document?.selection.lines ?? [];
  }

  /** Puts a mark or a note on top of its page, in the colour of its kind if it has none. */
  addAnnotation(annotation: Annotation): void {
    annotation.color ||= this.annotationSettings[annotation.type].color;
    this.#ask((viewer) => viewer.document!.annotations.add(annotation));
    this.clearSelection();
  }

  /** Leaves a locked one where it is. */
  removeAnnotation(annotation: Annotation): void {
    this.#ask((viewer) => viewer.document!.annotations.remove(annotation));
  }

  deselectAnnotation(annotation: Annotation): void {
    this.#ask(({ document }) => {
      if (document!.annotations.selected === annotation) document!.annotations.select(undefined);
    });
  }

  get isBookmarkViewOpen(): boolean {
    return this.#viewer?.document?.bookmarks.view !== undefined;
  }

  /** Lists the document's outline over its pages. */
  openBookmarkView(): void {
    this.#ask(({ document }) => document!.bookmarks.open());
  }

  closeBookmarkView(): void {
    this.#ask(({ document }) => document!.bookmarks.close());
  }

  /**
   * Where the points of a page lie in its view; of the current one unless another is named. Fails for a
   * page that only the renderer can read.
   */
  async getPageGeometry(pageNumber?: number): Promise<PageGeometry> {
    while (!this.#viewer) await new Promise((resolve) => this.#ask(resolve));
    const { view } = this.#viewer;
    const { document } = view;
    try {
      const geometry = await view.getPageGeometry(pageNumber ?? view.pageNumber);
      if (view.document === document) return geometry;
    } catch (error) {
      if (view.document === document) throw error;
    }
    // Its file has changed meanwhile.
    return this.getPageGeometry(pageNumber);
  }

  /** What is drawn on a page, from the bottom up: the same list until something about it changes. */
  drawingsOn(pageNumber: number): readonly Drawing[] {
    return this.#viewer?.document?.drawings.on(pageNumber) ?? noDrawings;
  }

  /** Lays a drawing on top of its page. */
  addDrawing(drawing: Drawing): void {
    this.changeDrawing(drawing, {});
  }

  /** Makes one step of a change and of all that was previewed before it. */
  changeDrawing<Look extends DrawingLook>(drawing: Drawing<Look>, changes: Partial<Look>): void {
    this.#ask(({ document }) => document!.drawings.change(drawing, changes));
  }

  /**
   * Shows a change that may go on, as while a hand drags or somebody types. Without one the drawing is
   * again as the last step has left it.
   */
  previewDrawing<Look extends DrawingLook>(drawing: Drawing<Look>, changes?: Partial<Look>): void {
    this.#ask(({ document }) => document!.drawings.preview(drawing, changes));
  }

  removeDrawing(drawing: Drawing): void {
    this.#ask(({ document }) => document!.drawings.remove(drawing));
  }

  /** The document as a file that opens without a password, with every change made in the viewer. */
  async saveDocument(): Promise<Uint8Array> {
    const document = this.#viewer?.document;
    if (!document) throw new Error("No document is open.");
    return document.save();
  }

  /** Whether the document's file lacks something that people did in the viewer. */
  get isUnwritten(): boolean {
    return this.#viewer?.document?.isUnwritten ?? false;
  }

  /**
   * Writes all changes into the document's file, which stays protected as it is. Gives the file as it is
   * then, or nothing when it lacked nothing. It has another path when somebody else has written to the
   * old one, where their work stays: from then on the viewer shows the new file.
   */
  async writeChanges(options?: WriteOptions): Promise<FileInfo | undefined> {
    return this.#viewer?.writeChanges(options);
  }

  /** The document's file with all that is seen in the viewer, or nothing when it lacks nothing. */
  async saveShown(): Promise<Blob | undefined> {
    return this.#viewer?.document?.saveShown();
  }

  /** @internal The viewer shows a document from now on. */
  attach(viewer: CvPdfViewerState): void {
    this.#viewer = viewer;
    const { annotations, bookmarks, drawings, search, selection } = viewer.document!;
    bookmarks.addListener(this.#notify);
    drawings.addListener(this.#notify);
    annotations.settings = this.annotationSettings;
    for (const request of this.#requests.splice(0)) request(viewer);
    this.#searchResult.attach(viewer.view, search, selection);
  }

  /** @internal The viewer's document is gone. */
  detach(viewer: CvPdfViewerState): void {
    if (this.#viewer !== viewer) return;
    viewer.document?.bookmarks.removeListener(this.#notify);
    viewer.document?.drawings.removeListener(this.#notify);
    this.#viewer = undefined;
    this.#searchResult.detach();
  }

  /** @internal What waits was meant for a document that nobody wants to see any more. */
  dropRequests(): void {
    this.#requests = [];
    this.#searchResult.clear();
  }

  /** @internal Where the viewer stands now. */
  setPosition(position: ViewPosition): void {
    this.#position = position;
    this.notifyListeners();
  }

  readonly #notify = () => this.notifyListeners();

  #ask(request: (viewer: CvPdfViewerState) => void): void {
    if (this.#viewer) request(this.#viewer);
    else this.#requests.push(request);
  }
}
