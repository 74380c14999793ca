import { PdfDocument } from "@paperlon/engine";

/** Returns the file so that it opens without its password; a wrong password is the engine's error. */
export function removePassword(inputBytes: Uint8Array, password: string): Uint8Array {
  const document = new PdfDocument({ inputBytes, password });
  document.security.userPassword = "";
  document.security.ownerPassword = "";
  return document.saveSync();
}
