import type { PdfPopupIcon, PdfTextMarkupAnnotationType } from "@paperlon/engine";
import type { Box } from "../layout/box.ts";

/** What every annotation has, whatever its kind, and may be changed about it. */
export interface CommonEntries {
  /** From 0, clear, to 1, opaque. */
  readonly opacity: number;
  /** What a note says, or what somebody has said about a mark. */
  readonly text: string;
  readonly author: string;
  readonly subject: string;
}

export interface ChangingEntries extends CommonEntries {
  /** The marked lines, or the one box of a note. */
  readonly boxes: readonly Box[];
  /** In the form "#rrggbb". */
  readonly color: string;
}

export interface MarkEntries extends ChangingEntries {
  readonly type: PdfTextMarkupAnnotationType;
}

export interface NoteEntries extends ChangingEntries {
  readonly type: "stickyNote";
  readonly icon: PdfPopupIcon;
  /** On a turned page it hangs from its own top left corner, in place of filling its box. */
  readonly isHanging: boolean;
}

/** All that is to be seen of an annotation. */
export type AnnotationEntries = MarkEntries | NoteEntries;

export type AnnotationType = AnnotationEntries["type"];

/** The entries that annotations of a type have. */
export type EntriesOf<Type extends AnnotationType, Entries = AnnotationEntries> = Entries extends {
  readonly type: infer Own;
}
  ? Type extends Own
    ? Entries
    : never
  : never;

/** An annotation of a file. */
export interface AnnotationRecord {
  /** Where it stands in its page's list. */
  readonly place: number;
  /** The places of the notes that answer it, and go with it. */
  readonly answers: readonly number[];
  readonly isLocked: boolean;
  readonly entries: AnnotationEntries;
}

/** A new annotation was nothing before, and a removed one is nothing after. */
export interface AnnotationChange {
  readonly pageNumber: number;
  readonly place: number | undefined;
  readonly before: AnnotationEntries | undefined;
  readonly after: AnnotationEntries | undefined;
}
