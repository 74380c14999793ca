// ISO 32000-2, 7.7.3: the page tree.

import { PdfArgumentError } from "../errors.ts";
import { maxNesting, maxPageTreeEntries, maxRepeatedPages } from "../limits.ts";
import { dereference, PdfArray, PdfDictionary, PdfReferenceHolder } from "../primitives/index.ts";

interface Node {
  readonly dictionary: PdfDictionary;
  readonly parent: Node | undefined;
  /** The pages below, counted and not believed. */
  count: number;
}

interface Leaf {
  readonly page: PdfDictionary;
  readonly parent: Node;
}

/**
 * The page tree of a loaded file, walked once. What has kids is a node and anything else a page. Each node
 * counts once, so that trees that lead back into themselves end.
 */
export class PageTree {
  readonly #catalog: PdfDictionary;
  readonly #root: Node;
  readonly #leaves: Leaf[] = [];
  #entryCount = 0;
  #repetitions = 0;
  #indices: Map<PdfDictionary, number> | undefined;

  constructor(catalog: PdfDictionary) {
    this.#catalog = catalog;
    const top = catalog.getDictionary("Pages");
    const dictionary = top && isNode(top) ? top : createRoot(top);
    this.#root = { dictionary, parent: undefined, count: 0 };
    this.#visit(this.#root, new Set(), 0);
  }

  get count(): number {
    return this.#leaves.length;
  }

  at(index: number): PdfDictionary {
    return this.#leaves[index].page;
  }

  indexOf(page: PdfDictionary): number {
    this.#indices ??= new Map(this.#leaves.map((leaf, index) => [leaf.page, index]));
    return this.#indices.get(page) ?? -1;
  }

  /** Puts a node that holds one page before the page that has the index now. */
  insert(index: number, dictionary: PdfDictionary, page: PdfDictionary): void {
    this.#attachRoot();
    const leaf = index > 0 ? this.#leaves[index] : undefined;
    let next = leaf?.page;
    let parent = leaf?.parent ?? this.#root;
    // Beside the node of a page that was inserted before: inside of it they would nest without end.
    while (parent.count === 1 && parent.parent) {
      next = parent.dictionary;
      parent = parent.parent;
    }
    const kids = parent.dictionary.getArray("Kids")!;
    const place = next
      ? kids.elements.findIndex((kid) => dereference(kid) === next)
      : index && kids.count;
    kids.insert(place, new PdfReferenceHolder(dictionary));
    dictionary.addItems("Parent", new PdfReferenceHolder(parent.dictionary));
    const node = { dictionary, parent, count: 0 };
    this.#leaves.splice(index, 0, { page, parent: node });
    this.#indices = undefined;
    for (let at: Node | undefined = node; at; at = at.parent) {
      at.count++;
      at.dictionary.setNumber("Count", at.count);
    }
  }

  /** A root that is not in the file, or not an object of its own there, becomes one. */
  #attachRoot(): void {
    const { dictionary } = this.#root;
    const present = this.#catalog.get("Pages");
    if (present instanceof PdfReferenceHolder && present.object === dictionary) return;
    const root = this.#catalog.addItems("Pages", new PdfReferenceHolder(dictionary));
    for (const kid of dictionary.getArray("Kids")!.elements) {
      const child = dereference(kid);
      if (child instanceof PdfDictionary) child.addItems("Parent", root);
    }
  }

  #visit(node: Node, visited: Set<PdfDictionary>, depth: number): void {
    visited.add(node.dictionary);
    const start = this.#leaves.length;
    for (const kid of node.dictionary.getArray("Kids")!.elements) {
      this.#checkSize(depth);
      this.#entryCount++;
      const dictionary = dereference(kid);
      if (!(dictionary instanceof PdfDictionary)) continue;
      if (!isNode(dictionary)) {
        if (dictionary.getName("Type") === "Pages") continue;
        if (visited.has(dictionary)) this.#repetitions++;
        visited.add(dictionary);
        this.#leaves.push({ page: dictionary, parent: node });
      } else if (!visited.has(dictionary)) {
        this.#visit({ dictionary, parent: node, count: 0 }, visited, depth + 1);
      }
    }
    node.count = this.#leaves.length - start;
  }

  /** Pages that were left out would be lost wherever the document is copied. */
  #checkSize(depth: number): void {
    const isTooLarge =
      depth > maxNesting ||
      this.#entryCount > maxPageTreeEntries ||
      this.#repetitions > maxRepeatedPages;
    if (isTooLarge) {
      throw new PdfArgumentError("The document has too many pages.", { code: "damaged" });
    }
  }
}

function isNode(dictionary: PdfDictionary): boolean {
  return dictionary.getName("Type") !== "Page" && dictionary.getArray("Kids") !== undefined;
}

/** For a catalog that leads to a page of its own, or to nothing. It joins the file with the first new page. */
function createRoot(page: PdfDictionary | undefined): PdfDictionary {
  const root = new PdfDictionary();
  root.setName("Type", "Pages");
  root.addItems("Kids", new PdfArray(page ? [new PdfReferenceHolder(page)] : []));
  return root;
}
