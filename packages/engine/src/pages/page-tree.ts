import { maxNesting } from "../limits.ts";
import { dereference, PdfDictionary } from "../primitives/index.ts";

/** A page of a loaded file and the node that lists it. */
export interface PageLeaf {
  readonly page: PdfDictionary;
  readonly parent: PdfDictionary | undefined;
}

/**
 * The pages below a node in their order. What has kids is a node and anything else a page, whatever its
 * /Count says; each node counts once, so that trees that lead back into themselves end.
 */
export function findLeaves(root: PdfDictionary): PageLeaf[] {
  const leaves: PageLeaf[] = [];
  const visited = new Set<PdfDictionary>();
  const visit = (node: PdfDictionary, parent: PdfDictionary | undefined, depth: number) => {
    const type = node.getName("Type");
    const kids = type === "Page" ? undefined : node.getArray("Kids");
    if (!kids) {
      if (type !== "Pages") leaves.push({ page: node, parent });
      return;
    }
    if (visited.has(node) || depth > maxNesting) return;
    visited.add(node);
    for (const kid of kids.elements) {
      const child = dereference(kid);
      if (child instanceof PdfDictionary) visit(child, node, depth + 1);
    }
  };
  visit(root, undefined, 0);
  return leaves;
}
