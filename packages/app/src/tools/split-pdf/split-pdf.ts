import { PdfDocument, type PdfPage } from "@paperlon/engine";
import type { FileInfo } from "@paperlon/platform";
import { type DocumentFile, readDocument } from "@paperlon/viewer/tasks";
import { FilePathManager } from "../../documents/store/file-path-manager.ts";
import { appendPages } from "../../steps/append-pages.ts";

export interface SplitRequest extends DocumentFile {
  /** How many pages the user could choose from. */
  readonly pageCount: number;
  /** The places of the wanted pages, from 0, in their new order. */
  readonly pageIndexes: readonly number[];
  /** Without its ending. */
  readonly fileName: string;
}

/** Copies pages into a new file in the Download folder, those of one size together. */
export async function splitPdf(request: SplitRequest): Promise<FileInfo> {
  const { pageCount, pageIndexes, fileName } = request;
  const source = await readDocument(request);
  // In a damaged file others may count pages that aren't there, and mean other ones by these places.
  if (source.pages.count !== pageCount) throw new Error("The pages are not those that were shown.");
  const output = new PdfDocument();
  const pages = pageIndexes.map((index) => source.pages.at(index));
  appendPages(groupBySize(pages), source, output);
  return FilePathManager.saveBytesToDownloads(output.saveSync(), `${fileName}.pdf`);
}

/** Keeps the order of sizes and, within a size, that of the pages. */
function groupBySize(pages: readonly PdfPage[]): PdfPage[] {
  const groups = new Map<string, PdfPage[]>(pages.map((page) => [displayedSize(page), []]));
  for (const page of pages) groups.get(displayedSize(page))!.push(page);
  return [...groups.values()].flat();
}

function displayedSize({ size: { width, height }, rotation }: PdfPage): string {
  const isOnSide = rotation === "rotateAngle90" || rotation === "rotateAngle270";
  return isOnSide ? `${height}x${width}` : `${width}x${height}`;
}
