import { ChangeNotifier } from "../change-notifier.ts";
import type { DocumentWorker } from "../document/document-worker.ts";
import type { BookmarkView } from "./bookmark-view.tsx";
import type { BookmarkItem } from "./read-bookmarks.ts";

/** The outline of an open document, and whether its panel is open. */
export class DocumentBookmarks extends ChangeNotifier {
  readonly #worker: DocumentWorker;
  #view: typeof BookmarkView | undefined;
  #isWanted = false;

  constructor(worker: DocumentWorker) {
    super();
    this.#worker = worker;
  }

  /** What shows the open panel. */
  get view(): typeof BookmarkView | undefined {
    return this.#view;
  }

  /** Fails when the panel's code can't be loaded. */
  async open(): Promise<void> {
    this.#isWanted = true;
    const { BookmarkView } = await import("./bookmark-view.tsx");
    if (this.#isWanted) this.#show(BookmarkView);
  }

  close(): void {
    this.#isWanted = false;
    this.#show(undefined);
  }

  read(): Promise<readonly BookmarkItem[]> {
    return this.#worker.ask((holder) => holder.call("readBookmarks", undefined));
  }

  #show(view: typeof BookmarkView | undefined): void {
    this.#view = view;
    this.notifyListeners();
  }
}
