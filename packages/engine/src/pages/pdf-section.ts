/*
 * Gathers new pages under a shared /Pages dictionary and keeps its /Kids and /Count in step with
 * the page list. Pages come in through the collection view, whose add() makes a page and hands it
 * to the section's add(), which records it and tells the parent collection. Page size and rotation
 * wait for a save hook, which exists only under a parent and writes them where they differ from
 * the document's.
 */
import {
  type IPdfWrapper,
  PdfArray,
  PdfDictionary,
  PdfNumber,
  PdfReferenceHolder,
} from "../primitives/index.ts";
import { PdfPage } from "./pdf-page.ts";
import { PdfPageCollection } from "./pdf-page-collection.ts";
import { type PdfPageSettings, toDegrees } from "./pdf-page-settings.ts";
import type { PdfSectionCollection } from "./pdf-section-collection.ts";

/** New pages that share their settings: one node of the page tree. */
export class PdfSection implements IPdfWrapper {
  readonly element = new PdfDictionary();
  /**
   * SectionPages only stores the section here; pageList is initialised after it and is read on
   * later calls.
   */
  readonly pages: PdfPageCollection = new SectionPages(this);
  /** @internal The sections this one belongs to; none for a page inserted into a loaded document. */
  readonly parent: PdfSectionCollection | undefined;
  /** @internal */
  readonly pageList: PdfPage[] = [];
  readonly #kids = new PdfArray();
  readonly #count = new PdfNumber(0);
  #settings: PdfPageSettings;

  /** @internal */
  constructor(settings: PdfPageSettings, parent?: PdfSectionCollection) {
    this.#settings = settings.clone();
    this.parent = parent;
    this.element.setName("Type", "Pages");
    this.element.addItems("Kids", this.#kids);
    this.element.addItems("Count", this.#count);
    if (parent) {
      this.element.addItems("Parent", new PdfReferenceHolder(parent));
      this.element.beginSaveHooks.push(() => this.#writeSettings(parent.document.pageSettings));
    }
  }

  /** Fixed from the first page on. */
  get pageSettings(): PdfPageSettings {
    return this.#settings;
  }

  set pageSettings(value: PdfPageSettings) {
    // Once the section has a page, an assignment is ignored without an error.
    if (this.pageList.length === 0) this.#settings = value.clone();
  }

  /** @internal */
  add(page: PdfPage): void {
    this.#settings.setInUse();
    this.pageList.push(page);
    this.#kids.add(new PdfReferenceHolder(page));
    // /Count holds this same number object, so the entry follows. Changing a number marks nothing
    // as changed, hence modify().
    this.#count.value = this.pageList.length;
    this.element.modify();
    page.helper.assignSection(this);
    this.parent?.notePage(this, page);
  }

  /** Writes what differs from the document's settings, which stand in the node above. */
  #writeSettings(inherited: PdfPageSettings): void {
    const { size, width, height, rotate } = this.#settings;
    // Undefined removes the entry, so a box written by an earlier save goes once the sizes match.
    this.element.setProperty(
      "MediaBox",
      size.equals(inherited.size) ? undefined : new PdfArray([0, 0, width, height]),
    );
    // An unturned section under a turned document writes 0, since a missing entry would inherit
    // the turn.
    this.element.setProperty(
      "Rotate",
      rotate === inherited.rotate ? undefined : new PdfNumber(toDegrees(rotate)),
    );
  }
}

class SectionPages extends PdfPageCollection {
  readonly #section: PdfSection;

  constructor(section: PdfSection) {
    super();
    this.#section = section;
  }

  override get count(): number {
    return this.#section.pageList.length;
  }

  override add(): PdfPage {
    const page = new PdfPage();
    this.#section.add(page);
    return page;
  }

  override indexOf(page: PdfPage): number {
    return this.#section.pageList.indexOf(page);
  }

  override getPage(dictionary: PdfDictionary): PdfPage | undefined {
    return this.#section.pageList.find((page) => page.element === dictionary);
  }

  protected override pageAt(index: number): PdfPage {
    return this.#section.pageList[index];
  }
}
