import { PdfArgumentError } from "../errors.ts";
import { entryAllowance, maxNesting } from "../limits.ts";
import {
  dereference,
  type IPdfPrimitive,
  PdfArray,
  PdfDictionary,
  PdfReferenceHolder,
  PdfStream,
  PdfString,
} from "../primitives/index.ts";

/** The objects that an annotation or a field consists of, or inherits from. Others are things of their own. */
const partKeys = new Set(["A", "AP", "BE", "BS", "D", "MK", "N", "Parent", "R"]);

/**
 * Scripts and what appearances draw with, which nobody here reads, other fields, and options, which are read once for all
 * fields. Some programs name in each appearance all those that they made before.
 */
const otherKeys = new Set(["AA", "Kids", "Opt", "Resources"]);

const charactersPerEntry = 32;

/**
 * Keeps a small file from asking for much work: any number of annotations, fields and pages may share a list that is
 * long, and each of them is read with all of it.
 */
export class EntryBudget {
  #left: number;
  readonly #admitted = new Set<PdfDictionary>();
  readonly #sizes = new Map<IPdfPrimitive, number>();

  constructor(fileLength: number) {
    this.#left = entryAllowance(fileLength);
  }

  /**
   * Called before the annotations of a page, or the fields of a form, are read. Fails if they are too much: whoever went
   * on without them might write a document that has lost them.
   */
  admit(owner: PdfDictionary, parts: readonly IPdfPrimitive[]): void {
    if (this.#admitted.has(owner)) return;
    const size = parts.reduce((sum, part) => sum + 1 + this.#measure(part, 0), 0);
    if (size > this.#left) {
      throw new PdfArgumentError("The document shares too much.", { code: "damaged" });
    }
    this.#left -= size;
    this.#admitted.add(owner);
  }

  /** The entries in a value, and in all that it consists of. */
  #measure(value: IPdfPrimitive, depth: number): number {
    const object = dereference(value);
    if (object instanceof PdfString) return object.data.length / charactersPerEntry;
    if (!(object instanceof PdfArray || object instanceof PdfDictionary)) return 0;
    const known = this.#sizes.get(object);
    if (known !== undefined) return known;
    // It may lead back to itself.
    this.#sizes.set(object, 0);
    let size = object.count;
    for (const part of depth < maxNesting ? partsOf(object) : []) {
      size += this.#measure(part, depth + 1);
    }
    // A long text may stand in a stream of its own, which is neither a form nor a picture.
    if (object instanceof PdfStream && !object.containsKey("Subtype")) {
      size += object.getReadableData().length / charactersPerEntry;
    }
    this.#sizes.set(object, size);
    return size;
  }
}

function partsOf(container: PdfArray | PdfDictionary): IPdfPrimitive[] {
  if (container instanceof PdfArray) return container.elements.filter((item) => !isApart(item));
  return [...container.entries()].flatMap(([key, item]) =>
    !otherKeys.has(key) && (partKeys.has(key) || !isApart(item)) ? [item] : [],
  );
}

function isApart(entry: IPdfPrimitive): boolean {
  const target = entry instanceof PdfReferenceHolder && entry.object;
  return target instanceof PdfDictionary && !(target instanceof PdfStream);
}
