import type { PdfSize } from "@paperlon/engine";
import { type DocumentSource, PdfViewerPlatform, type TileRequest } from "@paperlon/platform";
import { displayedSizes } from "../layout/page-layout.ts";

/** A page's annotations by their places in the page's list, from 0. */
export type AnnotationPlaces = readonly number[];

export const noPlaces: AnnotationPlaces = [];

/** One document in the page renderer, from its opening to its closing. */
export class PdfViewerPlugin {
  readonly #platform = PdfViewerPlatform.instance;
  readonly #hiddenPlaces = new Map<number, AnnotationPlaces>();
  #documentID = "";

  /** Opens the document and returns how large its pages are shown, in points. */
  async initializePdfRenderer(
    readDocument: DocumentSource["readDocument"],
    signal: AbortSignal,
  ): Promise<readonly PdfSize[]> {
    const documentID = crypto.randomUUID();
    this.#documentID = documentID;
    await this.#platform.initializePdfRenderer({ documentID, readDocument }, signal);
    const heights = await this.#platform.getPagesHeight(documentID);
    return displayedSizes(await this.#platform.getPagesWidth(documentID), heights);
  }

  /** What bitmaps of a page leave out; the same list as long as nothing about it changes. */
  getHiddenPlaces(pageNumber: number): AnnotationPlaces {
    return this.#hiddenPlaces.get(pageNumber) ?? noPlaces;
  }

  /** Leaves these annotations out of the bitmaps that are asked for from now on. */
  hideAnnotations(pageNumber: number, places: AnnotationPlaces): void {
    const present = this.getHiddenPlaces(pageNumber);
    const isSame =
      places.length === present.length && places.every((place, index) => place === present[index]);
    if (!isSame) this.#hiddenPlaces.set(pageNumber, places);
  }

  getPage(pageNumber: number, size: PdfSize, signal: AbortSignal): Promise<ImageBitmap> {
    const { width, height } = size;
    const page = { index: pageNumber, width, height };
    return this.#platform.getPage({ ...page, ...this.#describe(pageNumber) }, signal);
  }

  getTileImage(
    tile: Omit<TileRequest, "documentID" | "hiddenPlaces">,
    signal: AbortSignal,
  ): Promise<ImageBitmap> {
    return this.#platform.getTileImage({ ...tile, ...this.#describe(tile.pageNumber) }, signal);
  }

  closeDocument(): void {
    void this.#platform.closeDocument(this.#documentID);
  }

  #describe(pageNumber: number) {
    return { documentID: this.#documentID, hiddenPlaces: this.getHiddenPlaces(pageNumber) };
  }
}
