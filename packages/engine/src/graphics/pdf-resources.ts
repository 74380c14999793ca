// ISO 32000-2, 7.8.3: resource dictionaries.

import {
  dereference,
  type IPdfPrimitive,
  type IPdfWrapper,
  PdfArray,
  PdfDictionary,
  PdfName,
  PdfReferenceHolder,
  PdfStream,
} from "../primitives/index.ts";
import { randomBytes } from "../random.ts";

/**
 * What the content of a page or template draws with, by name. What it was made from is never changed: other pages may
 * share it.
 */
export class PdfResources extends PdfDictionary {
  readonly #names = new Map<IPdfPrimitive, PdfName>();
  readonly #own = new Map<string, PdfDictionary>();
  #procedureSets: PdfArray | undefined;

  /** A random identifier of 36 characters. */
  static get globallyUniqueIdentifier(): string {
    const bytes = randomBytes(16);
    bytes[6] = (bytes[6] & 0x0f) | 0x40;
    bytes[8] = (bytes[8] & 0x3f) | 0x80;
    const digits = Array.from(bytes, (byte) => byte.toString(16).padStart(2, "0")).join("");
    return digits.replace(/^(.{8})(.{4})(.{4})(.{4})/, "$1-$2-$3-$4-");
  }

  /** The name of a font, picture, template or transparency; what has none yet gets one. */
  nameOf({ element }: IPdfWrapper): PdfName {
    let name = this.#names.get(element);
    if (!name) {
      const kind = kindOf(element);
      name = this.#findName(kind, element);
      if (!name) {
        name = new PdfName(PdfResources.globallyUniqueIdentifier);
        this.entriesOf(kind).addItems(name, new PdfReferenceHolder(element));
      }
      this.#names.set(element, name);
    }
    return name;
  }

  /** The names of one kind, such as "XObject", to add to. */
  entriesOf(kind: string): PdfDictionary {
    let entries = this.#own.get(kind);
    if (!entries) {
      entries = this.addItems(kind, new PdfDictionary(this.getDictionary(kind)));
      this.#own.set(kind, entries);
    }
    return entries;
  }

  requireProcset(name: string): void {
    this.#procedureSets ??= this.addItems(
      "ProcSet",
      new PdfArray(this.getArray("ProcSet")?.elements),
    );
    const item = new PdfName(name);
    if (!this.#procedureSets.contains(item)) this.#procedureSets.add(item);
  }

  #findName(kind: string, element: IPdfPrimitive): PdfName | undefined {
    for (const [name, value] of this.getDictionary(kind)?.entries() ?? []) {
      if (dereference(value) === element) return new PdfName(name);
    }
    return undefined;
  }
}

function kindOf(element: IPdfPrimitive): string {
  if (element instanceof PdfStream) return "XObject";
  return element instanceof PdfDictionary && element.getName("Type") === "Font"
    ? "Font"
    : "ExtGState";
}
