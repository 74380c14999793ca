import { maxNesting } from "../limits.ts";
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
    found = tree && getNamedObjectFromTree(tree, name.data);
  }
  const destination = found instanceof PdfDictionary ? found.resolve("D") : found;
  return destination instanceof PdfArray ? destination : undefined;
}

/** The value of a key in a name tree, whose nodes and keys are sorted by their bytes. */
function getNamedObjectFromTree(root: PdfDictionary, name: Uint8Array): IPdfPrimitive | undefined {
  let node: PdfDictionary | undefined = root;
  for (let depth = 0; node && depth < maxNesting; depth++) {
    const names = node.getArray("Names");
    if (names) return findName(names, name);
    node = findKid(node.getArray("Kids"), name);
  }
  return undefined;
}

function findKid(kids: PdfArray | undefined, name: Uint8Array): PdfDictionary | undefined {
  for (const entry of kids?.elements ?? []) {
    const kid = dereference(entry);
    if (!(kid instanceof PdfDictionary)) continue;
    const limits = kid.getArray("Limits");
    const [low, high] = [limits?.resolve(0), limits?.resolve(1)];
    if (!(low instanceof PdfString && high instanceof PdfString)) continue;
    if (compareBytes(low.data, name) <= 0 && compareBytes(name, high.data) <= 0) return kid;
  }
  return undefined;
}

function findName(names: PdfArray, name: Uint8Array): IPdfPrimitive | undefined {
  let low = 0;
  let high = Math.floor(names.count / 2) - 1;
  while (low <= high) {
    const middle = Math.floor((low + high) / 2);
    const key = names.resolve(2 * middle);
    const order = key instanceof PdfString ? compareBytes(name, key.data) : 1;
    if (order === 0) return names.resolve(2 * middle + 1);
    if (order < 0) high = middle - 1;
    else low = middle + 1;
  }
  return undefined;
}

function compareBytes(a: Uint8Array, b: Uint8Array): number {
  const shorter = Math.min(a.length, b.length);
  for (let i = 0; i < shorter; i++) if (a[i] !== b[i]) return a[i] - b[i];
  return a.length - b.length;
}
