import type { PdfDocument } from "../document/pdf-document.ts";
import { PdfArgumentError } from "../errors.ts";
import {
  type IPdfWrapper,
  PdfArray,
  PdfDictionary,
  PdfNumber,
  PdfReferenceHolder,
} from "../primitives/index.ts";
import type { PdfPage } from "./pdf-page.ts";
import { toDegrees } from "./pdf-page-settings.ts";
import { PdfSection } from "./pdf-section.ts";

/** The sections of a new document, and with them its page tree. */
export class PdfSectionCollection implements IPdfWrapper {
  readonly element = new PdfDictionary();
  /** @internal */
  readonly document: PdfDocument;
  readonly #sections: PdfSection[] = [];
  readonly #kids = new PdfArray();
  /** All sections' pages in order; made again after a page joined another section than the last. */
  #pages: PdfPage[] | undefined = [];

  /** @internal */
  constructor(document: PdfDocument) {
    this.document = document;
    this.element.setName("Type", "Pages");
    this.element.addItems("Kids", this.#kids);
    this.element.addItems("Count", new PdfNumber(0));
    this.element.addItems("Resources", new PdfDictionary());
    this.element.beginSaveHooks.push(() => this.#writeSettings());
  }

  get count(): number {
    return this.#sections.length;
  }

  at(index: number): PdfSection {
    const section = this.#sections[index];
    if (!section) {
      throw new PdfArgumentError("index out of range", { name: "index", value: index });
    }
    return section;
  }

  /** Starts a new section with the document's page settings or its own. */
  add(settings = this.document.pageSettings): PdfSection {
    if (this.document.helper.isLoadedDocument) {
      throw new PdfArgumentError("A document read from a file has no sections; add pages to it.");
    }
    const section = new PdfSection(settings, this);
    this.#sections.push(section);
    this.#kids.add(new PdfReferenceHolder(section));
    return section;
  }

  /** @internal */
  get pages(): readonly PdfPage[] {
    this.#pages ??= this.#sections.flatMap((section) => section.pageList);
    return this.#pages;
  }

  /** @internal Called by a section that got a new page at its end. */
  notePage(section: PdfSection, page: PdfPage): void {
    if (section === this.#sections.at(-1)) this.#pages?.push(page);
    else this.#pages = undefined;
  }

  #writeSettings(): void {
    const { width, height, rotate } = this.document.pageSettings;
    this.element.setNumber("Count", this.pages.length);
    this.element.addItems("MediaBox", new PdfArray([0, 0, width, height]));
    const degrees = toDegrees(rotate);
    this.element.setProperty("Rotate", degrees ? new PdfNumber(degrees) : undefined);
  }
}
