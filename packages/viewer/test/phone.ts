/*
 * Keeps files in memory and answers a viewer's calls for them and for pictures of pages. A test
 * fills it with `put`; the viewer then looks a file up through `files`, has its bytes read when a
 * document is opened, and asks for pictures, which come after a wait and can be made to fail.
 * Reads, requests, open documents and open bitmaps are noted in public collections meanwhile, so a
 * test can compare them at a chosen moment.
 */
import { PdfDocument } from "@paperlon/engine";
import type {
  DocumentSource,
  FileInfo,
  PageRequest,
  PdfViewerPlatform,
  TileRequest,
} from "@paperlon/platform";

/** Gives its bytes at once: a faked clock doesn't wait for real reading. */
class HeldFile extends File {
  readonly #bytes: Uint8Array<ArrayBuffer>;

  constructor(bytes: Uint8Array<ArrayBuffer>, lastModified = 0) {
    super([bytes], "", { lastModified });
    this.#bytes = bytes;
  }

  override async arrayBuffer(): Promise<ArrayBuffer> {
    // A copy, so that a reader who changes or transfers it leaves the held bytes alone. For a view
    // into a larger buffer, `buffer` without the copy would give out that whole buffer.
    return this.#bytes.slice().buffer;
  }

  override slice(start?: number, end?: number): Blob {
    // A plain Blob would have to be read in real time again. The part's time of change falls back
    // to 0.
    return new HeldFile(this.#bytes.slice(start, end));
  }
}

/** Stands in for the phone's files and its page renderer, which these tests watch. */
export class Phone implements PdfViewerPlatform {
  readonly contents = new Map<string, Uint8Array<ArrayBuffer>>();
  /** Two files can have the same size. */
  readonly #times = new Map<string, number>();
  readonly reads: string[] = [];
  readonly requests: (PageRequest | TileRequest)[] = [];
  readonly openDocuments = new Set<string>();
  readonly openBitmaps = new Set<ImageBitmap>();
  /** The size of every page, in points. */
  pageSizes = [
    [100, 196],
    [100, 196],
    [100, 196],
  ];
  /** How long a picture takes, in milliseconds. */
  paintTime = 10;
  /** How many of the next pictures fail. */
  failures = 0;

  put(path: string, bytes: Uint8Array<ArrayBuffer>): void {
    this.contents.set(path, bytes);
    // Counts up from 1, so a file replaced by one of the same size still gets another time: first
    // 1, then 2.
    this.#times.set(path, (this.#times.get(path) ?? 0) + 1);
  }

  readonly files = {
    stat: async (path: string): Promise<FileInfo | undefined> => {
      const bytes = this.contents.get(path);
      return bytes && { path, size: bytes.length, modified: this.#times.get(path)! };
    },
    readBlob: async (path: string): Promise<File> => {
      this.reads.push(path);
      const bytes = this.contents.get(path);
      if (!bytes) throw Object.assign(new Error("The host answered: missing"), { code: "missing" });
      return new HeldFile(bytes, this.#times.get(path));
    },
  };

  async initializePdfRenderer({ documentID, readDocument }: DocumentSource): Promise<number> {
    const bytes = await readDocument();
    const inputBytes = bytes instanceof Blob ? new Uint8Array(await bytes.arrayBuffer()) : bytes;
    // Bytes on which the engine throws reject the call here, before the document counts as open.
    new PdfDocument({ inputBytes }).dispose();
    this.openDocuments.add(documentID);
    return this.pageSizes.length;
  }

  async getPagesWidth(): Promise<number[]> {
    return this.pageSizes.map(([width]) => width);
  }

  async getPagesHeight(): Promise<number[]> {
    return this.pageSizes.map(([, height]) => height);
  }

  getPage(request: PageRequest, signal?: AbortSignal): Promise<ImageBitmap> {
    return this.#paint(request, signal);
  }

  getTileImage(request: TileRequest, signal?: AbortSignal): Promise<ImageBitmap> {
    return this.#paint(request, signal);
  }

  async getPicture(): Promise<Blob> {
    return new Blob();
  }

  async closeDocument(documentID: string): Promise<void> {
    this.openDocuments.delete(documentID);
  }

  async #paint(request: PageRequest | TileRequest, signal?: AbortSignal): Promise<ImageBitmap> {
    // Noted before the wait, so requests that are aborted or fail are in the list too.
    this.requests.push(request);
    await new Promise((resolve) => setTimeout(resolve, this.paintTime));
    // An aborted request ends here, before it could use up one of the `failures`.
    signal?.throwIfAborted();
    if (this.failures > 0) {
      this.failures -= 1;
      throw new Error("The renderer stopped.");
    }
    const { width, height } = request;
    const bitmap = { width, height, close: () => this.openBitmaps.delete(bitmap) } as ImageBitmap;
    this.openBitmaps.add(bitmap);
    return bitmap;
  }
}
