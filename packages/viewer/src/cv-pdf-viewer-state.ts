import type { FileInfo } from "@paperlon/platform";
import { ChangeNotifier } from "./change-notifier.ts";
import { DocumentView, type ViewOptions } from "./document-view.ts";
import type { UndoHistoryController } from "./history.ts";
import { DocumentLoader, type WriteOptions } from "./loading/document-loader.ts";
import type { PdfDocumentLoadFailedDetails } from "./loading/load-failure.ts";
import type { OpenDocument } from "./open-document.ts";
import type { StagedPages } from "./pages/page-stage.ts";
import { PasswordPrompt } from "./password/password-prompt.ts";
import { PdfViewerController } from "./pdf-viewer-controller.ts";

export interface CvPdfViewerOptions extends ViewOptions {
  /** The file's path in the phone's storage. */
  readonly file: string;
  readonly password?: string | undefined;
  /** Drives the viewer from outside. */
  readonly controller?: PdfViewerController | undefined;
  /** Undoes and redoes from outside. */
  readonly undoController?: UndoHistoryController | undefined;
  /** Whether people are asked for a missing or wrong password; true unless said otherwise. */
  readonly canShowPasswordDialog?: boolean | undefined;
  readonly onDocumentLoadFailed?: ((details: PdfDocumentLoadFailedDetails) => void) | undefined;
}

export type ViewerContent = "loading" | "failed" | StagedPages;

/** Shows one document after the other, as the application asks for them and their files change. */
export class CvPdfViewerState extends ChangeNotifier {
  readonly passwordPrompt = new PasswordPrompt((password) => this.#loader.retry(password));
  readonly view = new DocumentView({
    onOpen: () => this.#controller!.attach(this),
    onStage: (pages) => this.#show(pages),
    onMove: (position) => this.#controller?.setPosition(position),
  });
  readonly #loader = new DocumentLoader({
    onLoading: (isRetry) => {
      if (!isRetry) this.passwordPrompt.close();
      this.#close("loading");
    },
    onLoaded: (document) => {
      this.passwordPrompt.close();
      this.#adopt(document);
    },
    onRenewed: (document) => {
      document.drawings.takeOver(this.document!.drawings);
      document.search.takeOver(this.document!.search);
      this.#release();
      this.#adopt(document);
    },
    onFailed: (details, isRetry) => {
      this.#close("failed");
      if (details.code !== "password") this.passwordPrompt.close();
      else if (isRetry) this.passwordPrompt.refuse();
      else if (this.#options?.canShowPasswordDialog ?? true) this.passwordPrompt.open();
      this.#options?.onDocumentLoadFailed?.(details);
    },
  });
  readonly #ownController = new PdfViewerController();
  #controller: PdfViewerController | undefined;
  #options: CvPdfViewerOptions | undefined;
  #content: ViewerContent = "loading";

  /** What is shown, with all that people did to it. */
  get document(): OpenDocument | undefined {
    return this.view.document;
  }

  get controller(): PdfViewerController {
    return this.#controller ?? this.#ownController;
  }

  readonly getContent = (): ViewerContent => this.#content;

  /** Takes a new configuration, which may be the old one. */
  update(options: CvPdfViewerOptions): void {
    const controller = options.controller ?? this.#ownController;
    if (this.#controller !== controller) this.#adoptController(controller);
    // Nothing waits for a document that is shown: it may only have been renamed.
    else if (!this.#isShown && this.#options?.file !== options.file) controller.dropRequests();
    if (this.#options?.undoController !== options.undoController) {
      this.#options?.undoController?.follow(undefined);
      options.undoController?.follow(this.document?.history);
    }
    this.#options = options;
    this.#loader.show(options.file, options.password ?? "");
    this.view.update(options);
  }

  /** Writes what people did into the document's file, as `DocumentLoader` does. */
  writeChanges(options?: WriteOptions): Promise<FileInfo | undefined> {
    return this.#loader.writeChanges(options);
  }

  dispose(): void {
    this.#loader.dispose();
    this.#close("loading");
    this.#controller = undefined;
    this.#options = undefined;
    this.view.update({});
  }

  #adoptController(controller: PdfViewerController): void {
    this.#controller?.detach(this);
    this.#controller = controller;
    this.view.report();
    if (this.#isShown) controller.attach(this);
  }

  get #isShown(): boolean {
    return typeof this.#content === "object";
  }

  #adopt(document: OpenDocument): void {
    this.#options?.undoController?.follow(document.history);
    this.view.open(document);
  }

  /** Lets go of the document, but not of the place in it: another one may follow at once. */
  #release(): void {
    this.#controller?.detach(this);
    this.view.close();
    this.#options?.undoController?.follow(undefined);
    this.#content = "loading";
  }

  #close(content: "loading" | "failed"): void {
    this.#release();
    this.#show(content);
    this.view.reset();
  }

  #show(content: ViewerContent): void {
    this.#content = content;
    this.notifyListeners();
  }
}
