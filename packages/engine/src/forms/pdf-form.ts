// ISO 32000-2, 12.7: the interactive form dictionary.

import type { PdfDocument } from "../document/pdf-document.ts";
import type { PdfRectangle } from "../geometry.ts";
import { TextFonts } from "../lettering/text-fonts.ts";
import type { PdfPage } from "../pages/pdf-page.ts";
import { dereference, type PdfArray, PdfDictionary } from "../primitives/index.ts";
import { createFields } from "./create-fields.ts";
import { dictionariesIn, type FieldNode, FieldTree } from "./field-tree.ts";
import { flattenFields } from "./flatten-fields.ts";
import type { PdfField } from "./pdf-field.ts";
import { PdfFormFieldCollection } from "./pdf-form-field-collection.ts";
import { uncoverPage } from "./uncover-page.ts";

/** A page that shows a widget, and the widget's position in that page's list of annotations. */
interface WidgetPlace {
  readonly page: PdfPage;
  readonly index: number;
}

/** A document's interactive form. Reading it changes nothing in the document. */
export class PdfForm {
  /** @internal Undefined for a document without a form. */
  readonly dictionary: PdfDictionary | undefined;
  readonly #document: PdfDocument;
  readonly #changedFields = new Set<PdfField>();
  /** Whether the file asked its readers to draw the fields, and some of them still have to be drawn. */
  #isOutdated: boolean;
  #fields: PdfFormFieldCollection | undefined;
  #widgetPlaces: Map<PdfDictionary, WidgetPlace> | undefined;

  /** @internal */
  constructor(document: PdfDocument) {
    this.#document = document;
    const { catalog } = document.helper;
    this.dictionary = catalog.getDictionary("AcroForm");
    this.#isOutdated = this.dictionary?.getBoolean("NeedAppearances") === true;
    catalog.beginSaveHooks.push(() => this.#prepareSave());
  }

  /** @internal */
  get fonts(): TextFonts {
    return TextFonts.of(this.#document);
  }

  /** @internal */
  get isOutdated(): boolean {
    return this.#isOutdated;
  }

  get fields(): PdfFormFieldCollection {
    this.#fields ??= new PdfFormFieldCollection(createFields(this, this.#findFields()));
    return this.#fields;
  }

  /** @internal Called by a field that got another value or look. */
  noteChange(field: PdfField): void {
    this.#changedFields.add(field);
  }

  /** @internal Undefined for a widget that no page shows. */
  placeOf(widget: PdfDictionary): WidgetPlace | undefined {
    this.#widgetPlaces ??= findWidgets(this.#document);
    return this.#widgetPlaces.get(widget);
  }

  /**
   * Prepares areas of a page to be drawn on: no field hides anything there any more, except with its value. All can be
   * filled in as before.
   */
  uncover(page: PdfPage, areas: readonly PdfRectangle[]): void {
    uncoverPage(page, areas, this);
  }

  /** A form that was only read is saved as it was. */
  #prepareSave(): void {
    const form = this.dictionary;
    if (!form || !this.#fields) return;
    // What nobody sees can't become content.
    const flattened = [...this.fields].filter(
      ({ flatten, widgets }) => flatten && widgets.some(({ isVisible }) => isVisible),
    );
    if (this.#changedFields.size === 0 && flattened.length === 0) return;
    const isOutdated = this.#isOutdated;
    let isWhole = true;
    for (const field of this.fields) {
      const isChanged = this.#changedFields.has(field);
      if (!field.updateAppearance({ isChanged, isOutdated })) isWhole = false;
    }
    if (isOutdated && isWhole) {
      form.setBoolean("NeedAppearances", false);
      this.#isOutdated = false;
    }
    // It holds all values once more, and those who read it would go on showing the old ones.
    form.remove("XFA");
    this.#changedFields.clear();
    if (flattened.length > 0) flattenFields(flattened, form, new Set(this.#document.pages));
    this.fields.remove(flattened);
  }

  #findFields(): FieldNode[] {
    if (!this.dictionary) return [];
    const tree = new FieldTree();
    for (const entry of dictionariesIn(this.dictionary.getArray("Fields"))) tree.add(entry);
    // Files that were put together from others may not list all of their fields.
    this.#widgetPlaces ??= findWidgets(this.#document);
    for (const widget of this.#widgetPlaces.keys()) tree.add(widget);
    const { fields } = tree;
    const widgets = fields.flatMap((field) => field.widgets);
    this.#document.helper.entryBudget.admit(this.dictionary, widgets);
    return fields;
  }
}

/** In one walk over the document: what a widget says of its page isn't always true. */
function findWidgets({ pages }: PdfDocument): Map<PdfDictionary, WidgetPlace> {
  const found = new Map<PdfDictionary, WidgetPlace>();
  const lists = new Set<PdfArray>();
  for (const page of pages) {
    const list = page.element.getArray("Annots");
    // Pages may share one, and whoever comes first has its widgets.
    if (!list || lists.has(list)) continue;
    lists.add(list);
    for (const [index, entry] of list.elements.entries()) {
      const widget = dereference(entry);
      if (!(widget instanceof PdfDictionary) || widget.getName("Subtype") !== "Widget") continue;
      if (!found.has(widget)) found.set(widget, { page, index });
    }
  }
  return found;
}
