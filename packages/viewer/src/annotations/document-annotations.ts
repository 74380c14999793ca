import type { PdfPoint } from "@paperlon/engine";
import { ChangeNotifier } from "../change-notifier.ts";
import type { DocumentWorker } from "../document/document-worker.ts";
import { PageAnswers } from "../document/page-answers.ts";
import type { PdfViewerPlugin } from "../document/pdf-viewer-plugin.ts";
import type { ChangeTracker } from "../history.ts";
import { Annotation, type AnnotationState } from "./annotation.ts";
import type { AnnotationChange } from "./annotation-entries.ts";
import { PdfAnnotationSettings } from "./annotation-settings.ts";
import { pageKindOf } from "./page-kinds.ts";

const none: readonly Annotation[] = [];

/** The marks and notes of an open document. Those of the file are read once their page is shown. */
export class DocumentAnnotations extends ChangeNotifier {
  /** Those of the controller that drives the viewer. */
  settings = new PdfAnnotationSettings();
  readonly #history: ChangeTracker;
  readonly #worker: DocumentWorker;
  readonly #plugin: PdfViewerPlugin;
  readonly #pageCount: number;
  /** By page numbers. */
  readonly #pages = new Map<number, readonly Annotation[]>();
  readonly #reading = new PageAnswers((pageNumber) => this.#read(pageNumber));
  #selected: Annotation | undefined;
  #opened: Annotation | undefined;
  /** Asks who writes into the open note whether to give that up, and closes it then. */
  confirmDiscard: (() => Promise<boolean>) | undefined;

  constructor(
    history: ChangeTracker,
    worker: DocumentWorker,
    plugin: PdfViewerPlugin,
    pageCount: number,
  ) {
    super();
    this.#history = history;
    this.#worker = worker;
    this.#plugin = plugin;
    this.#pageCount = pageCount;
  }

  /** A page's annotations from the bottom up, also removed ones; another list after each change. */
  on(pageNumber: number): readonly Annotation[] {
    return this.#pages.get(pageNumber) ?? none;
  }

  get selected(): Annotation | undefined {
    return this.#selected;
  }

  select(annotation: Annotation | undefined): void {
    if (annotation === this.#selected) return;
    this.#selected = annotation;
    this.notifyListeners();
  }

  /** The note whose text is shown. */
  get opened(): Annotation | undefined {
    return this.#opened;
  }

  open(note: Annotation | undefined): void {
    this.#opened = note;
    this.notifyListeners();
  }

  /** The topmost one that a tap at a place on a page means. */
  find(pageNumber: number, point: PdfPoint): Annotation | undefined {
    return this.on(pageNumber).findLast(({ state: { isShown, entries } }) => {
      return isShown && pageKindOf(entries).isHit(entries, point);
    });
  }

  /**
   * Puts an annotation on top of its page, or back where it was. Ignores one of another document, and
   * one for a page that isn't there.
   */
  add(annotation: Annotation): void {
    const { pageNumber, state, owner = this } = annotation;
    const isPage = Number.isInteger(pageNumber) && pageNumber > 0 && pageNumber <= this.#pageCount;
    if (owner !== this || !isPage || !isWritable(state)) return;
    const present = this.on(pageNumber);
    if (!present.includes(annotation)) this.#pages.set(pageNumber, [...present, annotation]);
    annotation.owner = this;
    if (!state.isShown) this.change(annotation, { ...state, isShown: true });
  }

  remove(annotation: Annotation): void {
    const { state, owner } = annotation;
    if (owner === this && state.isShown) this.change(annotation, { ...state, isShown: false });
  }

  /** Changes an annotation, unless it is locked, in a way that can be undone. */
  change(annotation: Annotation, state: AnnotationState): void {
    if (annotation.isLocked || !isWritable(state)) return;
    const old = annotation.state;
    this.#setState(annotation, state);
    // A hand may still drag what was just undone: whoever redoes that gets it back.
    if (!old.isShown && !state.isShown) return;
    this.#history.addChange({
      undo: () => this.#setState(annotation, old),
      redo: () => this.#setState(annotation, state),
      thing: { pageNumber: annotation.pageNumber, findBounds: () => annotation.bounds },
    });
  }

  /** Reads what the file has on a page, once. The renderer goes on painting what can't be read. */
  async read(pageNumber: number): Promise<void> {
    await this.#reading.get(pageNumber).catch(() => undefined);
  }

  /** What was done to the file as it was opened. */
  get changes(): AnnotationChange[] {
    return [...this.#pages.values()].flat().flatMap(({ pageNumber, record, state }) => {
      const before = record?.entries;
      const after = state.isShown ? state.entries : undefined;
      return before === after ? [] : [{ pageNumber, place: record?.place, before, after }];
    });
  }

  async #read(pageNumber: number): Promise<void> {
    const records = await this.#worker.ask((worker) => worker.call("readAnnotations", pageNumber));
    if (records.length === 0) return;
    const annotations = records.map((record) => {
      const annotation = new Annotation(pageNumber, record.entries, record);
      annotation.owner = this;
      return annotation;
    });
    this.#setPage(pageNumber, [...annotations, ...this.on(pageNumber)]);
  }

  #setState(annotation: Annotation, state: AnnotationState): void {
    if (!state.isShown && annotation === this.#selected) this.#selected = undefined;
    annotation.setState(state);
    this.#setPage(annotation.pageNumber, [...this.on(annotation.pageNumber)]);
  }

  #setPage(pageNumber: number, annotations: readonly Annotation[]): void {
    this.#pages.set(pageNumber, annotations);
    // Controls draw themselves, and what was changed looks different than in the file.
    const hidden = annotations.flatMap(({ record, state }) => {
      if (!record) return [];
      if (!state.isShown) return [record.place, ...record.answers];
      const isPainted = record.entries === state.entries && !pageKindOf(state.entries).isControl;
      return isPainted ? [] : [record.place];
    });
    this.#plugin.hideAnnotations(this, pageNumber, hidden);
    this.notifyListeners();
  }
}

/** A single number that is none would have every save fail. */
function isWritable({ entries: { boxes, opacity } }: AnnotationState): boolean {
  const numbers = boxes.flatMap(({ x, y, width, height }) => [x, y, width, height]);
  return [opacity, ...numbers].every(Number.isFinite);
}
