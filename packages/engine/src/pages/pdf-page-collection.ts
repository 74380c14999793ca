import { PdfArgumentError } from "../errors.ts";
import type { PdfDictionary } from "../primitives/index.ts";
import type { PdfPage } from "./pdf-page.ts";
import type { PdfPageSettings } from "./pdf-page-settings.ts";

/** Pages in their order, counted from 0: those of a document, or those of one section, which share its settings. */
export abstract class PdfPageCollection implements Iterable<PdfPage> {
  abstract get count(): number;

  /** Appends a new page. */
  abstract add(): PdfPage;

  abstract indexOf(page: PdfPage): number;

  /** @internal The page over a page dictionary of this document. */
  abstract getPage(dictionary: PdfDictionary): PdfPage | undefined;

  protected abstract pageAt(index: number): PdfPage;

  at(index: number): PdfPage {
    this.checkIndex(index, this.count - 1);
    return this.pageAt(index);
  }

  *[Symbol.iterator](): Iterator<PdfPage> {
    for (let index = 0; index < this.count; index++) yield this.pageAt(index);
  }

  protected checkIndex(index: number, last: number): void {
    if (!(Number.isInteger(index) && index >= 0 && index <= last)) {
      throw new PdfArgumentError("page index is not within range", { name: "index", value: index });
    }
  }
}

/** All pages of a document. */
export abstract class PdfDocumentPages extends PdfPageCollection {
  /** Appends a new page, with settings of its own if they are given. */
  abstract override add(settings?: PdfPageSettings): PdfPage;

  /** Puts a new page before the one that has the index now. Throws unless the document was read from a file. */
  insert(_index: number, _settings?: PdfPageSettings): PdfPage {
    throw new PdfArgumentError("Pages can only be inserted into a document read from a file.");
  }
}
