import type { PdfDocument } from "../document/pdf-document.ts";
import type { PdfPage } from "../pages/pdf-page.ts";
import type { PdfDictionary } from "../primitives/index.ts";
import { createFields } from "./create-fields.ts";
import { FieldFonts } from "./field-fonts.ts";
import { dictionariesIn, FieldTree } from "./field-tree.ts";
import { flattenFields } from "./flatten-fields.ts";
import type { PdfField } from "./pdf-field.ts";
import { PdfFormFieldCollection } from "./pdf-form-field-collection.ts";

/** A document's interactive form. Reading it changes nothing in the document. */
export class PdfForm {
  /** @internal Undefined for a document without a form. */
  readonly dictionary: PdfDictionary | undefined;
  readonly #document: PdfDocument;
  readonly #changedFields = new Set<PdfField>();
  /** Whether the file asked its readers to draw the fields, and some of them still have to be drawn. */
  #isOutdated: boolean;
  #fields: PdfFormFieldCollection | undefined;
  #widgetPages: Map<PdfDictionary, PdfPage> | undefined;

  /** @internal */
  constructor(document: PdfDocument) {
    this.#document = document;
    const { catalog } = document.helper;
    this.dictionary = catalog.getDictionary("AcroForm");
    this.#isOutdated = this.dictionary?.getBoolean("NeedAppearances") === true;
    catalog.beginSaveHooks.push(() => this.#prepareSave());
  }

  /** A TrueType font for values in letters that a field's own font lacks. */
  set fallbackFont(fontData: Uint8Array | undefined) {
    FieldFonts.of(this.dictionary).setFallback(fontData);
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

  /** A form that was only read is saved as it was. */
  #prepareSave(): void {
    const form = this.dictionary;
    if (!form || !this.#fields) return;
    const flattened = [...this.fields].filter((field) => field.flatten && !field.isHidden);
    if (this.#changedFields.size === 0 && flattened.length === 0) return;
    const isOutdated = this.#isOutdated;
    let isComplete = true;
    for (const field of this.fields) {
      const isChanged = this.#changedFields.has(field);
      if (!field.updateAppearance(form, { isChanged, isOutdated })) isComplete = false;
    }
    this.#isOutdated &&= !isComplete;
    const isAsking = form.getBoolean("NeedAppearances") === true;
    if (isAsking === isComplete) form.setBoolean("NeedAppearances", !isComplete);
    // It holds all values once more, and those who read it would go on showing the old ones.
    form.remove("XFA");
    this.#changedFields.clear();
    if (flattened.length > 0) flattenFields(flattened, form);
    for (const field of flattened) this.fields.remove(field);
  }

  #readTree(): FieldTree {
    const tree = new FieldTree();
    if (!this.dictionary) return tree;
    for (const entry of dictionariesIn(this.dictionary.getArray("Fields"))) tree.add(entry);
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
