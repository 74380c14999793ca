import type { LiveWorker } from "../tasks/live-worker.ts";
import { TaskQueue, type TurnOptions } from "../tasks/task-queue.ts";
import type {
  DocumentBytes,
  PageRequest,
  PictureRequest,
  RendererCalls,
  TileRequest,
} from "./messages.ts";

export interface DocumentSource {
  readonly documentID: string;
  /** Gives the file, which opens without a password; called again when a renderer has died. */
  readonly readDocument: () => Promise<DocumentBytes>;
}

/** Turns the pages of open documents into bitmaps. Whoever receives a bitmap closes it. */
export interface PdfViewerPlatform {
  /** Opens a document and returns its page count. */
  initializePdfRenderer(document: DocumentSource, signal?: AbortSignal): Promise<number>;
  /** The pages' sizes as displayed, in points, in page order. */
  getPagesWidth(documentID: string): Promise<number[]>;
  getPagesHeight(documentID: string): Promise<number[]>;
  /** The whole page. A request that is aborted before its turn costs nothing. */
  getPage(request: PageRequest, signal?: AbortSignal): Promise<ImageBitmap>;
  /** A part of the page at a scale of its own. */
  getTileImage(request: TileRequest, signal?: AbortSignal): Promise<ImageBitmap>;
  /** The whole page as a file, made once no bitmap is waited for. */
  getPicture(request: PictureRequest, signal?: AbortSignal): Promise<Blob>;
  closeDocument(documentID: string): Promise<void>;
}

let instance: PdfViewerPlatform | undefined;

export const PdfViewerPlatform = {
  /** The page's one renderer; the first use starts it. */
  get instance(): PdfViewerPlatform {
    instance ??= new MethodChannelPdfViewer(startWorker);
    return instance;
  },
};

function startWorker(): Worker {
  return new Worker(new URL("./renderer.worker.ts", import.meta.url), {
    type: "module",
    name: "kestro_vexa_pdfviewer",
  });
}

/** A renderer never gives memory back, so a larger one is replaced once no document is open. */
const maxIdleMemory = 256 * 2 ** 20;

type Renderer = LiveWorker<RendererCalls<ImageBitmap>>;

interface HeldDocument {
  readonly read: () => Promise<DocumentBytes>;
  /** The worker that has the document open. */
  renderer: Renderer | undefined;
  pageCount: number;
}

/** Asks the renderer, and gives a new one the same documents when it has died. */
export class MethodChannelPdfViewer implements PdfViewerPlatform {
  readonly #queue: TaskQueue<RendererCalls<ImageBitmap>>;
  readonly #documents = new Map<string, HeldDocument>();

  constructor(startWorker: () => Worker) {
    this.#queue = new TaskQueue(startWorker);
  }

  async initializePdfRenderer(source: DocumentSource, signal?: AbortSignal): Promise<number> {
    const { documentID, readDocument } = source;
    const held = { read: readDocument, renderer: undefined, pageCount: 0 };
    this.#documents.set(documentID, held);
    try {
      await this.#run(documentID, async () => undefined, { signal });
      return held.pageCount;
    } catch (error) {
      void this.closeDocument(documentID);
      throw error;
    }
  }

  getPagesWidth(documentID: string): Promise<number[]> {
    return this.#run(documentID, (renderer) => renderer.call("getPagesWidth", documentID));
  }

  getPagesHeight(documentID: string): Promise<number[]> {
    return this.#run(documentID, (renderer) => renderer.call("getPagesHeight", documentID));
  }

  getPage(request: PageRequest, signal?: AbortSignal): Promise<ImageBitmap> {
    return this.#paint(request, (renderer) => renderer.call("getPage", request), signal);
  }

  getTileImage(request: TileRequest, signal?: AbortSignal): Promise<ImageBitmap> {
    return this.#paint(request, (renderer) => renderer.call("getTileImage", request), signal);
  }

  getPicture(request: PictureRequest, signal?: AbortSignal): Promise<Blob> {
    return this.#run(request.documentID, (renderer) => renderer.call("getPicture", request), {
      signal,
      canWait: true,
    });
  }

  async closeDocument(documentID: string): Promise<void> {
    if (!this.#documents.has(documentID)) return;
    const memory = await this.#queue.run(async (renderer) => {
      const document = this.#documents.get(documentID);
      this.#documents.delete(documentID);
      if (document?.renderer !== renderer) return 0;
      return renderer.call("closeDocument", documentID).catch(() => 0);
    });
    if (memory > maxIdleMemory && this.#documents.size === 0) this.#queue.restart();
  }

  #paint(
    { documentID }: PageRequest | TileRequest,
    ask: (renderer: Renderer) => Promise<ImageBitmap>,
    signal: AbortSignal | undefined,
  ): Promise<ImageBitmap> {
    const paint = async (renderer: Renderer) => {
      // The document may just have been opened for it, which takes time.
      signal?.throwIfAborted();
      const bitmap = await ask(renderer);
      if (signal?.aborted) bitmap.close();
      return bitmap;
    };
    return this.#run(documentID, paint, { signal });
  }

  #run<Value>(
    documentID: string,
    work: (renderer: Renderer) => Promise<Value>,
    options?: TurnOptions,
  ): Promise<Value> {
    return this.#queue.run(async (renderer) => {
      const document = this.#documents.get(documentID);
      if (!document) throw new Error("The document is closed.");
      if (document.renderer !== renderer) await open(renderer, documentID, document);
      return work(renderer);
    }, options);
  }
}

async function open(renderer: Renderer, documentID: string, held: HeldDocument): Promise<void> {
  const documentBytes = await held.read();
  const transfer = documentBytes instanceof Blob ? [] : [documentBytes.buffer];
  const document = { documentBytes, documentID };
  held.pageCount = await renderer.call("initializePdfRenderer", document, { transfer });
  held.renderer = renderer;
}
