import type {
  DocumentBytes,
  PageRequest,
  RendererAnswer,
  RendererMessage,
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

/** How long a call that nobody waits for any more may hold up the others, in milliseconds. */
const patience = 1000;

/** A renderer never gives memory back, so a larger one is replaced once no document is open. */
const maxIdleMemory = 256 * 2 ** 20;

interface HeldDocument {
  readonly read: () => Promise<DocumentBytes>;
  /** The worker that has the document open. */
  worker: Worker | undefined;
  pageCount: number;
}

interface Call {
  readonly documentID: string;
  /** None when the document only has to be opened. */
  readonly message: RendererMessage | undefined;
  readonly signal: AbortSignal | undefined;
  readonly resolve: (result: unknown) => void;
  readonly reject: (reason: unknown) => void;
}

class RendererDied extends Error {}

/**
 * Hands the renderer one call at a time, so that calls nobody waits for any more never reach it.
 * When it dies, a new one gets the same documents.
 */
export class MethodChannelPdfViewer implements PdfViewerPlatform {
  readonly #startWorker: () => Worker;
  readonly #documents = new Map<string, HeldDocument>();
  readonly #queue: Call[] = [];
  #current: Call | undefined;
  #worker: Worker | undefined;
  #takeAnswer: ((answer: RendererAnswer | RendererDied) => void) | undefined;

  constructor(startWorker: () => Worker) {
    this.#startWorker = startWorker;
    this.#worker = this.#start();
  }

  async initializePdfRenderer(source: DocumentSource, signal?: AbortSignal): Promise<number> {
    const { documentID, readDocument } = source;
    const held = { read: readDocument, worker: undefined, pageCount: 0 };
    this.#documents.set(documentID, held);
    try {
      await this.#call(documentID, undefined, signal);
      return held.pageCount;
    } catch (error) {
      void this.closeDocument(documentID);
      throw error;
    }
  }

  getPagesWidth(documentID: string): Promise<number[]> {
    return this.#call(documentID, { method: "getPagesWidth", argument: documentID });
  }

  getPagesHeight(documentID: string): Promise<number[]> {
    return this.#call(documentID, { method: "getPagesHeight", argument: documentID });
  }

  getPage(request: PageRequest, signal?: AbortSignal): Promise<ImageBitmap> {
    return this.#call(request.documentID, { method: "getPage", argument: request }, signal);
  }

  getTileImage(request: TileRequest, signal?: AbortSignal): Promise<ImageBitmap> {
    return this.#call(request.documentID, { method: "getTileImage", argument: request }, signal);
  }

  async closeDocument(documentID: string): Promise<void> {
    if (!this.#documents.has(documentID)) return;
    const message = { method: "closeDocument", argument: documentID } as const;
    const memory = await this.#call<number>(documentID, message);
    if (memory > maxIdleMemory && this.#documents.size === 0) {
      this.#stop("It was too large.");
      this.#worker = this.#start();
    }
  }

  #call<T>(
    documentID: string,
    message: RendererMessage | undefined,
    signal?: AbortSignal,
  ): Promise<T> {
    return new Promise((resolve, reject) => {
      const call = { documentID, message, signal, resolve, reject } as Call;
      signal?.throwIfAborted();
      signal?.addEventListener("abort", () => this.#abandon(call), { once: true });
      this.#queue.push(call);
      if (!this.#current) void this.#work();
    });
  }

  #abandon(call: Call): void {
    call.reject(call.signal!.reason);
    if (this.#current !== call) return;
    setTimeout(() => {
      if (this.#current === call) this.#stop("It took too long.");
    }, patience);
  }

  async #work(): Promise<void> {
    for (let call = this.#queue.shift(); call; call = this.#queue.shift()) {
      if (call.signal?.aborted) continue;
      this.#current = call;
      try {
        const result = await this.#perform(call);
        if (call.signal?.aborted && result instanceof ImageBitmap) result.close();
        call.resolve(result);
      } catch (error) {
        call.reject(error);
      }
    }
    this.#current = undefined;
  }

  async #perform({ documentID, message, signal }: Call): Promise<unknown> {
    const document = this.#documents.get(documentID);
    if (message?.method === "closeDocument") {
      this.#documents.delete(documentID);
      const isOpen = document?.worker && document.worker === this.#worker;
      return isOpen ? this.#send(message).catch(() => 0) : 0;
    }
    if (!document) throw new Error("The document is closed.");
    for (let isRetry = false; ; isRetry = true) {
      try {
        if (!document.worker || document.worker !== this.#worker) {
          await this.#open(documentID, document);
        }
        return message && (await this.#send(message));
      } catch (error) {
        if (!(error instanceof RendererDied) || isRetry || signal?.aborted) throw error;
      }
    }
  }

  async #open(documentID: string, document: HeldDocument): Promise<void> {
    const documentBytes = await document.read();
    const argument = { documentBytes, documentID };
    const message = { method: "initializePdfRenderer", argument } as const;
    const transfer = documentBytes instanceof Blob ? [] : [documentBytes.buffer];
    document.pageCount = (await this.#send(message, transfer)) as number;
    document.worker = this.#worker;
  }

  #send(message: RendererMessage, transfer: Transferable[] = []): Promise<unknown> {
    this.#worker ??= this.#start();
    this.#worker.postMessage(message, transfer);
    return new Promise((resolve, reject) => {
      this.#takeAnswer = (answer) => {
        this.#takeAnswer = undefined;
        if (answer instanceof RendererDied) reject(answer);
        else if ("error" in answer) reject(new Error(answer.error));
        else if ("result" in answer) resolve(answer.result);
      };
    });
  }

  #start(): Worker {
    const worker = this.#startWorker();
    worker.onmessage = ({ data }: MessageEvent<RendererAnswer>) => {
      if ("lifeLock" in data) void this.#watch(worker, data.lifeLock);
      else if ("error" in data && data.isFatal) this.#stop(data.error);
      else this.#takeAnswer?.(data);
    };
    worker.onerror = ({ message }) => this.#stop(message);
    return worker;
  }

  /** Some workers die without a word, as when the system needs their memory. */
  async #watch(worker: Worker, lifeLock: string): Promise<void> {
    await navigator.locks.request(lifeLock, () => undefined);
    if (worker === this.#worker) this.#stop("It died.");
  }

  /** The next call starts a new renderer. */
  #stop(reason: string): void {
    this.#worker?.terminate();
    this.#worker = undefined;
    this.#takeAnswer?.(new RendererDied(`The renderer stopped: ${reason}`));
  }
}
