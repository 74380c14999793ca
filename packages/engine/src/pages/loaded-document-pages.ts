import type { PdfDocument } from "../document/pdf-document.ts";
import { PdfArgumentError } from "../errors.ts";
import { PdfArray, type PdfDictionary, PdfReferenceHolder } from "../primitives/index.ts";
import { findLeaves, type PageLeaf } from "./page-tree.ts";
import { PdfPage } from "./pdf-page.ts";
import { PdfPageCollection } from "./pdf-page-collection.ts";
import { PdfPageSettings } from "./pdf-page-settings.ts";
import { PdfSection } from "./pdf-section.ts";

/** The pages of a document read from a file. */
export class LoadedDocumentPages extends PdfPageCollection {
  readonly #document: PdfDocument;
  readonly #pages = new Map<PdfDictionary, PdfPage>();
  #leaves: PageLeaf[] | undefined;
  #indices: Map<PdfDictionary, number> | undefined;

  constructor(document: PdfDocument) {
    super();
    this.#document = document;
  }

  override get count(): number {
    return this.#allLeaves.length;
  }

  override indexOf(page: PdfPage): number {
    this.#indices ??= new Map(this.#allLeaves.map((leaf, index) => [leaf.page, index]));
    return this.#indices.get(page.element) ?? -1;
  }

  override getPage(dictionary: PdfDictionary): PdfPage {
    const known = this.#pages.get(dictionary);
    if (known) return known;
    const page = new PdfPage(this.#document, dictionary);
    this.#pages.set(dictionary, page);
    return page;
  }

  protected override pageAt(index: number): PdfPage {
    return this.getPage(this.#allLeaves[index].page);
  }

  override add(): PdfPage {
    return this.insert(this.count);
  }

  override insert(index: number): PdfPage {
    this.checkIndex(index, this.count);
    const { node, kids, position } = this.#placeFor(index);
    const settings = new PdfPageSettings();
    settings.setMargins(40);
    const section = new PdfSection(settings);
    const box = [0, 0, settings.width, settings.height];
    section.element.addItems("MediaBox", new PdfArray(box));
    section.element.addItems("CropBox", new PdfArray(box));
    section.element.addItems("Parent", new PdfReferenceHolder(node));
    const page = new PdfPage(this.#document);
    section.add(page);
    if (node.getValue("Rotate")) page.element.setNumber("Rotate", 0);
    kids.insert(position, new PdfReferenceHolder(section));
    countPage(node);
    this.#pages.set(page.element, page);
    this.#allLeaves.splice(index, 0, { page: page.element, parent: section.element });
    this.#indices = undefined;
    return page;
  }

  get #allLeaves(): PageLeaf[] {
    const root = this.#document.helper.catalog.getDictionary("Pages");
    this.#leaves ??= root ? findLeaves(root) : [];
    return this.#leaves;
  }

  /** The node and the position among its kids where a page becomes the one with the index. */
  #placeFor(index: number): { node: PdfDictionary; kids: PdfArray; position: number } {
    const root = this.#document.helper.catalog.getDictionary("Pages");
    const next = this.#leaves?.[index];
    const node = index === 0 ? root : (next?.parent ?? root);
    const kids = node?.getArray("Kids");
    if (!node || !kids) throw new PdfArgumentError("The document has no page tree.");
    if (index === 0) return { node, kids, position: 0 };
    const position = kids.elements.findIndex((_, at) => kids.resolve(at) === next?.page);
    return { node, kids, position: next ? position : kids.count };
  }
}

/** One page more below a node and all nodes above it. */
function countPage(node: PdfDictionary): void {
  const visited = new Set<PdfDictionary>();
  for (
    let at: PdfDictionary | undefined = node;
    at && !visited.has(at);
    at = at.getDictionary("Parent")
  ) {
    visited.add(at);
    at.setNumber("Count", at.getInt("Count") + 1);
  }
}
