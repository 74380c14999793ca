// ISO 32000-2, 12.7: field dictionaries.

import { PdfAppearance } from "../annotations/pdf-appearance.ts";
import type { PdfFont } from "../fonts/font.ts";
import type { PdfRectangle } from "../geometry.ts";
import { readText } from "../lettering/read-text.ts";
import { maxNamesakes } from "../limits.ts";
import type { PdfPage } from "../pages/pdf-page.ts";
import { type IPdfPrimitive, type PdfDictionary, PdfReferenceHolder } from "../primitives/index.ts";
import { drawField, hasAppearance, hasRoom } from "./field-appearance.ts";
import { FieldFlags } from "./field-flags.ts";
import { type FieldNode, findFlags, findValue } from "./field-tree.ts";
import { PdfFieldItem } from "./pdf-field-item.ts";
import type { PdfForm } from "./pdf-form.ts";

/** What a field is made of. */
export interface FieldSource {
  readonly form: PdfForm;
  readonly name: string;
  /** Fields of one kind and name are one field, and show one value. */
  readonly nodes: readonly FieldNode[];
}

/** Why a field may have to be drawn anew. */
export interface FieldState {
  readonly isChanged: boolean;
  /** The file asks its readers to draw what texts and choices show. */
  readonly isOutdated: boolean;
}

/** A field of a document's form. Its own class, such as `PdfTextBoxField`, has its value. */
export abstract class PdfField {
  readonly form: PdfForm;
  /** The names of the field and of those above it, joined by dots; "" for a field without any. */
  readonly name: string;
  /** The next save makes the field a part of its pages' content, and takes it out of the form. */
  flatten = false;
  /** @internal */
  readonly nodes: readonly FieldNode[];
  /** Where the field shows, at one place at least. */
  readonly widgets: readonly PdfFieldItem[];

  /** @internal */
  constructor({ form, name, nodes }: FieldSource) {
    this.form = form;
    this.name = name;
    this.nodes = nodes;
    const dictionaries = nodes.flatMap(({ widgets }) => widgets);
    this.widgets = dictionaries.map((widget, index) => this.createItem(widget, index));
  }

  /** The page of the first place. */
  get page(): PdfPage | undefined {
    return this.widgets[0].page;
  }

  /** Of the first place, on the page as it lies before its rotation. */
  get bounds(): PdfRectangle {
    return this.widgets[0].bounds;
  }

  /** The font that the text has in the first place. */
  get font(): PdfFont {
    return this.widgets[0].font;
  }

  /** Whether the field keeps what it shows, whatever it is set to. */
  get readOnly(): boolean {
    return this.hasFlag("readOnly");
  }

  get required(): boolean {
    return this.hasFlag("required");
  }

  /** Whether the value goes out with the form's data. */
  get canExport(): boolean {
    return !this.hasFlag("noExport");
  }

  /** What the field is called in front of people; "" when the file doesn't say. */
  get toolTip(): string {
    return readText(this.getValue("TU"));
  }

  /** @internal The entry of the field or of the nearest node above it that has one. */
  getValue(key: string): IPdfPrimitive | undefined {
    for (const { dictionary, parents } of this.nodes.slice(0, maxNamesakes)) {
      const value = findValue([dictionary, ...parents], key);
      if (value) return value;
    }
    return undefined;
  }

  /**
   * @internal Draws the places that have no appearance, and all of them if the present ones are out of date. Says
   * whether all programs see them whole.
   */
  updateAppearance({ isChanged, isOutdated }: FieldState): boolean {
    let isWhole = true;
    for (const { dictionary } of this.widgets) {
      const isDrawn = hasAppearance(dictionary) && !isChanged && !isOutdated;
      if (isDrawn || !hasRoom(dictionary)) continue;
      const drawn = drawField(dictionary, this.form);
      if (!drawn) continue;
      new PdfAppearance(dictionary).normal = drawn.template;
      isWhole &&= drawn.isWhole;
    }
    return isWhole;
  }

  protected get flags(): number {
    const [{ dictionary, parents }] = this.nodes;
    return findFlags([dictionary, ...parents]);
  }

  protected hasFlag(flag: keyof typeof FieldFlags): boolean {
    return (this.flags & FieldFlags[flag]) !== 0;
  }

  /** Called while the field is made, when it has nothing of its own kind yet. */
  protected createItem(widget: PdfDictionary, _index: number): PdfFieldItem {
    return new PdfFieldItem(this, widget);
  }

  /** Stores an entry for the whole field; undefined removes it. */
  protected setValue(key: string, value: IPdfPrimitive | undefined): void {
    for (const { dictionary, parents, widgets } of this.nodes) {
      if (parents.length > 0) ensureParent(dictionary, parents[0]);
      for (const widget of widgets) {
        if (widget === dictionary) continue;
        ensureParent(widget, dictionary);
        widget.remove(key);
      }
      dictionary.setProperty(key, value);
      // Formatted text that would go on saying the old value.
      if (key === "V") dictionary.remove("RV");
    }
    this.form.noteChange(this);
  }
}

/** Readers find what a field inherits by way of /Parent, which some files lack. */
function ensureParent(dictionary: PdfDictionary, parent: PdfDictionary): void {
  if (dictionary.getDictionary("Parent")) return;
  dictionary.addItems("Parent", new PdfReferenceHolder(parent));
}
