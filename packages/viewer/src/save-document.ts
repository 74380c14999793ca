import type { PdfDocument } from "@paperlon/engine";
import { letterSources } from "@paperlon/platform";
import type { AnnotationChange } from "./annotations/annotation-entries.ts";
import { writeAnnotations } from "./annotations/file-annotations.ts";
import { type DocumentFile, readDocument, reopenDocument } from "./document/held-document.ts";
import type { DrawingRecord } from "./drawings/document-drawings.ts";
import { writeDrawings } from "./drawings/write-drawings.ts";
import type { FieldChange } from "./forms/field-facts.ts";
import { fillForm } from "./forms/fill-form.ts";

/** What people did to a document since it was opened, as each of its models tells it. */
export interface DocumentChanges {
  readonly annotations: readonly AnnotationChange[];
  readonly fields: readonly FieldChange[];
  readonly drawings: readonly DrawingRecord[];
}

export interface SaveRequest extends DocumentFile {
  /** Writes everything anew, for readers that can't open the file as it is, and without a password. */
  readonly isRewritten: boolean;
  readonly changes?: DocumentChanges;
}

/** A blob, since copying a large file into the page would hold it up. */
export interface SavedDocument {
  readonly file: Blob;
  /** Whether it begins with the file that was opened. */
  readonly isUpdate: boolean;
}

/** Saves a file that nothing was done to yet. */
export async function saveFile(request: SaveRequest): Promise<Blob> {
  return (await save(await readDocument(request), request)).file;
}

/**
 * Saves the file of this worker's document as it was opened, with all that was changed since. So a save
 * can be repeated, and what was saved before can still be undone. The worker has the bytes: to read a
 * large file again takes longer than all the rest.
 */
export function saveHeldDocument(request: SaveRequest): Promise<SavedDocument> {
  return save(reopenDocument(), request);
}

async function save(
  document: PdfDocument,
  { file, isRewritten, changes }: SaveRequest,
): Promise<SavedDocument> {
  document.fallbackFonts.use(letterSources);
  if (changes) {
    fillForm(document, changes.fields);
    writeAnnotations(document, changes.annotations);
    await writeDrawings(document, changes.drawings);
  }
  if (isRewritten) {
    document.security.userPassword = "";
    document.security.ownerPassword = "";
  }
  const addition = document.saveAddition();
  const parts = addition ? [file, addition] : [await document.save()];
  return { file: new Blob(parts as BlobPart[]), isUpdate: addition !== undefined };
}
