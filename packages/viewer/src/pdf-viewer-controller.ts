import { PdfPoint } from "@paperlon/engine";
import { ValueChangeNotifier } from "./value-change-notifier.ts";

/** What the viewer is asked to do, or told. */
export type ControllerProperty = "zoomLevel" | "jumpTo" | "pageNavigate" | "saveDocument";

/** A request to go to another page. */
export interface Pagination {
  readonly navigation: "jumpToPage" | "nextPage" | "previousPage";
  /** Only `jumpToPage` names its page. */
  readonly pageNumber?: number;
}

/** Drives a `CvPdfViewer` and says where it stands; what is asked before a document shows waits for it. */
export class PdfViewerController extends ValueChangeNotifier<ControllerProperty> {
  #zoomLevel = 1;
  #pageNumber = 0;
  #pageCount = 0;
  #scrollOffset = new PdfPoint(0, 0);
  #savedBytes: Promise<Uint8Array> | undefined;
  /** @internal Where `jumpTo` wants to go, until the viewer follows. */
  jumpTarget: PdfPoint | undefined;
  /** @internal The page that is asked for, until the viewer follows. */
  pagination: Pagination | undefined;

  /** 1 fits a page's width into the viewer. */
  get zoomLevel(): number {
    return this.#zoomLevel;
  }

  set zoomLevel(value: number) {
    if (Number.isNaN(value) || value === this.#zoomLevel) return;
    this.#zoomLevel = value;
    this.notifyPropertyChangedListeners("zoomLevel");
  }

  /** The current page, from 1; 0 without a document. */
  get pageNumber(): number {
    return this.#pageNumber;
  }

  get pageCount(): number {
    return this.#pageCount;
  }

  /** What lies at the viewer's top left corner, in pixels of the page column at zoom 1. */
  get scrollOffset(): PdfPoint {
    return this.#scrollOffset;
  }

  jumpTo(xOffset = 0, yOffset = 0): void {
    this.jumpTarget = new PdfPoint(xOffset, yOffset);
    this.notifyPropertyChangedListeners("jumpTo");
  }

  jumpToPage(pageNumber: number): void {
    this.#navigate({ navigation: "jumpToPage", pageNumber });
  }

  nextPage(): void {
    this.#navigate({ navigation: "nextPage" });
  }

  previousPage(): void {
    this.#navigate({ navigation: "previousPage" });
  }

  /** The document as a file, with every change made in the viewer. */
  saveDocument(): Promise<Uint8Array> {
    this.#savedBytes = undefined;
    this.notifyPropertyChangedListeners("saveDocument");
    return this.#savedBytes ?? Promise.reject(new Error("No document is open."));
  }

  /** @internal The viewer's answer to "saveDocument". */
  setSavedBytes(bytes: Promise<Uint8Array>): void {
    this.#savedBytes = bytes;
  }

  /** @internal Where the viewer stands now. */
  setPosition(pageNumber: number, pageCount: number, scrollOffset: PdfPoint): void {
    this.#pageNumber = pageNumber;
    this.#pageCount = pageCount;
    this.#scrollOffset = scrollOffset;
    this.notifyListeners();
  }

  /** @internal */
  clearRequests(): void {
    this.jumpTarget = undefined;
    this.pagination = undefined;
  }

  #navigate(pagination: Pagination): void {
    this.pagination = pagination;
    this.notifyPropertyChangedListeners("pageNavigate");
  }
}
