import type { WrappedPdfiumModule } from "@embedpdf/pdfium";
import { ByteReader } from "./byte-reader.ts";
import { provideFallbackFonts, type ReadFont } from "./fallback-fonts.ts";
import { memoryOf, store } from "./memory.ts";
import type {
  DocumentToOpen,
  PageRequest,
  PictureRequest,
  RendererCalls,
  TileRequest,
} from "./messages.ts";
import { RenderedDocument, type View } from "./rendered-document.ts";

/** PDFium's positions have 32 bits. */
const maxFileSize = 2 ** 32 - 1;

const pointsPerInch = 72;

/** Browsers make no larger canvas, so a picture of a larger page is less sharp than asked for. */
const longestSide = 16_384;
const largestArea = 2 ** 26;

interface OpenDocument {
  readonly document: RenderedDocument;
  /** Where PDFium finds the file. */
  readonly access: number;
}

/** Red, green, blue and alpha bytes, which are valid only until the next step. */
export interface Pixels {
  readonly data: Uint8ClampedArray<ArrayBuffer>;
  readonly width: number;
  readonly height: number;
}

/** What the renderer needs of the place where it runs. */
export interface Surroundings<Picture> {
  readonly readFont: ReadFont;
  /** Makes what goes to the screen. */
  readonly makePicture: (pixels: Pixels) => Picture;
  readonly encode: (pixels: Pixels, type: PictureRequest["type"]) => Promise<Blob>;
}

/** Paints pages of any number of open documents. */
export class PageRenderer<Picture> implements RendererCalls<Picture> {
  readonly #pdfium: WrappedPdfiumModule;
  readonly #surroundings: Surroundings<Picture>;
  readonly #documents = new Map<string, OpenDocument>();
  /** The open documents' bytes by the addresses of their accesses. */
  readonly #files = new Map<number, ByteReader>();
  readonly #readFile: number;

  constructor(pdfium: WrappedPdfiumModule, surroundings: Surroundings<Picture>) {
    this.#pdfium = pdfium;
    this.#surroundings = surroundings;
    pdfium.PDFiumExt_Init();
    provideFallbackFonts(pdfium, surroundings.readFont);
    const readFile = (access: number, position: number, target: number, length: number) => {
      const bytes = memoryOf(pdfium).subarray(target, target + length);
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
    const document = new RenderedDocument(this.#pdfium, handle);
    this.#documents.set(documentID, { document, access });
    return document.sizes.length;
  }

  getPagesWidth(documentID: string): number[] {
    return this.#document(documentID).sizes.map(([width]) => width);
  }

  getPagesHeight(documentID: string): number[] {
    return this.#document(documentID).sizes.map(([, height]) => height);
  }

  getPage({ documentID, index, width, height, hidden }: PageRequest): Picture {
    const view = { x: 0, y: 0, width, height, page: { width, height }, hidden };
    return this.#paint(documentID, index, view, this.#surroundings.makePicture);
  }

  getTileImage(request: TileRequest): Picture {
    const { documentID, pageNumber, scale, hidden } = request;
    const view = {
      x: Math.round(request.x * scale),
      y: Math.round(request.y * scale),
      width: wholePixels(request.width),
      height: wholePixels(request.height),
      page: this.#pageSize(documentID, pageNumber, scale),
      hidden,
    };
    return this.#paint(documentID, pageNumber, view, this.#surroundings.makePicture);
  }

  getPicture({ documentID, pageNumber, dotsPerInch, type }: PictureRequest): Promise<Blob> {
    const { width, height } = this.#pageSize(documentID, pageNumber, 1);
    const scale = Math.min(
      dotsPerInch / pointsPerInch,
      longestSide / Math.max(width, height),
      Math.sqrt(largestArea / (width * height)),
    );
    const page = this.#pageSize(documentID, pageNumber, scale);
    return this.#paint(documentID, pageNumber, { x: 0, y: 0, ...page, page }, (pixels) =>
      this.#surroundings.encode(pixels, type),
    );
  }

  closeDocument(documentID: string): number {
    const open = this.#documents.get(documentID);
    if (open) {
      this.#documents.delete(documentID);
      open.document.close();
      this.#closeFile(open.access);
    }
    return memoryOf(this.#pdfium).length;
  }

  /** Returns the address of what PDFium wants to know of a file: its size and how it is read. */
  #openFile(bytes: ByteReader): number {
    if (bytes.size > maxFileSize) throw new Error(`The renderer opens no ${bytes.size} bytes.`);
    const access = store(this.#pdfium, [bytes.size, this.#readFile, 0]);
    // PDFium hands this back when it reads.
    new Uint32Array(memoryOf(this.#pdfium).buffer, access, 3)[2] = access;
    this.#files.set(access, bytes);
    return access;
  }

  #closeFile(access: number): void {
    this.#files.delete(access);
    this.#pdfium.pdfium.wasmExports.free(access);
  }

  #paint<Result>(
    documentID: string,
    pageNumber: number,
    view: View,
    use: (pixels: Pixels) => Result,
  ): Result {
    const document = this.#document(documentID);
    const { width, height } = view;
    const bitmap = this.#pdfium.FPDFBitmap_Create(width, height, 0);
    if (!bitmap) throw new Error(`No memory for a bitmap of ${width} x ${height} pixels.`);
    try {
      this.#pdfium.FPDFBitmap_FillRect(bitmap, 0, 0, width, height, 0xffffffff);
      document.paint(bitmap, pageNumber, view);
      const start = this.#pdfium.FPDFBitmap_GetBuffer(bitmap);
      const { buffer } = memoryOf(this.#pdfium);
      const data = new Uint8ClampedArray(buffer, start, width * height * 4);
      return use({ data, width, height });
    } finally {
      this.#pdfium.FPDFBitmap_Destroy(bitmap);
    }
  }

  /** The page's size in whole device pixels, `scale` of them to a point. */
  #pageSize(documentID: string, pageNumber: number, scale: number) {
    const [width, height] = this.#document(documentID).sizes[pageNumber - 1] ?? [0, 0];
    return { width: wholePixels(width * scale), height: wholePixels(height * scale) };
  }

  #document(documentID: string): RenderedDocument {
    const open = this.#documents.get(documentID);
    if (!open) throw new Error("The renderer does not know this document.");
    return open.document;
  }
}

/** Drops the fraction, but not the last pixel of a product like 1199.9999999999998. */
function wholePixels(length: number): number {
  return Math.max(1, Math.floor(length + 1e-3));
}
