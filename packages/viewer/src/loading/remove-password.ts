import { PdfDocument } from "@paperlon/engine";
import type { DecryptionRequest } from "./decrypt.ts";

/** Returns the file so that it opens without its password; a wrong password is the engine's error. */
export async function removePassword({
  file,
  password,
}: DecryptionRequest): Promise<Uint8Array<ArrayBuffer>> {
  const inputBytes = new Uint8Array(await file.arrayBuffer());
  const document = new PdfDocument({ inputBytes, password });
  document.security.userPassword = "";
  document.security.ownerPassword = "";
  return document.saveSync() as Uint8Array<ArrayBuffer>;
}
