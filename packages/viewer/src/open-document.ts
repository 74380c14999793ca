import type { PdfSize } from "@paperlon/engine";
import { TaskRunner } from "@paperlon/platform";
import { DocumentAnnotations } from "./annotations/document-annotations.ts";
import { DocumentBookmarks } from "./bookmarks/document-bookmarks.ts";
import { DocumentWorker } from "./document/document-worker.ts";
import { PageAnswers } from "./document/page-answers.ts";
import { PdfViewerPlugin } from "./document/pdf-viewer-plugin.ts";
import { DocumentDrawings } from "./drawings/document-drawings.ts";
import { DocumentForm } from "./forms/document-form.ts";
import { ChangeTracker } from "./history.ts";
import { DocumentLinks } from "./links/document-links.ts";
import type { SavedDocument, SaveRequest } from "./save-document.ts";
import type { ViewerTasks } from "./tasks.ts";
import { SelectableText } from "./text/selectable-text.ts";
import { TextSearch } from "./text/text-search.ts";
import { TextSelection } from "./text/text-selection.ts";

const tasks = new TaskRunner<ViewerTasks>();

/** Texts that are kept: those of the pages around the reader. */
const maxTexts = 50;

/**
 * A document that is open in the renderer, and in the engine once somebody asks its worker. What
 * people do to it lives here, however often its pages come and go.
 */
export class OpenDocument {
  readonly plugin: PdfViewerPlugin;
  /** As displayed, in points. */
  readonly pageSizes: readonly PdfSize[];
  readonly worker: DocumentWorker;
  readonly history = new ChangeTracker();
  readonly rotations = new PageAnswers((pageNumber) =>
    this.worker.ask((worker) => worker.call("getRotation", pageNumber)),
  );
  readonly texts = new PageAnswers(
    async (pageNumber) =>
      new SelectableText(await this.worker.ask((worker) => worker.call("readGlyphs", pageNumber))),
    maxTexts,
  );
  readonly search: TextSearch;
  readonly selection = new TextSelection();
  readonly links: DocumentLinks;
  readonly bookmarks: DocumentBookmarks;
  readonly annotations: DocumentAnnotations;
  readonly form: DocumentForm;
  readonly drawings: DocumentDrawings;
  /** What was to be written last: the file may hold it by now. */
  savedBytes: Blob | undefined;
  readonly #source: SaveRequest;
  /** The last save that was begun. */
  #saving: Promise<unknown> | undefined;
  /** The state of the history that the file has. */
  #writtenState: unknown;

  constructor(plugin: PdfViewerPlugin, pageSizes: readonly PdfSize[], source: SaveRequest) {
    this.plugin = plugin;
    this.pageSizes = pageSizes;
    this.worker = new DocumentWorker(source);
    this.search = new TextSearch(this.worker, pageSizes.length);
    this.links = new DocumentLinks(this.worker);
    this.bookmarks = new DocumentBookmarks(this.worker);
    this.annotations = new DocumentAnnotations(this.history, this.worker, plugin, pageSizes.length);
    this.form = new DocumentForm(this.history, this.worker, plugin);
    this.drawings = new DocumentDrawings(this.history, pageSizes.length);
    this.selection.addListener(() => {
      if (this.selection.current) this.annotations.select(undefined);
    });
    this.#source = source;
  }

  /** A tap ends the selection, wherever on the pages. Who steps through matches keeps it. */
  endSelection(): void {
    if (this.search.count === 0) this.selection.clear();
  }

  /** Gives the document as a file that opens without a password. */
  async save(): Promise<Uint8Array> {
    const { file } = await this.#save(this.#source);
    return new Uint8Array(await file.arrayBuffer());
  }

  /** Whether the file lacks something that people did. */
  get isUnwritten(): boolean {
    return this.history.state !== this.#writtenState;
  }

  /** Whether somebody is in the middle of writing what no change has yet: it would go with the document. */
  get isInUse(): boolean {
    return this.annotations.opened !== undefined || this.form.isInUse;
  }

  /**
   * Has the file with all changes written over the old one: it stays protected as it was. `write` also gets the file that
   * was opened, if the new one begins with it.
   */
  async writeChanges(write: (file: Blob, start: Blob | undefined) => Promise<void>): Promise<void> {
    const { state } = this.history;
    const { file, isUpdate } = await this.#save({ ...this.#source, isRewritten: false });
    this.savedBytes = file;
    await write(file, isUpdate ? this.#source.file : undefined);
    this.#writtenState = state;
  }

  /** Gives the file with all that people see, also what they are still typing, or nothing when it has that. */
  async saveShown(): Promise<Blob | undefined> {
    const drawings = this.drawings.shown;
    if (!this.isUnwritten && drawings.length === this.drawings.changes.length) return;
    return (await this.#save({ ...this.#source, isRewritten: false }, drawings)).file;
  }

  close(): void {
    this.search.clear();
    this.selection.clear();
    this.drawings.close();
    this.plugin.closeDocument();
    // Who leaves meanwhile has it saved all the same.
    void Promise.allSettled([this.#saving]).then(() => this.worker.close());
  }

  async #save(request: SaveRequest, drawings = this.drawings.changes): Promise<SavedDocument> {
    const changes = {
      annotations: this.annotations.changes,
      fields: this.form.changes,
      drawings,
    };
    const saving = this.worker.ask((worker) =>
      worker.call("saveHeldDocument", { ...request, changes }),
    );
    this.#saving = saving;
    return saving;
  }
}

/** Where a document's bytes come from. */
export interface PdfProvider {
  getPdfBytes(): Promise<Blob>;
}

/** Opens a file, or leaves nothing open. `onRead` is called when the file is there. */
export async function openDocument(
  provider: PdfProvider,
  password: string,
  onRead: () => void,
  signal: AbortSignal,
): Promise<OpenDocument> {
  // First of all, since a renderer that has to start does so while the file is read.
  const plugin = new PdfViewerPlugin();
  const file = await provider.getPdfBytes();
  signal.throwIfAborted();
  onRead();
  const open = async (source: SaveRequest) => {
    const read = async (): Promise<Blob> =>
      source.isRewritten ? tasks.run("saveFile", source, { signal }) : file;
    try {
      const pageSizes = await plugin.initializePdfRenderer(read, signal);
      signal.throwIfAborted();
      if (pageSizes.length === 0) throw new Error("The document has no pages.");
      return new OpenDocument(plugin, pageSizes, source);
    } catch (failure) {
      plugin.closeDocument();
      throw failure;
    }
  };
  try {
    return await open({ file, password, isRewritten: false });
  } catch {
    signal.throwIfAborted();
    // It has a password, or only the engine can read it: as it writes the file, the renderer can too.
    return open({ file, password, isRewritten: true });
  }
}
