// ISO 32000-2, 12.3.3: the document outline.

import { PdfArgumentError } from "../errors.ts";
import { maxNesting } from "../limits.ts";
import { type IPdfWrapper, PdfDictionary } from "../primitives/index.ts";
import type { PdfDestination } from "./pdf-destination.ts";
import type { PdfDocument } from "./pdf-document.ts";
import { readTarget } from "./read-destination.ts";

/** The root of a document's outline. An item's children are read when first asked for. */
export class PdfBookmarkBase implements IPdfWrapper {
  /** @internal */
  readonly element: PdfDictionary;
  /** @internal */
  readonly document: PdfDocument;
  /** The items of this outline that were read already: links that lead back to one end there. */
  readonly #visited: Set<PdfDictionary>;
  readonly #depth: number;
  #children: PdfBookmark[] | undefined;

  /** @internal */
  constructor(document: PdfDocument, element = new PdfDictionary(), parent?: PdfBookmarkBase) {
    this.document = document;
    this.element = element;
    this.#visited = parent ? parent.#visited : new Set([element]);
    this.#depth = parent ? parent.#depth + 1 : 0;
  }

  get count(): number {
    return this.#items.length;
  }

  at(index: number): PdfBookmark {
    const item = this.#items[index];
    if (!item) throw new PdfArgumentError("index", { name: "index", value: index });
    return item;
  }

  get #items(): readonly PdfBookmark[] {
    if (this.#children) return this.#children;
    this.#children = [];
    let item = this.#depth < maxNesting ? this.element.getDictionary("First") : undefined;
    while (item && !this.#visited.has(item)) {
      this.#visited.add(item);
      this.#children.push(new PdfBookmark(this.document, item, this));
      item = item.getDictionary("Next");
    }
    return this.#children;
  }
}

/** One item of an outline, with the items below it. */
export class PdfBookmark extends PdfBookmarkBase {
  get title(): string {
    return this.element.getString("Title")?.value ?? "";
  }

  /** Where the item leads to in the document; undefined where that is nowhere. */
  get destination(): PdfDestination | undefined {
    return readTarget(this.document, this.element);
  }
}
