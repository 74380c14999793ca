import { PdfDocument } from "@paperlon/engine";
import { type FileInfo, files } from "@paperlon/platform";
import { FilePathManager } from "../../documents/store/file-path-manager.ts";
import { appendPages } from "../../steps/append-pages.ts";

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
  // Only one source at a time is in memory.
  for (const { file, password } of sources) {
    const source = new PdfDocument({ inputBytes: await files.read(file.path), password });
    appendPages(source.pages, source, output);
    source.dispose();
  }
  const bytes = output.saveSync();
  output.dispose();
  return FilePathManager.saveBytesToDownloads(bytes, `${fileName}.pdf`);
}
