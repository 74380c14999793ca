import type { PdfSize } from "@paperlon/engine";
import {
  type DocumentSource,
  PdfViewerPlatform,
  type PictureRequest,
  type TileRequest,
} from "@paperlon/platform";
import { displayedSizes } from "../layout/page-layout.ts";
import { PagePreviews } from "./page-previews.ts";

/** Annotations of a page, by their places in its /Annots. */
export type AnnotationPlaces = readonly number[];

export const noPlaces: AnnotationPlaces = [];

interface HiddenAnnotations {
  readonly byModel: Map<object, AnnotationPlaces>;
  all: AnnotationPlaces;
}

/** One document in the page renderer, from its opening to its closing. */
export class PdfViewerPlugin {
  readonly previews = new PagePreviews();
  readonly #platform = PdfViewerPlatform.instance;
  /** By page numbers. */
  readonly #hidden = new Map<number, HiddenAnnotations>();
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

  /** What a page's bitmaps are to leave out; the same list as long as it has the same places. */
  getHidden(pageNumber: number): AnnotationPlaces {
    return this.#hidden.get(pageNumber)?.all ?? noPlaces;
  }

  /** Leaves what one of the document's models shows by itself out of the page's next bitmaps. */
  hideAnnotations(model: object, pageNumber: number, places: AnnotationPlaces): void {
    const hidden = this.#hidden.get(pageNumber) ?? { byModel: new Map(), all: noPlaces };
    hidden.byModel.set(model, places);
    const all = [...hidden.byModel.values()].flat();
    const isSame =
      all.length === hidden.all.length && all.every((place, index) => place === hidden.all[index]);
    if (!isSame) hidden.all = all;
    this.#hidden.set(pageNumber, hidden);
  }

  getPage(
    pageNumber: number,
    { width, height }: PdfSize,
    hidden: AnnotationPlaces,
    signal: AbortSignal,
  ): Promise<ImageBitmap> {
    const request = { index: pageNumber, width, height, hidden, documentID: this.#documentID };
    return this.#platform.getPage(request, signal);
  }

  getTileImage(
    request: Omit<TileRequest, "documentID">,
    signal: AbortSignal,
  ): Promise<ImageBitmap> {
    return this.#platform.getTileImage({ ...request, documentID: this.#documentID }, signal);
  }

  /** The whole page as a file, made once no bitmap is waited for. */
  getPicture(request: Omit<PictureRequest, "documentID">, signal: AbortSignal): Promise<Blob> {
    return this.#platform.getPicture({ ...request, documentID: this.#documentID }, signal);
  }

  closeDocument(): void {
    void this.#platform.closeDocument(this.#documentID);
  }
}
