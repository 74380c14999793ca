// ISO 32000-2, 14.3.3: the document information dictionary.

import { type IPdfWrapper, PdfDictionary } from "../primitives/index.ts";

/** What a file says about itself: title, author, dates. */
export class PdfDocumentInformation implements IPdfWrapper {
  /** `getString("Title")?.value` is the title, and `setString` changes it. */
  readonly element: PdfDictionary;

  /** @internal Over a file's own dictionary, or a new one that begins with the present time. */
  constructor(loaded?: PdfDictionary) {
    this.element = loaded ?? new PdfDictionary();
    if (!loaded) this.element.setDateTime("CreationDate", new Date());
  }

  set modificationDate(date: Date) {
    this.element.setDateTime("ModDate", date);
  }
}
