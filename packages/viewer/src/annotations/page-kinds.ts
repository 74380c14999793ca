import type { PdfPoint } from "@paperlon/engine";
import type { ReactNode } from "react";
import type { PageGeometry } from "../layout/page-geometry.ts";
import type { Viewer } from "../viewer.ts";
import type { Annotation } from "./annotation.ts";
import type { AnnotationEntries, AnnotationType, EntriesOf } from "./annotation-entries.ts";
import type { DocumentAnnotations } from "./document-annotations.ts";
import { pageMark } from "./mark.tsx";
import { pageNote } from "./sticky-note.tsx";

export interface AnnotationViewProps<Entries extends AnnotationEntries> {
  readonly annotation: Annotation;
  readonly entries: Entries;
  readonly isSelected: boolean;
  readonly annotations: DocumentAnnotations;
  readonly viewer: Viewer;
  readonly geometry: PageGeometry;
}

/** What one kind of annotation is on the screen. */
export interface PageKind<Entries extends AnnotationEntries> {
  View(props: AnnotationViewProps<Entries>): ReactNode;
  /**
   * Whether its view takes taps itself, and shows that it is selected. It is then always drawn, where
   * others are left to the page's bitmap until they are changed.
   */
  readonly isControl: boolean;
  /** Whether a tap on the page means it. */
  isHit(entries: Entries, point: PdfPoint): boolean;
  /** Puts its top left corner elsewhere, if it can be moved. */
  move(entries: Entries, corner: PdfPoint): Entries;
}

const pageKinds: { readonly [Type in AnnotationType]: PageKind<EntriesOf<Type>> } = {
  highlight: pageMark,
  underline: pageMark,
  strikethrough: pageMark,
  squiggly: pageMark,
  stickyNote: pageNote,
};

export function pageKindOf({ type }: AnnotationEntries): PageKind<AnnotationEntries> {
  return pageKinds[type];
}
