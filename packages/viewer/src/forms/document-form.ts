import { ChangeNotifier } from "../change-notifier.ts";
import type { DocumentWorker } from "../document/document-worker.ts";
import type { PdfViewerPlugin } from "../document/pdf-viewer-plugin.ts";
import type { ChangeTracker } from "../history.ts";
import type { FieldChange } from "./field-facts.ts";
import {
  createField,
  type FormWidget,
  type PdfChoiceFormField,
  type PdfFormField,
  PdfTextFormField,
} from "./form-fields.ts";

const noWidgets: readonly FormWidget[] = [];

export interface OpenList {
  readonly field: PdfChoiceFormField;
  /** Where it was tapped. */
  readonly widget: FormWidget;
}

let lastForm = 0;

/** The form of an open document, with what people filled in. */
export class DocumentForm extends ChangeNotifier {
  readonly #history: ChangeTracker;
  readonly #worker: DocumentWorker;
  readonly #plugin: PdfViewerPlugin;
  readonly #id = ++lastForm;
  #isAsked = false;
  #fields: readonly PdfFormField[] = [];
  readonly #pages = new Map<number, FormWidget[]>();
  /** In the order of the keyboard: by pages, and on each as its file lists them. */
  #order = noWidgets;
  #openList: OpenList | undefined;

  constructor(history: ChangeTracker, worker: DocumentWorker, plugin: PdfViewerPlugin) {
    super();
    this.#history = history;
    this.#worker = worker;
    this.#plugin = plugin;
  }

  /** Reads the fields when they are first wanted. Until then the renderer paints them. */
  load(): void {
    if (this.#isAsked) return;
    this.#isAsked = true;
    this.#read().catch(() => {
      this.#isAsked = false;
    });
  }

  /** The fields that show on a page; the same list each time. */
  widgetsOn(pageNumber: number): readonly FormWidget[] {
    return this.#pages.get(pageNumber) ?? noWidgets;
  }

  /** All that can be filled in, in the order of the keyboard. */
  get order(): readonly FormWidget[] {
    return this.#order;
  }

  /** The list box whose options are shown to be chosen from. */
  get openList(): OpenList | undefined {
    return this.#openList;
  }

  set openList(list: OpenList | undefined) {
    this.#openList = list;
    this.notifyListeners();
  }

  /** Whether somebody is typing into a field, or choosing from a list. */
  get isInUse(): boolean {
    const isTyped = ({ field, id }: FormWidget) =>
      field instanceof PdfTextFormField && id === document.activeElement?.id;
    return this.#openList !== undefined || this.#order.some(isTyped);
  }

  /** What was filled in and is another value than the file's. */
  get changes(): FieldChange[] {
    return this.#fields.flatMap(({ change }) => change ?? []);
  }

  async #read(): Promise<void> {
    const fields = await this.#worker.ask((worker) => worker.call("getFields", undefined));
    this.#fields = fields.map((facts) => createField(facts, this.#history));
    const widgets = this.#fields.flatMap((field) => listWidgets(field, `form-${this.#id}`));
    widgets.sort(({ facts: a }, { facts: b }) => a.pageNumber - b.pageNumber || a.place - b.place);
    this.#order = widgets.filter(({ field }) => !field.facts.readOnly);
    for (const widget of widgets) {
      const { pageNumber } = widget.facts;
      const page = this.#pages.get(pageNumber);
      if (page) page.push(widget);
      else this.#pages.set(pageNumber, [widget]);
    }
    for (const [pageNumber, page] of this.#pages) {
      const places = page.map(({ facts }) => facts.place);
      this.#plugin.hideAnnotations(this, pageNumber, places);
    }
    this.notifyListeners();
  }
}

function listWidgets(field: PdfFormField, formID: string): FormWidget[] {
  const { index: fieldIndex, widgets } = field.facts;
  return widgets.flatMap((facts, index) => {
    const id = `${formID}-${fieldIndex}-${index}`;
    return facts.pageNumber > 0 ? [{ field, index, facts, id }] : [];
  });
}
