import { ChangeNotifier } from "../change-notifier.ts";
import type { Viewer } from "../viewer.ts";
import type { TextSearch } from "./text-search.ts";
import type { TextSelection } from "./text-selection.ts";

/** What a controller's search has found so far. One made without a controller stays empty. */
export class PdfTextSearchResult extends ChangeNotifier {
  #viewer: Viewer | undefined;
  #search: TextSearch | undefined;
  #selection: TextSelection | undefined;
  /** Waits for a document. */
  #text: string | undefined;
  /** Where the last match was shown. */
  #pageNumber = 0;

  /** Which match is the current one, from 1; 0 without any. */
  get currentOccurrenceIndex(): number {
    return this.#search?.currentIndex ?? 0;
  }

  get totalSearchTextCount(): number {
    return this.#search?.count ?? 0;
  }

  get hasSearchResult(): boolean {
    return this.totalSearchTextCount > 0;
  }

  /** Whether there may be more than was found so far. */
  get isSearching(): boolean {
    return this.#search?.isRunning ?? false;
  }

  /** Shows the next match; after the last one comes the first. */
  nextInstance(): void {
    this.#step(true);
  }

  previousInstance(): void {
    this.#step(false);
  }

  /** Ends the search. */
  clear(): void {
    this.#text = undefined;
    this.#search?.clear();
  }

  /** @internal */
  start(text: string): void {
    this.#text = text;
    this.#begin();
  }

  /** @internal The viewer shows a document from now on. */
  attach(viewer: Viewer, search: TextSearch, selection: TextSelection): void {
    this.#viewer = viewer;
    this.#search = search;
    this.#selection = selection;
    search.addListener(this.#notify);
    this.#begin();
  }

  /** @internal */
  detach(): void {
    this.#viewer = undefined;
    this.#search?.removeListener(this.#notify);
    this.#search = undefined;
    this.#selection = undefined;
    this.notifyListeners();
  }

  readonly #notify = () => this.notifyListeners();

  #begin(): void {
    if (!this.#search || this.#text === undefined) return;
    void this.#search.start(this.#text, () => this.#show());
    this.#text = undefined;
  }

  #step(isNext: boolean): void {
    if (!this.hasSearchResult) return;
    const { pageNumber } = this.#viewer!;
    this.#search!.step(isNext, pageNumber === this.#pageNumber ? undefined : pageNumber);
    this.#show();
  }

  #show(): void {
    const viewer = this.#viewer!;
    const { pageNumber, rotation, bounds } = this.#search!.current!;
    // Matches aren't marked while text is selected.
    this.#selection!.clear();
    viewer.reveal(bounds, viewer.findPageGeometry(pageNumber, rotation));
    this.#pageNumber = viewer.pageNumber;
  }
}
