/*
 * Holds what the link views share: answers from the worker by page number, and a single pending
 * web address whose setter notifies listeners so that the dialog redraws.
 */
import { ChangeNotifier } from "../change-notifier.ts";
import type { DocumentWorker } from "../document/document-worker.ts";
import { PageAnswers } from "../document/page-answers.ts";
import type { PageLink } from "./read-links.ts";

/** The links of an open document. */
export class DocumentLinks extends ChangeNotifier {
  readonly pages: PageAnswers<readonly PageLink[]>;
  #offered: string | undefined;

  constructor(worker: DocumentWorker) {
    super();
    this.pages = new PageAnswers((pageNumber) =>
      worker.ask((holder) => holder.call("readLinks", pageNumber)),
    );
  }

  /** A web page that opens once people agree. */
  get offered(): string | undefined {
    return this.#offered;
  }

  /**
   * A new address replaces a pending one; undefined withdraws the offer.
   */
  set offered(address: string | undefined) {
    this.#offered = address;
    this.notifyListeners();
  }
}
