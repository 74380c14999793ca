import { PdfDocument } from "@paperlon/engine";
import { type FileInfo, files, readCommonFont } from "@paperlon/platform";
import { FilePathManager } from "../../documents/store/file-path-manager.ts";

/** A file that the user chose, and what opens it. */
export interface PdfFileWithPassword {
  readonly file: FileInfo;
  readonly password?: string | undefined;
}

export interface MergeRequest {
  readonly sources: readonly PdfFileWithPassword[];
  /** Without its ending. */
  readonly fileName: string;
}

/** Joins the pages of the files into a new file in the Download folder. */
export async function mergePdf({ sources, fileName }: MergeRequest): Promise<FileInfo> {
  const output = new PdfDocument();
  for (const source of sources) await appendPages(source, output);
  const bytes = output.saveSync();
  output.dispose();
  return FilePathManager.saveBytesToDownloads(bytes, `${fileName}.pdf`);
}

/** Only one source at a time is in memory. */
async function appendPages({ file, password }: PdfFileWithPassword, output: PdfDocument) {
  const source = new PdfDocument({ inputBytes: await files.read(file.path), password });
  source.form.fallbackFont = readCommonFont;
  for (const page of source.pages) page.copyTo(output, { drawAnnotations: true });
  source.dispose();
}
