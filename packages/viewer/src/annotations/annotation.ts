import { PdfPoint, type PdfRectangle } from "@paperlon/engine";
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

/** A mark or a note. In a viewer every change of it can be undone, and a locked one refuses them. */
export class Annotation {
  /** @internal */
  readonly id = ++lastID;
  readonly pageNumber: number;
  /** @internal What the file has; undefined for a new one. */
  readonly record: AnnotationRecord | undefined;
  /** @internal */
  state: AnnotationState;
  /** @internal What it belongs to. */
  owner: DocumentAnnotations | undefined;

  /** @internal */
  constructor(pageNumber: number, entries: AnnotationEntries, record?: AnnotationRecord) {
    this.pageNumber = pageNumber;
    this.record = record;
    this.state = { entries, isShown: record !== undefined };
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

  /** What a note says. */
  get text(): string {
    return this.state.entries.text;
  }

  set text(value: string) {
    if (value !== this.text) this.#change({ text: value });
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
    else this.state = state;
  }
}
