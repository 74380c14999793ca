import type { PdfDictionary } from "../primitives/index.ts";
import { PdfPage } from "./pdf-page.ts";
import { PdfDocumentPages } from "./pdf-page-collection.ts";
import type { PdfSectionCollection } from "./pdf-section-collection.ts";

/** The pages of a document that was made here, across its sections. */
export class NewDocumentPages extends PdfDocumentPages {
  readonly #sections: PdfSectionCollection;

  constructor(sections: PdfSectionCollection) {
    super();
    this.#sections = sections;
  }

  override get count(): number {
    return this.#sections.pages.length;
  }

  /** Appends a page with the document's present settings or its own; other settings than before open a section. */
  override add(settings = this.#sections.document.pageSettings): PdfPage {
    const sections = this.#sections;
    const last = sections.count > 0 ? sections.at(sections.count - 1) : undefined;
    const fits = last?.pageSettings.hasSameLayout(settings);
    const page = new PdfPage();
    (fits ? last! : sections.add(settings)).add(page);
    return page;
  }

  override indexOf(page: PdfPage): number {
    return this.#sections.pages.indexOf(page);
  }

  override getPage(dictionary: PdfDictionary): PdfPage | undefined {
    return this.#sections.pages.find((page) => page.element === dictionary);
  }

  protected override pageAt(index: number): PdfPage {
    return this.#sections.pages[index];
  }
}
