import { PdfDocument, PdfTextExtractor } from "@paperlon/engine";
import { type DocumentFile, readDocument } from "@paperlon/viewer/tasks";
import { appendPages } from "../../steps/append-pages.ts";

export interface PageChoice extends DocumentFile {
  /** How many pages the user could choose from. */
  readonly pageCount: number;
  /** The places of the chosen pages, from 0, in the order that the user gave them. */
  readonly pageIndexes: readonly number[];
}

/**
 * Reads the text of each chosen page, with what was filled in and written on it. It is empty for a page
 * without any, such as a scan.
 */
export async function readPages(choice: PageChoice): Promise<readonly string[]> {
  const document = await readDocument(choice);
  // In a damaged file others may count pages that aren't there, and mean other ones by these places.
  if (document.pages.count !== choice.pageCount) {
    throw new Error("The pages are not those that were shown.");
  }
  const copy = new PdfDocument();
  const pages = choice.pageIndexes.map((index) => document.pages.at(index));
  appendPages(pages, document, copy);
  const extractor = new PdfTextExtractor(copy);
  return pages.map((_, index) => extractor.extractText(index).trim());
}
