import type { WrappedPdfiumModule } from "@embedpdf/pdfium";
import { ByteReader } from "./byte-reader.ts";
import type { DocumentToOpen, PageRequest, RendererCalls, TileRequest } from "./messages.ts";

const drawAnnotations = 0x01;
const redFirst = 0x10;

/** PDFium's positions have 32 bits. */
const maxFileSize = 2 ** 32 - 1;

/** Parsed pages are kept for the next zoom or tile, but each may hold large pictures. */
const maxOpenPages = 4;

interface OpenDocument {
  readonly handle: number;
  /** Where PDFium finds the file. */
  readonly access: number;
  readonly sizes: readonly (readonly [number, number])[];
  /** Page handles by page number, the last used at the end. */
  readonly pages: Map<number, number>;
}

interface Area {
  readonly x: number;
  readonly y: number;
  readonly width: number;
  readonly height: number;
}

/** Makes what is handed out of red, green, blue and alpha bytes, which are valid until it is done. */
export type MakePicture<Picture> = (
  pixels: Uint8ClampedArray<ArrayBuffer>,
  width: number,
  height: number,
) => Picture;

/** Paints pages of any number of open documents. */
export class PageRenderer<Picture> implements RendererCalls<Promise<Picture>> {
  readonly #pdfium: WrappedPdfiumModule;
  readonly #makePicture: MakePicture<Picture | Promise<Picture>>;
  readonly #documents = new Map<string, OpenDocument>();
  /** The open documents' bytes by the addresses of their accesses. */
  readonly #files = new Map<number, ByteReader>();
  readonly #readFile: number;

  constructor(pdfium: WrappedPdfiumModule, makePicture: MakePicture<Picture | Promise<Picture>>) {
    this.#pdfium = pdfium;
    this.#makePicture = makePicture;
    pdfium.PDFiumExt_Init();
    const readFile = (access: number, position: number, target: number, length: number) => {
      const bytes = this.#memory.subarray(target, target + length);
      this.#files.get(access)!.copy(position >>> 0, bytes);
      return 1;
    };
    this.#readFile = pdfium.pdfium.addFunction(readFile, "iiiii");
  }

  initializePdfRenderer({ documentBytes, documentID }: DocumentToOpen): number {
    const access = this.#openFile(new ByteReader(documentBytes));
    const handle = this.#pdfium.FPDF_LoadCustomDocument(access, "");
    if (!handle) {
      const code = this.#pdfium.FPDF_GetLastError();
      this.#closeFile(access);
      throw new Error(`The renderer cannot open the document: code ${code}.`);
    }
    const sizes = this.#readSizes(handle);
    this.#documents.set(documentID, { handle, access, sizes, pages: new Map() });
    return sizes.length;
  }

  getPagesWidth(documentID: string): number[] {
    return this.#document(documentID).sizes.map(([width]) => width);
  }

  getPagesHeight(documentID: string): number[] {
    return this.#document(documentID).sizes.map(([, height]) => height);
  }

  getPage({ index, width, height, documentID }: PageRequest): Promise<Picture> {
    return this.#paint(documentID, index, { x: 0, y: 0, width, height }, { width, height });
  }

  getTileImage(request: TileRequest): Promise<Picture> {
    const { documentID, pageNumber, scale } = request;
    const [width, height] = this.#document(documentID).sizes[pageNumber - 1] ?? [0, 0];
    const tile = {
      x: Math.round(request.x * scale),
      y: Math.round(request.y * scale),
      width: wholePixels(request.width),
      height: wholePixels(request.height),
    };
    const page = { width: wholePixels(width * scale), height: wholePixels(height * scale) };
    return this.#paint(documentID, pageNumber, tile, page);
  }

  closeDocument(documentID: string): number {
    const document = this.#documents.get(documentID);
    if (document) {
      this.#documents.delete(documentID);
      for (const page of document.pages.values()) this.#pdfium.FPDF_ClosePage(page);
      this.#pdfium.FPDF_CloseDocument(document.handle);
      this.#closeFile(document.access);
    }
    return this.#memory.length;
  }

