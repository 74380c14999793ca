import {
  noteIcons,
  PdfPoint,
  type PdfPopupIcon,
  type PdfRectangle,
  type PdfTextMarkupAnnotationType,
} from "@paperlon/engine";
import { toRectangle } from "../layout/box.ts";
import type { PdfTextLine } from "../layout/pdf-text-line.ts";
import type {
  AnnotationEntries,
  AnnotationRecord,
  AnnotationType,
  ChangingEntries,
} from "./annotation-entries.ts";
import type { DocumentAnnotations } from "./document-annotations.ts";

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
    const { type, boxes } = this.state.entries;
    if (type !== "stickyNote" || this.position.equals(new PdfPoint(x, y))) return;
    this.#change({ boxes: [{ ...boxes[0], x, y }] });
  }

  #change(changes: Partial<ChangingEntries>): void {
    const state = { ...this.state, entries: { ...this.state.entries, ...changes } };
    if (this.owner) this.owner.change(this, state);
    else this.state = state;
  }
}

export class TextMarkupAnnotation extends Annotation {
  /** Marks lines of one page, one at least. */
  constructor(type: PdfTextMarkupAnnotationType, lines: readonly Omit<PdfTextLine, "text">[]) {
    const boxes = lines.map(({ bounds }) => bounds);
    super(lines[0].pageNumber, { type, boxes, color: "", opacity: 1, text: "" });
  }
}

export class StickyNoteAnnotation extends Annotation {
  constructor(icon: PdfPopupIcon, pageNumber: number, { x, y }: PdfPoint, text = "") {
    const { width, height } = noteIcons[icon].size;
    super(pageNumber, {
      type: "stickyNote",
      icon,
      isHanging: true,
      boxes: [{ x, y, width, height }],
      color: "",
      opacity: 1,
      text,
    });
  }
}
