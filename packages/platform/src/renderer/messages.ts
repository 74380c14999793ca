export interface DocumentToOpen {
  /** The whole file; it opens without a password. */
  readonly documentBytes: DocumentBytes;
  readonly documentID: string;
}

/** A blob is read where it lies. A buffer is handed over, so that nobody has to copy it. */
export type DocumentBytes = Blob | Uint8Array<ArrayBuffer>;

interface BitmapRequest {
  readonly documentID: string;
  /** What is left out: annotations, by their places in the page's /Annots. */
  readonly hidden?: readonly number[];
}

export interface PageRequest extends BitmapRequest {
  /** The page's number, from 1. */
  readonly index: number;
  /** The bitmap's size in device pixels; the whole page fills it. */
  readonly width: number;
  readonly height: number;
}

export interface TileRequest extends BitmapRequest {
  readonly pageNumber: number;
  /** Device pixels per point. */
  readonly scale: number;
  /** The tile's corner in points from the page's top left. */
  readonly x: number;
  readonly y: number;
  /** The tile's size in device pixels. */
  readonly width: number;
  readonly height: number;
}

export interface PictureRequest {
  readonly documentID: string;
  /** From 1. */
  readonly pageNumber: number;
  readonly dotsPerInch: number;
  readonly type: "image/png" | "image/jpeg";
}

/** What the renderer answers; `Picture` is how its bitmaps travel. */
export interface RendererCalls<Picture> {
  /** Opens a document and returns its page count. */
  initializePdfRenderer(document: DocumentToOpen): number;
  /** As displayed, in points, in page order. */
  getPagesWidth(documentID: string): number[];
  getPagesHeight(documentID: string): number[];
  getPage(request: PageRequest): Picture;
  getTileImage(request: TileRequest): Picture;
  /** The whole page as a file. */
  getPicture(request: PictureRequest): Promise<Blob>;
  /** Returns how much memory the renderer now takes, in bytes. */
  closeDocument(documentID: string): number;
}
