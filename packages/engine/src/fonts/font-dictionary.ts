import { PdfDictionary } from "../primitives/pdf-dictionary.ts";

/** Stands in every document that its font is drawn in: a copy would lack the letters that are drawn later. */
export class FontDictionary extends PdfDictionary {
  override createCopy(): PdfDictionary {
    return this;
  }

  override fillCopy(): void {}
}
