// ISO 32000-2, 7.9.6 and 12.3.2: name trees and named destinations.

import { latin1Text } from "../bytes.ts";
import { maxNesting } from "../limits.ts";
import { onceForEach } from "../once-for-each.ts";
import {
  dereference,
  type IPdfPrimitive,
  PdfArray,
  PdfDictionary,
  PdfName,
  PdfString,
} from "../primitives/index.ts";

/** The destination that a name or a string stands for in a document. */
export function findNamedDestination(
  catalog: PdfDictionary,
  name: IPdfPrimitive,
): PdfArray | undefined {
  let found: IPdfPrimitive | undefined;
  if (name instanceof PdfName) {
    found = catalog.getDictionary("Dests")?.resolve(name);
  } else if (name instanceof PdfString) {
    const tree = catalog.getDictionary("Names")?.getDictionary("Dests");
    found = tree && dereference(readNameTree(tree).get(latin1Text(name.data)));
  }
  const destination = found instanceof PdfDictionary ? found.resolve("D") : found;
  return destination instanceof PdfArray ? destination : undefined;
}

/**
 * The values of a name tree by the bytes of their keys. All are read at once: nodes may have any number of kids without
 * use, and each link would pass them.
 */
const readNameTree = onceForEach((root: PdfDictionary) => {
  const values = new Map<string, IPdfPrimitive>();
  readNode(root, values, new Set(), 0);
  return values;
});

/** Each node counts once, and so does each list, which nodes may share. */
function readNode(
  node: PdfDictionary,
  values: Map<string, IPdfPrimitive>,
  visited: Set<IPdfPrimitive>,
  depth: number,
): void {
  const take = (list: PdfArray | undefined) => {
    if (!list || visited.has(list)) return [];
    visited.add(list);
    return list.elements;
  };
  const names = take(node.getArray("Names"));
  for (let at = 0; at + 1 < names.length; at += 2) {
    const key = dereference(names[at]);
    const text = key instanceof PdfString ? latin1Text(key.data) : undefined;
    if (text !== undefined && !values.has(text)) values.set(text, names[at + 1]);
  }
  for (const entry of depth < maxNesting ? take(node.getArray("Kids")) : []) {
    const kid = dereference(entry);
    if (!(kid instanceof PdfDictionary) || visited.has(kid)) continue;
    visited.add(kid);
    readNode(kid, values, visited, depth + 1);
  }
}
