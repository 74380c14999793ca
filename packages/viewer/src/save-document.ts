import { letterSources } from "@paperlon/platform";
import type { AnnotationChange } from "./annotations/annotation-entries.ts";
import { writeAnnotations } from "./annotations/file-annotations.ts";
import { type DocumentFile, readDocument } from "./document/held-document.ts";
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

/**
 * Saves the file as it was opened with all that was changed since. So a save can be repeated, and
 * what was saved before can still be undone. The page gets a blob, since copying a large file into
 * one would hold it up.
 */
export async function saveDocument({ isRewritten, changes, ...file }: SaveRequest): Promise<Blob> {
  const document = await readDocument(file);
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
  const parts = addition ? [file.file, addition] : [await document.save()];
  return new Blob(parts as BlobPart[]);
}
