import type { PdfSize } from "@paperlon/engine";
import { type DocumentSource, PdfViewerPlatform, type TileRequest } from "@paperlon/platform";
import { displayedSizes } from "../layout/page-layout.ts";

/** One document in the page renderer, from its opening to its closing. */
export class PdfViewerPlugin {
  readonly #platform = PdfViewerPlatform.instance;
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

  getPage(pageNumber: number, size: PdfSize, signal: AbortSignal): Promise<ImageBitmap> {
    const { width, height } = size;
    const request = { index: pageNumber, width, height, documentID: this.#documentID };
    return this.#platform.getPage(request, signal);
  }

  getTileImage(
    request: Omit<TileRequest, "documentID">,
    signal: AbortSignal,
  ): Promise<ImageBitmap> {
    return this.#platform.getTileImage({ ...request, documentID: this.#documentID }, signal);
  }

  closeDocument(): void {
    void this.#platform.closeDocument(this.#documentID);
  }
}
