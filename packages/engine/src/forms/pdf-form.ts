import type { PdfDocument } from "../document/pdf-document.ts";
import type { PdfPage } from "../pages/pdf-page.ts";
import type { PdfDictionary } from "../primitives/index.ts";
import { createFields } from "./create-fields.ts";
import { dictionariesIn, FieldTree } from "./field-tree.ts";
import type { PdfField } from "./pdf-field.ts";
import { PdfFormFieldCollection } from "./pdf-form-field-collection.ts";

/** A document's interactive form. Reading it changes nothing in the document. */
export class PdfForm {
  readonly #document: PdfDocument;
  /** Undefined for a document without a form. */
  readonly #dictionary: PdfDictionary | undefined;
  readonly #changedFields = new Set<PdfField>();
  #fields: PdfFormFieldCollection | undefined;
  #widgetPages: Map<PdfDictionary, PdfPage> | undefined;

  /** @internal */
  constructor(document: PdfDocument) {
    this.#document = document;
    this.#dictionary = document.helper.catalog.getDictionary("AcroForm");
  }

  get fields(): PdfFormFieldCollection {
    this.#fields ??= new PdfFormFieldCollection(createFields(this, this.#readTree().fields));
    return this.#fields;
  }

  /** @internal Called by a field that got another value or look. */
  noteChange(field: PdfField): void {
    this.#changedFields.add(field);
  }

  /** @internal The page that shows a widget. */
  pageOf(widget: PdfDictionary): PdfPage | undefined {
    this.#widgetPages ??= findWidgetPages(this.#document);
    return this.#widgetPages.get(widget);
  }

  #readTree(): FieldTree {
    const tree = new FieldTree();
    if (!this.#dictionary) return tree;
    for (const entry of dictionariesIn(this.#dictionary.getArray("Fields"))) tree.add(entry);
    // Files that were put together from others may not list all of their fields.
    this.#widgetPages ??= findWidgetPages(this.#document);
    for (const widget of this.#widgetPages.keys()) tree.add(widget);
    return tree;
  }
}

/** In one walk over the document: what a widget says of its page isn't always true. */
function findWidgetPages({ pages }: PdfDocument): Map<PdfDictionary, PdfPage> {
  const found = new Map<PdfDictionary, PdfPage>();
  for (const page of pages) {
    for (const annotation of dictionariesIn(page.element.getArray("Annots"))) {
      const isWidget = annotation.getName("Subtype") === "Widget";
      if (isWidget && !found.has(annotation)) found.set(annotation, page);
    }
  }
  return found;
}
