import type { PdfPageRotateAngle, PdfRectangle } from "@paperlon/engine";
import { ChangeNotifier } from "../change-notifier.ts";
import type { DocumentWorker } from "../document/document-worker.ts";
import type { PageMatches } from "./find-text.ts";
import { boxAt } from "./packing.ts";

interface FoundPage extends PageMatches {
  readonly pageNumber: number;
  /** How many matches the pages before it have. */
  readonly before: number;
}

export interface TextMatch {
  readonly pageNumber: number;
  /** That of the page. */
  readonly rotation: PdfPageRotateAngle;
  /** The part in the first line, in points of the unturned page. */
  readonly bounds: PdfRectangle;
}

/** Finds a text in an open document, page by page. One of the matches is the current one. */
export class TextSearch extends ChangeNotifier {
  readonly #worker: DocumentWorker;
  readonly #pageCount: number;
  #pages: FoundPage[] = [];
  #count = 0;
  #currentIndex = 0;
  #text: string | undefined;
  /** The match that becomes the current one as soon as it is found, unless somebody steps on before. */
  #wantedIndex = 1;
  #running: AbortController | undefined;
  #isComplete = false;

  constructor(worker: DocumentWorker, pageCount: number) {
    super();
    this.#worker = worker;
    this.#pageCount = pageCount;
  }

  /** How many matches were found so far. */
  get count(): number {
    return this.#count;
  }

  /** Counts from 1; 0 without a match. */
  get currentIndex(): number {
    return this.#currentIndex;
  }

  /** Whether every page has been searched. */
  get isComplete(): boolean {
    return this.#isComplete;
  }

  /** Whether there are still pages to search. */
  get isRunning(): boolean {
    return this.#text !== undefined && !this.#isComplete;
  }

  get current(): TextMatch | undefined {
    const page = this.#pageOf(this.#currentIndex);
    if (!page) return undefined;
    const start = page.starts[this.#currentIndex - page.before - 1];
    const { pageNumber, rotation, bounds } = page;
    return { pageNumber, rotation, bounds: boxAt(bounds, start) };
  }

  /** The same object as long as nothing changes on that page. */
  matchesOn(pageNumber: number): PageMatches | undefined {
    return this.#pages.find((page) => page.pageNumber === pageNumber);
  }

  /** Which of a page's matches is the current one, from 0; -1 if none is. */
  currentOn(pageNumber: number): number {
    const page = this.#pageOf(this.#currentIndex);
    return page?.pageNumber === pageNumber ? this.#currentIndex - page.before - 1 : -1;
  }

  /** Takes the place of the search before; `onFirst` is called when there is a first match. */
  async start(text: string, onFirst: () => void, wantedIndex = 1): Promise<void> {
    this.#forget();
    this.#text = text;
    this.#wantedIndex = wantedIndex;
    this.#running = new AbortController();
    const { signal } = this.#running;
    this.notifyListeners();
    for (let pageNumber = 1; pageNumber <= this.#pageCount; pageNumber++) {
      const matches = await this.#worker
        .ask((worker) => worker.call("findText", { text, pageNumber }), { signal, canWait: true })
        // What can't be read has no matches.
        .catch(() => undefined);
      if (signal.aborted) return;
      if (!matches?.starts.length) continue;
      this.#pages.push({ ...matches, pageNumber, before: this.#count });
      this.#count += matches.starts.length;
      const isFirst = this.#currentIndex === 0;
      if (this.#currentIndex < this.#wantedIndex) {
        this.#currentIndex = Math.min(this.#wantedIndex, this.#count);
      }
      if (isFirst) onFirst();
      this.notifyListeners();
    }
    this.#isComplete = true;
    this.notifyListeners();
  }

  /** Searches a new version of the document as the one before was searched, and stays where that was. */
  takeOver(before: TextSearch): void {
    if (before.#text === undefined) return;
    const wantedIndex = Math.max(before.#wantedIndex, before.#currentIndex);
    void this.start(before.#text, () => undefined, wantedIndex);
  }

  /**
   * Makes the next match current, or the previous one. Whoever has gone to another page meanwhile,
   * `newPageNumber`, goes on from there.
   */
  step(isNext: boolean, newPageNumber?: number): void {
    if (this.#count === 0) return;
    const step = isNext ? 1 : -1;
    const next = ((this.#currentIndex - 1 + step + this.#count) % this.#count) + 1;
    const isElsewhere = newPageNumber && this.#pageOf(next)!.pageNumber !== newPageNumber;
    this.#currentIndex = isElsewhere ? this.#nearestTo(newPageNumber, isNext) : next;
    this.#wantedIndex = 0;
    this.notifyListeners();
  }

  clear(): void {
    this.#forget();
    this.notifyListeners();
  }

  #forget(): void {
    this.#running?.abort();
    this.#running = undefined;
    this.#text = undefined;
    this.#pages = [];
    this.#count = 0;
    this.#currentIndex = 0;
    this.#isComplete = false;
  }

  #pageOf(index: number): FoundPage | undefined {
    return this.#pages.findLast(({ before }) => before < index);
  }

  /** The first match from a page on, or the last one up to it; the other one where there is none. */
  #nearestTo(pageNumber: number, isNext: boolean): number {
    const after = this.#pages.find((page) => page.pageNumber >= pageNumber);
    const before = this.#pages.findLast((page) => page.pageNumber <= pageNumber);
    const isAfter = isNext ? after !== undefined : before === undefined;
    return isAfter ? after!.before + 1 : before!.before + before!.starts.length;
  }
}
