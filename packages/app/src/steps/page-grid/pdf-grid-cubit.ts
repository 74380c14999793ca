import { type OpenDocument, openDocument } from "@paperlon/viewer";
import type { DocumentFile } from "@paperlon/viewer/tasks";
import { moveItem } from "../../elements/move-item.ts";
import { logger } from "../../logger.ts";
import { ValueCubit } from "../../state/value-cubit.ts";

/** One page of the grid. */
export interface PageModel {
  /** Its place in the file, from 0. */
  readonly pageIndex: number;
  readonly isSelected: boolean;
  /** Nothing while it is being made. */
  readonly picture?: PagePicture | "failed";
}

export interface PagePicture {
  readonly image: Blob;
  /** Where views find it, for as long as the grid is there. */
  readonly address: string;
}

export interface PdfGridState {
  readonly status: "initial" | "preparing" | "ready" | "error";
  /** All pages, in the order that the user gives them. */
  readonly pages: readonly PageModel[];
  /** Why there are none. */
  readonly error?: string;
}

/** The selected pages, or all. */
export function chosenPages({ pages }: PdfGridState, isAll: boolean): readonly PageModel[] {
  return isAll ? pages : pages.filter(({ isSelected }) => isSelected);
}

const dotsPerInch = 100;

/** So many pages are shown at a time. */
const batchSize = 3;

/** After so many tries a page counts as one that can't be shown. */
const mostTries = 3;

/** The pages of a PDF, to be selected and put in order while their pictures are made. */
export class PdfGridCubit extends ValueCubit<PdfGridState> {
  /** What the pages are from. */
  pdf: DocumentFile | undefined;
  readonly #closing = new AbortController();

  constructor() {
    super({ status: "initial", pages: [] });
  }

  /** Completes when the pages are known. Their pictures follow. */
  async prepare(pdf: DocumentFile): Promise<void> {
    this.pdf = pdf;
    const { signal } = this.#closing;
    const provider = { getPdfBytes: async () => pdf.file };
    const document = await openDocument(provider, pdf.password ?? "", () => undefined, signal);
    signal.addEventListener("abort", () => document.close());
    const pages = document.pageSizes.map((_, pageIndex) => ({ pageIndex, isSelected: false }));
    this.update({ status: "ready", pages });
    void this.#loadPictures(document);
  }

  toggleSelection(pageIndex: number): void {
    this.#change((page) =>
      page.pageIndex === pageIndex ? { ...page, isSelected: !page.isSelected } : page,
    );
  }

  /** Selects all pages, or none when all are selected. */
  toggleSelectAll(): void {
    const isSelected = !this.state.pages.every((page) => page.isSelected);
    this.#change((page) => ({ ...page, isSelected }));
  }

  /** Moves a page so that it has the new index afterwards. */
  reorderPage(from: number, to: number): void {
    this.update({ ...this.state, pages: moveItem(this.state.pages, from, to) });
  }

  /** The pictures of the selected pages or of all, in their order. Throws where one is missing. */
  getPictures({ isAll }: { isAll: boolean }): readonly Blob[] {
    return chosenPages(this.state, isAll).map(({ pageIndex, picture }) => {
      if (typeof picture === "object") return picture.image;
      throw new Error(`There is no picture of page ${pageIndex + 1}.`);
    });
  }

  override close(): void {
    super.close();
    this.#closing.abort();
    for (const { picture } of this.state.pages) {
      if (typeof picture === "object") URL.revokeObjectURL(picture.address);
    }
  }

  async #loadPictures(document: OpenDocument): Promise<void> {
    for (;;) {
      const missing = this.state.pages.filter(({ picture }) => !picture);
      if (missing.length === 0) return;
      const batch = missing.slice(0, batchSize).map(({ pageIndex }) => pageIndex);
      const images = await Promise.all(batch.map((index) => this.#makePicture(document, index)));
      if (this.#closing.signal.aborted) return;
      const pictures = images.map((image) =>
        image ? { image, address: URL.createObjectURL(image) } : "failed",
      );
      this.#change((page) => {
        const picture = pictures[batch.indexOf(page.pageIndex)];
        return picture ? { ...page, picture } : page;
      });
    }
  }

  async #makePicture({ plugin }: OpenDocument, pageIndex: number): Promise<Blob | undefined> {
    const { signal } = this.#closing;
    const request = { pageNumber: pageIndex + 1, dotsPerInch, type: "image/png" } as const;
    for (let tries = 0; tries < mostTries && !signal.aborted; tries++) {
      try {
        return await plugin.getPicture(request, signal);
      } catch (error) {
        if (!signal.aborted) logger.error("A page could not be painted", error);
      }
    }
    return undefined;
  }

  #change(change: (page: PageModel) => PageModel): void {
    this.update({ ...this.state, pages: this.state.pages.map(change) });
  }
}
