import { PdfPoint, type PdfRectangle } from "@paperlon/engine";
import { ChangeNotifier } from "../change-notifier.ts";
import { toRectangle } from "../layout/box.ts";
import type {
  AnnotationEntries,
  AnnotationRecord,
  AnnotationType,
  ChangingEntries,
} from "./annotation-entries.ts";
import type { DocumentAnnotations } from "./document-annotations.ts";
import { pageKindOf } from "./page-kinds.ts";

/** What an annotation is at one moment. */
export interface AnnotationState {
  readonly entries: AnnotationEntries;
  /** Whether it lies on its page: it may be new, or removed. */
  readonly isShown: boolean;
}

let lastID = 0;

/** What nobody has said yet of a new annotation. */
export const unsaid = { color: "", opacity: 1, text: "", author: "", subject: "" };

/**
 * A mark or a note. In a viewer every change of it can be undone, and a locked one refuses them. Its
 * listeners hear of all changes, also of those that readers make.
 */
export class Annotation extends ChangeNotifier {
  /** @internal */
  readonly id = ++lastID;
  readonly pageNumber: number;
  /** @internal What the file has; undefined for a new one. */
  readonly record: AnnotationRecord | undefined;
  #state: AnnotationState;
  /** @internal What it belongs to. */
  owner: DocumentAnnotations | undefined;

  /** @internal */
  constructor(pageNumber: number, entries: AnnotationEntries, record?: AnnotationRecord) {
    super();
    this.pageNumber = pageNumber;
    this.record = record;
    this.#state = { entries, isShown: record !== undefined };
  }

  /** @internal */
  get state(): AnnotationState {
    return this.#state;
  }

  /** @internal Without a step in the history. */
  setState(state: AnnotationState): void {
    this.#state = state;
    this.notifyListeners();
  }

  get isLocked(): boolean {
    return this.record?.isLocked ?? false;
  }

  get type(): AnnotationType {
    return this.state.entries.type;
  }

  /** In points of the unturned page. */
  get bounds(): PdfRectangle {
    return this.state.entries.boxes.map(toRectangle).reduce((all, box) => all.union(box));
  }

  /** In the form "#rrggbb". A new annotation has none until a viewer gives it that of its kind. */
  get color(): string {
    return this.state.entries.color;
  }

  set color(value: string) {
    if (value !== this.color) this.#change({ color: value });
  }

  /** From 0, clear, to 1, opaque. */
  get opacity(): number {
    return this.state.entries.opacity;
  }

  set opacity(value: number) {
    const opacity = Math.min(1, Math.max(0, value));
    if (opacity !== this.opacity) this.#change({ opacity });
  }

  /** What a note says, or what somebody has said about a mark. */
  get text(): string {
    return this.state.entries.text;
  }

  set text(value: string) {
    if (value !== this.text) this.#change({ text: value });
  }

  /** Who made it. */
  get author(): string {
    return this.state.entries.author;
  }

  set author(value: string) {
    if (value !== this.author) this.#change({ author: value });
  }

  get subject(): string {
    return this.state.entries.subject;
  }

  set subject(value: string) {
    if (value !== this.subject) this.#change({ subject: value });
  }

  /** The top left corner. Marks stay with their text. */
  get position(): PdfPoint {
    return this.bounds.location;
  }

  set position({ x, y }: PdfPoint) {
    const { entries } = this.state;
    const corner = new PdfPoint(x, y);
    if (this.position.equals(corner)) return;
    const moved = pageKindOf(entries).move(entries, corner);
    if (moved !== entries) this.#change(moved);
  }

  #change(changes: Partial<ChangingEntries>): void {
    const state = { ...this.state, entries: { ...this.state.entries, ...changes } };
    if (this.owner) this.owner.change(this, state);
    else this.setState(state);
  }
}
