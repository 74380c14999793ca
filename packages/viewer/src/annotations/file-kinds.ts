import type { PdfAnnotation } from "@paperlon/engine";
import type {
  AnnotationEntries,
  AnnotationType,
  CommonEntries,
  EntriesOf,
} from "./annotation-entries.ts";
import { fileMark } from "./file-mark.ts";
import { fileNote } from "./file-note.ts";

/** What one kind of annotation is in a file. What all kinds have is read and written for them. */
export interface FileKind<Entries extends AnnotationEntries> {
  /** Gives nothing for an annotation of another kind. */
  read(annotation: PdfAnnotation, common: CommonEntries): Entries | undefined;
  create(entries: Entries): PdfAnnotation;
  change(annotation: PdfAnnotation, before: Entries, after: Entries): void;
}

export const fileKinds: { readonly [Type in AnnotationType]: FileKind<EntriesOf<Type>> } = {
  highlight: fileMark,
  underline: fileMark,
  strikethrough: fileMark,
  squiggly: fileMark,
  stickyNote: fileNote,
};
