/*
 * Translates between the annotations of a PDF document and the plain entries that the viewer
 * changes. A record's `place` is how a later change finds its annotation again, so changes must be
 * written to a document whose lists stand as they did when read. What sets marks and notes apart
 * is left to their file kinds, while opacity and texts are handled here for both.
 */
import type { PdfAnnotation, PdfDocument } from "@paperlon/engine";
import { fromCssColor } from "../css-color.ts";
import type {
  AnnotationChange,
  AnnotationEntries,
  AnnotationRecord,
  CommonEntries,
} from "./annotation-entries.ts";
import { type FileKind, fileKinds } from "./file-kinds.ts";

/** Marks share one. */
const kinds = new Set<FileKind<AnnotationEntries>>(Object.values(fileKinds));

/** The marks and notes that are to be seen on a page, from the bottom up. */
export function readAnnotations(document: PdfDocument, pageNumber: number): AnnotationRecord[] {
  // Page numbers count from 1, the pages from 0.
  const { annotations } = document.pages.at(pageNumber - 1);
  const records: AnnotationRecord[] = [];
  for (const annotation of annotations) {
    const entries = readEntries(annotation);
    const flags = annotation.annotationFlags;
    if (!entries || flags.includes("hidden") || flags.includes("noView")) continue;
    records.push({
      place: annotations.placeOf(annotation),
      answers: annotations.placesOfAnswers(annotation),
      isLocked: flags.includes("locked"),
      entries,
    });
  }
  return records;
}

function readEntries(annotation: PdfAnnotation): AnnotationEntries | undefined {
  const { opacity, text, author, subject } = annotation;
  for (const kind of kinds) {
    // Kinds answer undefined for what isn't theirs, so the first answer settles it.
    const entries = kind.read(annotation, { opacity, text, author, subject });
    if (entries) return entries;
  }
  return undefined;
}

/** Makes changes in a document as it was opened, and leaves alone what they don't name. */
export function writeAnnotations(
  document: PdfDocument,
  changes: readonly AnnotationChange[],
): void {
  // All are looked up first, since removing one moves the others.
  const found = changes.map((change) => {
    const { annotations } = document.pages.at(change.pageNumber - 1);
    // A new annotation has no place, and -1 stands for that.
    return { ...change, annotations, annotation: annotations.atPlace(change.place ?? -1) };
  });
  // An annotation added and removed again has neither `before` nor `after` and no place, so it
  // must not reach the first branch.
  for (const { annotations, annotation, before, after } of found) {
    if (!before && after) annotations.add(createAnnotation(after));
    else if (annotation && !after) annotations.remove(annotation);
    else if (annotation && before && after) changeAnnotation(annotation, before, after);
  }
}

function createAnnotation(entries: AnnotationEntries): PdfAnnotation {
  // The wider type lets any entries be passed; that they fit the kind rests on looking it up by
  // their own `type`.
  const kind: FileKind<AnnotationEntries> = fileKinds[entries.type];
  const annotation = kind.create(entries);
  annotation.opacity = entries.opacity;
  writeTexts(annotation, entries);
  annotation.setAppearance = true;
  return annotation;
}

function changeAnnotation(
  annotation: PdfAnnotation,
  before: AnnotationEntries,
  after: AnnotationEntries,
): void {
  // `before` holds the colour as it was read, so one that nobody touched isn't converted and
  // written back.
  if (after.color !== before.color) annotation.color = fromCssColor(after.color);
  if (after.opacity !== before.opacity) annotation.opacity = after.opacity;
  if (after.color !== before.color || after.opacity !== before.opacity) {
    // From now on it looks in every program as it does here.
    annotation.setAppearance = true;
  }
  writeTexts(annotation, after);
  const kind: FileKind<AnnotationEntries> = fileKinds[after.type];
  kind.change(annotation, before, after);
}

function writeTexts(annotation: PdfAnnotation, { text, author, subject }: CommonEntries): void {
  // Compared with the annotation itself in place of earlier entries, which lets new and existing
  // annotations share this.
  if (text !== annotation.text) annotation.text = text;
  if (author !== annotation.author) annotation.author = author;
  if (subject !== annotation.subject) annotation.subject = subject;
}
