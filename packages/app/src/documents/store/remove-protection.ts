import { PdfDocument } from "@paperlon/engine";
import type { PdfToOpen } from "./pdf-condition.ts";

/** Gives a PDF without its password and its limits, for what can't ask for them. */
export async function removeProtection({ file, password }: PdfToOpen): Promise<Blob> {
  const inputBytes = new Uint8Array(await file.arrayBuffer());
  const document = new PdfDocument({ inputBytes, password });
  document.security.removeProtection();
  return new Blob([(await document.save()) as Uint8Array<ArrayBuffer>]);
}
