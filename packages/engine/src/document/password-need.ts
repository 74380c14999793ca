import { PdfArgumentError } from "../errors.ts";
import { openEncryption } from "../security/pdf-encryptor.ts";
import { FileParts, type PdfFileSource } from "./file-parts.ts";
import { PdfDocument } from "./pdf-document.ts";

/** Whether a file does not open with the empty password. A damaged one doesn't open with any, and needs none. */
export function needsPassword(inputBytes: Uint8Array): boolean {
  return asksForPassword(() => new PdfDocument({ inputBytes }).dispose());
}

/** What `needsPassword` says, from a few short parts of the file; undefined when those don't settle it. */
export async function findPasswordNeed(file: PdfFileSource): Promise<boolean | undefined> {
  try {
    const parts = new FileParts(file);
    const trailer = await parts.readTrailer();
    if (!trailer) return undefined;
    return await parts.provideFor(() => asksForPassword(() => openEncryption(trailer, "")));
  } catch (error) {
    if (error instanceof PdfArgumentError) return undefined;
    throw error;
  }
}

function asksForPassword(open: () => void): boolean {
  try {
    open();
    return false;
  } catch (error) {
    if (error instanceof PdfArgumentError) return error.code === "password";
    throw error;
  }
}
