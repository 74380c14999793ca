import { type DocumentFile, readDocument } from "@paperlon/viewer/tasks";

/** Gives a PDF without its password and its limits, for what can't ask for them. */
export async function removeProtection(file: DocumentFile): Promise<Blob> {
  const document = await readDocument(file);
  document.security.removeProtection();
  return new Blob([(await document.save()) as Uint8Array<ArrayBuffer>]);
}
