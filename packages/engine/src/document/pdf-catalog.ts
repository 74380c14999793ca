// ISO 32000-2, 7.7.2: the document catalog.

import { PdfDictionary, PdfName } from "../primitives/index.ts";

/** The dictionary at a document's root. */
export class PdfCatalog extends PdfDictionary {
  constructor() {
    super();
    this.setName("Type", "Catalog");
  }

  static fromSource(source: PdfDictionary): PdfCatalog {
    const catalog = new PdfCatalog();
    catalog.copyDictionary(source);
    if (!source.getName("Type")?.includes("Catalog")) {
      catalog.addItems("Type", new PdfName("Catalog"));
    }
    // What was mended here is no reason to write the catalog again.
    catalog.freezeChanges();
    return catalog;
  }
}