  /** Returns the address of what PDFium wants to know of a file: its size and how it is read. */
  #openFile(bytes: ByteReader): number {
    if (bytes.size > maxFileSize) throw new Error(`The renderer opens no ${bytes.size} bytes.`);
    const access = this.#allocate(3 * 4);
    new Uint32Array(this.#memory.buffer, access, 3).set([bytes.size, this.#readFile, access]);
    this.#files.set(access, bytes);
    return access;
  }

  #closeFile(access: number): void {
    this.#files.delete(access);
    this.#free(access);
  }

  /** Paints the part `tile` of a page that is `page` device pixels large. */
  async #paint(
    documentID: string,
    pageNumber: number,
    tile: Area,
    page: { readonly width: number; readonly height: number },
  ): Promise<Picture> {
    const handle = this.#openPage(this.#document(documentID), pageNumber);
    const { x, y, width, height } = tile;
    const bitmap = this.#pdfium.FPDFBitmap_Create(width, height, 0);
    if (!bitmap) throw new Error(`No memory for a bitmap of ${width} x ${height} pixels.`);
    try {
      this.#pdfium.FPDFBitmap_FillRect(bitmap, 0, 0, width, height, 0xffffffff);
      const flags = drawAnnotations | redFirst;
      this.#pdfium.FPDF_RenderPageBitmap(bitmap, handle, -x, -y, page.width, page.height, 0, flags);
      const start = this.#pdfium.FPDFBitmap_GetBuffer(bitmap);
      const buffer = this.#memory.buffer as ArrayBuffer;
      const pixels = new Uint8ClampedArray(buffer, start, width * height * 4);
      return await this.#makePicture(pixels, width, height);
    } finally {
      this.#pdfium.FPDFBitmap_Destroy(bitmap);
    }
  }

  #openPage({ handle, pages }: OpenDocument, pageNumber: number): number {
    const page = pages.get(pageNumber) ?? this.#pdfium.FPDF_LoadPage(handle, pageNumber - 1);
    if (!page) throw new Error(`The renderer cannot load page ${pageNumber}.`);
    pages.delete(pageNumber);
    pages.set(pageNumber, page);
    if (pages.size > maxOpenPages) {
      const [oldest, oldestPage] = pages.entries().next().value!;
      pages.delete(oldest);
      this.#pdfium.FPDF_ClosePage(oldestPage);
    }
    return page;
  }

  #readSizes(document: number): [number, number][] {
    const pdfium = this.#pdfium;
    const count = pdfium.FPDF_GetPageCount(document);
    const address = this.#allocate(4 * 4);
    const readSize = (index: number): [number, number] => {
      const isFound = pdfium.FPDF_GetPageSizeByIndexF(document, index, address);
      return isFound ? [this.#readFloat(address), this.#readFloat(address + 4)] : [0, 0];
    };
    const sizes = Array.from({ length: count }, (_, index) => {
      const size = readSize(index);
      if (size[0] > 0 && size[1] > 0) return size;
      this.#dropCropBox(document, index, address);
      return readSize(index);
    });
    this.#free(address);
    return sizes;
  }

  /** A crop box beside the page leaves nothing to paint: such a page is shown whole. */
  #dropCropBox(document: number, index: number, address: number): void {
    const page = this.#pdfium.FPDF_LoadPage(document, index);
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

  #document(documentID: string): OpenDocument {
    const document = this.#documents.get(documentID);
    if (!document) throw new Error("The renderer does not know this document.");
    return document;
  }

  #readFloat(address: number): number {
    return this.#pdfium.pdfium.getValue(address, "float");
  }

  get #memory(): Uint8Array {
    return (this.#pdfium.pdfium as unknown as { readonly HEAPU8: Uint8Array }).HEAPU8;
  }

  #allocate(size: number): number {
    const address = this.#pdfium.pdfium.wasmExports.malloc(size);
    if (!address) throw new Error(`The renderer has no ${size} bytes of memory left.`);
    return address;
  }

  #free(address: number): void {
    this.#pdfium.pdfium.wasmExports.free(address);
  }
}

/** Drops the fraction, but not the last pixel of a product like 1199.9999999999998. */
function wholePixels(length: number): number {
  return Math.max(1, Math.floor(length + 1e-3));
}
