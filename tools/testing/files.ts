import { mkdirSync, writeFileSync } from "node:fs";
import { dirname, join } from "node:path";
import { PdfDocument, PdfStandardFont } from "@paperlon/engine";

/** Writes a file into a folder, with the folders that its path names. Gives its real path. */
export function writeInto(folder: string, path: string, data: string | Uint8Array = path): string {
  const place = join(folder, path);
  mkdirSync(dirname(place), { recursive: true });
  writeFileSync(place, data);
  return place;
}

/** Makes a PDF with a page for each text. With a password it opens with that alone. */
export function makePdf(texts: readonly string[], password = ""): Uint8Array {
  const document = new PdfDocument();
  const font = new PdfStandardFont("helvetica", 20);
  for (const text of texts) document.pages.add().graphics.drawString(text, font);
  document.security.userPassword = password;
  return document.saveSync();
}
