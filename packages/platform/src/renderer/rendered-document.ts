import type { WrappedPdfiumModule } from "@embedpdf/pdfium";
import { FormFields, type PaintedArea } from "./form-fields.ts";
import { allocate } from "./memory.ts";
import type { PageRequest } from "./messages.ts";

const drawAnnotations = 0x01;
const redFirst = 0x10;
/** What an annotation's flags say when it isn't shown. */
const hiddenFlag = 0x02;

/** Parsed pages are kept for the next zoom or tile, but each may hold large pictures. */
const maxOpenPages = 4;

interface OpenPage {
  readonly handle: number;
  readonly hasFields: boolean;
}

/** What to paint of a page: the part at `x` and `y` of a page that is `page` device pixels large. */
export interface View extends Pick<PageRequest, "hidden"> {
  readonly x: number;
  readonly y: number;
  readonly width: number;
  readonly height: number;
  readonly page: { readonly width: number; readonly height: number };
}

/** One document that PDFium has open. */
export class RenderedDocument {
  /** As displayed, in points, in page order. */
  readonly sizes: readonly (readonly [width: number, height: number])[];
  readonly #pdfium: WrappedPdfiumModule;
  readonly #handle: number;
  /** By page number, the last used at the end. */
  readonly #pages = new Map<number, OpenPage>();
  /** There since the first page with fields. */
  #fields: FormFields | undefined;

  constructor(pdfium: WrappedPdfiumModule, handle: number) {
    this.#pdfium = pdfium;
    this.#handle = handle;
    this.sizes = this.#readSizes();
  }

  /** Paints on a bitmap of the view's size. */
  paint(bitmap: number, pageNumber: number, { x, y, page, hidden = [] }: View): void {
    const { handle, hasFields } = this.#openPage(pageNumber);
    const area: PaintedArea = [-x, -y, page.width, page.height];
    const show = this.#hide(handle, hidden);
    this.#pdfium.FPDF_RenderPageBitmap(bitmap, handle, ...area, 0, drawAnnotations | redFirst);
    if (hasFields) this.#fields!.paint(bitmap, handle, area, redFirst);
    show();
  }

  close(): void {
    for (const page of this.#pages.values()) this.#closePage(page);
    this.#fields?.close();
    this.#pdfium.FPDF_CloseDocument(this.#handle);
  }

  /** Hides annotations and returns what shows them again. */
  #hide(page: number, places: readonly number[]): () => void {
    const pdfium = this.#pdfium;
    const annotations = places
      .map((place) => pdfium.FPDFPage_GetAnnot(page, place))
      .filter((annotation) => annotation !== 0)
      .map((annotation) => ({ annotation, flags: pdfium.FPDFAnnot_GetFlags(annotation) }));
    for (const { annotation, flags } of annotations) {
      pdfium.FPDFAnnot_SetFlags(annotation, flags | hiddenFlag);
    }
    return () => {
      for (const { annotation, flags } of annotations) {
        pdfium.FPDFAnnot_SetFlags(annotation, flags);
        pdfium.FPDFPage_CloseAnnot(annotation);
      }
    };
  }

  #openPage(pageNumber: number): OpenPage {
    const page = this.#pages.get(pageNumber) ?? this.#loadPage(pageNumber);
    this.#pages.delete(pageNumber);
    this.#pages.set(pageNumber, page);
    if (this.#pages.size > maxOpenPages) {
      const [oldest, oldestPage] = this.#pages.entries().next().value!;
      this.#pages.delete(oldest);
      this.#closePage(oldestPage);
    }
    return page;
  }

  #loadPage(pageNumber: number): OpenPage {
    const handle = this.#pdfium.FPDF_LoadPage(this.#handle, pageNumber - 1);
    if (!handle) throw new Error(`The renderer cannot load page ${pageNumber}.`);
    const hasFields = FormFields.areOn(this.#pdfium, handle);
    if (hasFields) {
      this.#fields ??= new FormFields(this.#pdfium, this.#handle);
      this.#fields.openPage(handle);
    }
    return { handle, hasFields };
  }

  #closePage({ handle, hasFields }: OpenPage): void {
    if (hasFields) this.#fields!.closePage(handle);
    this.#pdfium.FPDF_ClosePage(handle);
  }

  #readSizes(): [number, number][] {
    const pdfium = this.#pdfium;
    const address = allocate(pdfium, 4 * 4);
    const readSize = (index: number): [number, number] => {
      const isFound = pdfium.FPDF_GetPageSizeByIndexF(this.#handle, index, address);
      return isFound ? [this.#readFloat(address), this.#readFloat(address + 4)] : [0, 0];
    };
    const count = pdfium.FPDF_GetPageCount(this.#handle);
    const sizes = Array.from({ length: count }, (_, index) => {
      const size = readSize(index);
      if (size[0] > 0 && size[1] > 0) return size;
      this.#dropCropBox(index, address);
      return readSize(index);
    });
    pdfium.pdfium.wasmExports.free(address);
    return sizes;
  }

  /** A crop box beside the page leaves nothing to paint: such a page is shown whole. */
  #dropCropBox(index: number, address: number): void {
    const page = this.#pdfium.FPDF_LoadPage(this.#handle, index);
    if (!page) return;
    const sides = [0, 4, 8, 12].map((offset) => address + offset) as [
      number,
      number,
      number,
      number,
    ];
    if (this.#pdfium.FPDFPage_GetMediaBox(page, ...sides)) {
      const [left, bottom, right, top] = sides.map((side) => this.#readFloat(side));
      this.#pdfium.FPDFPage_SetCropBox(page, left, bottom, right, top);
    }
    this.#pdfium.FPDF_ClosePage(page);
  }

  #readFloat(address: number): number {
    return this.#pdfium.pdfium.getValue(address, "float");
  }
}
