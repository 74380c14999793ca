import type { PdfDocument, PdfSize } from "@paperlon/engine";
import type { DocumentBytes } from "@paperlon/platform";
import { decrypt } from "./decrypt.ts";
import type { PdfProvider } from "./file-pdf.ts";
import { PdfViewerPlugin } from "./pdf-viewer-plugin.ts";

/** Gives a file as it opens without a password; the signal drops what nobody waits for any more. */
type ReadDocument = (signal?: AbortSignal) => Promise<DocumentBytes>;

/** A document that is open in the renderer, and in the engine once somebody needs it there. */
export class OpenDocument {
  readonly plugin: PdfViewerPlugin;
  /** As displayed, in points. */
  readonly pageSizes: readonly PdfSize[];
  readonly #read: ReadDocument;
  #document: Promise<PdfDocument> | undefined;

  constructor(plugin: PdfViewerPlugin, pageSizes: readonly PdfSize[], read: ReadDocument) {
    this.plugin = plugin;
    this.pageSizes = pageSizes;
    this.#read = read;
  }

  getDocument(): Promise<PdfDocument> {
    this.#document ??= this.#read().then(async (bytes) => {
      const inputBytes = bytes instanceof Blob ? new Uint8Array(await bytes.arrayBuffer()) : bytes;
      const { PdfDocument } = await import("./engine-document.ts");
      return new PdfDocument({ inputBytes });
    });
    return this.#document;
  }

  /** The engine's part stays until `work` on it is done. */
  close(work: Promise<unknown> = Promise.resolve()): void {
    this.plugin.closeDocument();
    work.then(async () => (await this.#document)?.dispose()).catch(() => undefined);
  }
}

/** Opens a file, or leaves nothing open. `onRead` is called when the file is there. */
export async function openDocument(
  source: PdfProvider,
  password: string,
  onRead: () => void,
  signal: AbortSignal,
): Promise<OpenDocument> {
  // First of all, since a renderer that has to start does so while the file is read.
  const plugin = new PdfViewerPlugin();
  const file = await source.getPdfBytes();
  signal.throwIfAborted();
  onRead();
  const open = async (read: ReadDocument) => {
    try {
      const pageSizes = await plugin.initializePdfRenderer(() => read(signal), signal);
      signal.throwIfAborted();
      if (pageSizes.length === 0) throw new Error("The document has no pages.");
      return new OpenDocument(plugin, pageSizes, read);
    } catch (failure) {
      plugin.closeDocument();
      throw failure;
    }
  };
  try {
    return await open(async () => file);
  } catch {
    signal.throwIfAborted();
    // It has a password, or only the engine can read it: as it writes the file, the renderer can too.
    return open((reader) => decrypt({ file, password }, reader));
  }
}
