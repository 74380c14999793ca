import { PdfArgumentError } from "@paperlon/engine";
import { type DocumentFile, readDocument } from "@paperlon/viewer/tasks";

export type PdfCondition = "sound" | "protected" | "damaged";

/** Tells whether a PDF opens, and if not, whether that is for want of the right password. */
export async function findCondition(file: DocumentFile): Promise<PdfCondition> {
  try {
    (await readDocument(file)).dispose();
    return "sound";
  } catch (error) {
    // Its bytes could not be had.
    if (error instanceof DOMException) throw error;
    const isProtected = error instanceof PdfArgumentError && error.code === "password";
    return isProtected ? "protected" : "damaged";
  }
}
