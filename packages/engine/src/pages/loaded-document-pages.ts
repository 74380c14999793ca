/*
 * Joins a page tree over the document's catalog, which knows the order of pages, with a map from
 * page dictionaries to page objects. An index leads through the tree to a dictionary, and from
 * there to a page made on first request. Inserting updates both.
 */
import type { PdfDocument } from "../document/pdf-document.ts";
import { PdfArray, type PdfDictionary } from "../primitives/index.ts";
import { PageTree } from "./page-tree.ts";
import { PdfPage } from "./pdf-page.ts";
import { PdfDocumentPages } from "./pdf-page-collection.ts";
import { PdfPageSettings, toDegrees } from "./pdf-page-settings.ts";
import { PdfSection } from "./pdf-section.ts";

/** The pages of a document read from a file. */
export class LoadedDocumentPages extends PdfDocumentPages {
  readonly #document: PdfDocument;
  readonly #pages = new Map<PdfDictionary, PdfPage>();
  #tree: PageTree | undefined;

  constructor(document: PdfDocument) {
    super();
    this.#document = document;
  }

  /** Opening a document does not read its pages yet. */
  get #pageTree(): PageTree {
    this.#tree ??= new PageTree(this.#document.helper.catalog);
    return this.#tree;
  }

  override get count(): number {
    return this.#pageTree.count;
  }

  override indexOf(page: PdfPage): number {
    return this.#pageTree.indexOf(page.element);
  }

  override getPage(dictionary: PdfDictionary): PdfPage {
    // One dictionary keeps one page object, so repeated lookups return the same instance.
    const known = this.#pages.get(dictionary);
    if (known) return known;
    const page = new PdfPage(this.#document, dictionary);
    this.#pages.set(dictionary, page);
    return page;
  }

  protected override pageAt(index: number): PdfPage {
    return this.getPage(this.#pageTree.at(index));
  }

  override add(settings?: PdfPageSettings): PdfPage {
    // With 3 pages the new one goes in at index 3, behind the last.
    return this.insert(this.count, settings);
  }

  override insert(index: number, settings = defaultSettings()): PdfPage {
    this.checkIndex(index, this.count);
    const section = new PdfSection(settings);
    const { width, height } = section.pageSettings;
    const box = [0, 0, width, height];
    // Pages inherit these boxes from their section, which thereby overrides any set higher in the
    // tree.
    section.element.addItems("MediaBox", new PdfArray(box));
    section.element.addItems("CropBox", new PdfArray(box));
    const page = new PdfPage(this.#document);
    section.add(page);
    this.#pageTree.insert(index, section.element, page.element);
    const degrees = toDegrees(settings.rotate);
    // A rotation of 0 is written too if the section yields a Rotate value, which the page would
    // otherwise inherit.
    if (degrees !== 0 || section.element.getValue("Rotate")) {
      page.element.setNumber("Rotate", degrees);
    }
    // Without this, getPage would build a second object for the same dictionary.
    this.#pages.set(page.element, page);
    return page;
  }
}

/**
 * Makes new settings at each call, so pages added without any don't share one object.
 */
function defaultSettings(): PdfPageSettings {
  const settings = new PdfPageSettings();
  settings.setMargins(40);
  return settings;
}
