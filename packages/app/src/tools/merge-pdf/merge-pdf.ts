import { PdfDocument } from "@paperlon/engine";
import { downloadPath, type FileInfo, files } from "@paperlon/platform";
import { fold } from "../../documents/store/file-name.ts";
import { FilePathManager } from "../../documents/store/file-path-manager.ts";

/** A file that the user chose, and what opens it. */
export interface PdfFileWithPassword {
  readonly file: FileInfo;
  readonly password?: string | undefined;
}

/** Joins the pages of the files into a new file in the Download folder. */
export async function mergePdf(
  sources: readonly PdfFileWithPassword[],
  fileName: string,
): Promise<FileInfo> {
  const output = new PdfDocument();
  for (const source of sources) await appendPages(source, output);
  const bytes = output.saveSync();
  output.dispose();
  return FilePathManager.saveBytesToDownloads(bytes, await findName(fileName, sources));
}

/** Only one source at a time is in memory. */
async function appendPages({ file, password }: PdfFileWithPassword, output: PdfDocument) {
  const source = new PdfDocument({ inputBytes: await files.read(file.path), password });
  for (const page of source.pages) page.copyTo(output, { drawAnnotations: true });
  source.dispose();
}

/** The new file may replace an earlier one of its name, but none that it was made of. */
async function findName(name: string, sources: readonly PdfFileWithPassword[]): Promise<string> {
  const pathOf = (fileName: string) => `${downloadPath}/${fileName}`;
  let fileName = `${name}.pdf`;
  // Some file systems don't tell capitals from small letters.
  if (sources.every(({ file }) => fold(file.path) !== fold(pathOf(fileName)))) return fileName;
  for (let number = 1; await files.stat(pathOf(fileName)); number++) {
    fileName = `${name} (${number}).pdf`;
  }
  return fileName;
}
