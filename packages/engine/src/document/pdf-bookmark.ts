import { PdfArgumentError } from "../errors.ts";
import { type IPdfWrapper, PdfDictionary } from "../primitives/index.ts";

/** The root of a document's outline. An item's children are read when first asked for. */
export class PdfBookmarkBase implements IPdfWrapper {
  readonly element: PdfDictionary;
  /** The items of this outline that were read already: links that lead back to one end there. */
  readonly #visited: Set<PdfDictionary>;
  #children: PdfBookmark[] | undefined;

  /** @internal */
  constructor(element = new PdfDictionary(), visited = new Set([element])) {
    this.element = element;
    this.#visited = visited;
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
    let item = this.element.getDictionary("First");
    while (item && !this.#visited.has(item)) {
      this.#visited.add(item);
      this.#children.push(new PdfBookmark(item, this.#visited));
      item = item.getDictionary("Next");
    }
    return this.#children;
  }
}

/** One item of an outline, with the items below it. */
export class PdfBookmark extends PdfBookmarkBase {}
