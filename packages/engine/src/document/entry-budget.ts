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

/** The dictionaries that an annotation or a field consists of, or inherits from. Others are things of their own. */
const partKeys = new Set(["A", "AP", "BE", "BS", "D", "MK", "N", "Parent", "R"]);

/** Other fields, and scripts, which nobody here reads. */
const otherKeys = new Set(["AA", "Kids"]);

const charactersPerEntry = 32;

/** What lies on several pages is drawn on each, which takes longer than reading it. */
const costOfRepetition = 16;

/**
 * Keeps a small file from asking for much work: any number of annotations, fields and pages may share a list that is
 * long, and each of them is read with all of it. What a file really contains is never too much.
 */
export class EntryBudget {
  #left: number;
  readonly #decisions = new Map<IPdfPrimitive, boolean>();
  readonly #listed = new Set<IPdfPrimitive>();
  /** Of lists, and of what is referred to: the entries that there are to read in each. */
  readonly #sizes = new Map<IPdfPrimitive, number>();

  constructor(fileLength: number) {
    this.#left = entryAllowance(fileLength);
  }

  /** Whether there is room for a list of annotations or fields. Once its owner was let in, further ones are too. */
  admits(owner: PdfDictionary, list: PdfArray | undefined): boolean {
    let decision = this.#decisions.get(owner);
    if (decision === undefined) {
      const size = list ? this.#measureList(list) : 0;
      decision = size <= this.#left;
      if (decision) this.#left -= size;
      this.#decisions.set(owner, decision);
    }
    return decision;
  }

  #measureList(list: PdfArray): number {
    let size = this.#sizes.get(list);
    if (size === undefined) {
      size = 0;
      for (const element of list.elements) {
        const object = dereference(element) ?? element;
        size += this.#measureShared(element, 0) * (this.#listed.has(object) ? costOfRepetition : 1);
        this.#listed.add(object);
      }
      this.#sizes.set(list, size * costOfRepetition);
    }
    return size;
  }

  #measureShared(entry: IPdfPrimitive, depth: number): number {
    const value = dereference(entry);
    if (!(value instanceof PdfArray || value instanceof PdfDictionary)) return measureSimple(value);
    if (value === entry) return this.#measure(value, depth);
    let size = this.#sizes.get(value);
    if (size === undefined) {
      // It may lead back to itself.
      this.#sizes.set(value, 1);
      size = this.#measure(value, depth);
      this.#sizes.set(value, size);
    }
    return size;
  }

  #measure(container: PdfArray | PdfDictionary, depth: number): number {
    let size = 1;
    if (depth > maxNesting) return size;
    if (container instanceof PdfArray) {
      for (const item of container.elements) {
        size += isApart(item) ? 1 : this.#measureShared(item, depth + 1);
      }
    } else {
      for (const [key, item] of container.entries()) {
        const isPart = partKeys.has(key) || !isApart(item);
        size += isPart && !otherKeys.has(key) ? this.#measureShared(item, depth + 1) : 1;
      }
    }
    // A long text may stand in a stream of its own, which is neither a form nor a picture.
    const isText = container instanceof PdfStream && !container.containsKey("Subtype");
    return isText ? size + container.getReadableData().length / charactersPerEntry : size;
  }
}

function measureSimple(value: IPdfPrimitive | undefined): number {
  return value instanceof PdfString ? 1 + value.data.length / charactersPerEntry : 1;
}

function isApart(entry: IPdfPrimitive): boolean {
  const target = entry instanceof PdfReferenceHolder && entry.object;
  return target instanceof PdfDictionary && !(target instanceof PdfStream);
}
