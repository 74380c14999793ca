import { PdfDocument, type PdfSize } from "@paperlon/engine";
import { decrypt } from "./decrypt.ts";
import type { PdfProvider } from "./file-pdf.ts";
import { needsPassword } from "./load-failure.ts";
import { PdfViewerPlugin } from "./pdf-viewer-plugin.ts";

/** A document that is open in the engine and in the renderer. */
export interface OpenDocument {
  readonly document: PdfDocument;
  readonly plugin: PdfViewerPlugin;
  /** As displayed, in points. */
  readonly pageSizes: readonly PdfSize[];
}

/**
 * Opens a file in the engine and in the renderer, or leaves it open in neither. `onRead` is called
 * when the file is there.
 */
export async function openDocument(
  source: PdfProvider,
  password: string,
  onRead: () => void,
  signal: AbortSignal,
): Promise<OpenDocument> {
  // First of all, since a renderer that has to start does so while the file is read.
  const plugin = new PdfViewerPlugin();
  const fileBytes = await source.getPdfBytes();
  signal.throwIfAborted();
  onRead();
  const { bytes, document } = await openInEngine(fileBytes, password, signal);
  try {
    const pageSizes = await openInRenderer(plugin, bytes, password, signal);
    signal.throwIfAborted();
    if (pageSizes.length === 0) throw new Error("The document has no pages.");
    return { document, plugin, pageSizes };
  } catch (failure) {
    closeDocument({ document, plugin });
    throw failure;
  }
}

async function openInEngine(
  fileBytes: Uint8Array,
  password: string,
  signal: AbortSignal,
): Promise<{ readonly bytes: Uint8Array; readonly document: PdfDocument }> {
  try {
    return { bytes: fileBytes, document: new PdfDocument({ inputBytes: fileBytes }) };
  } catch (failure) {
    if (!needsPassword(failure)) throw failure;
    const bytes = await decrypt({ bytes: fileBytes, password }, signal);
    return { bytes, document: new PdfDocument({ inputBytes: bytes }) };
  }
}

async function openInRenderer(
  plugin: PdfViewerPlugin,
  bytes: Uint8Array,
  password: string,
  signal: AbortSignal,
): Promise<readonly PdfSize[]> {
  try {
    return await plugin.initializePdfRenderer(bytes, signal);
  } catch {
    signal.throwIfAborted();
    // Some files only the engine can read: as it writes them, the renderer can too.
    return plugin.initializePdfRenderer(await decrypt({ bytes, password }, signal), signal);
  }
}

/** The engine's part stays until `work` on it is done. */
export function closeDocument(
  { document, plugin }: Pick<OpenDocument, "document" | "plugin">,
  work: Promise<unknown> = Promise.resolve(),
): void {
  plugin.closeDocument();
  void work.then(() => document.dispose());
}
