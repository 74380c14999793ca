import { PdfTextExtractor } from "@paperlon/engine";
import { type DocumentFile, readDocument } from "@paperlon/viewer/tasks";

export interface PageChoice extends DocumentFile {
  /** How many pages the user could choose from. */
  readonly pageCount: number;
  /** The places of the chosen pages, from 0, in the order that the user gave them. */
  readonly pageIndexes: readonly number[];
}

/** Reads the text of each chosen page. It is empty for a page without any, such as a scan. */
export async function readPages(choice: PageChoice): Promise<readonly string[]> {
  const document = await readDocument(choice);
  // In a damaged file others may count pages that aren't there, and mean other ones by these places.
  if (document.pages.count !== choice.pageCount) {
    throw new Error("The pages are not those that were shown.");
  }
  const extractor = new PdfTextExtractor(document);
  return choice.pageIndexes.map((index) => extractor.extractText(index).trim());
}
