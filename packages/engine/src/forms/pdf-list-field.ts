// ISO 32000-2, 12.7: choice fields.

import { PdfArgumentError } from "../errors.ts";
import { readText } from "../lettering/read-text.ts";
import {
  dereference,
  type IPdfPrimitive,
  PdfArray,
  PdfNumber,
  PdfString,
} from "../primitives/index.ts";
import { numberOf, readOptions, readOptionTexts } from "./field-entries.ts";
import { findOptions, type PdfFieldOption } from "./field-rules.ts";
import { countRows } from "./field-style.ts";
import { PdfField } from "./pdf-field.ts";

/** A field whose value is chosen from a list. */
abstract class PdfListField extends PdfField {
  get items(): readonly PdfFieldOption[] {
    return readOptions(this.getValue("Opt"));
  }

  /** What the field shows of its items. */
  get itemTexts(): readonly string[] {
    return readOptionTexts(this.getValue("Opt"));
  }

  protected readValues(): string[] | undefined {
    const value = this.getValue("V");
    if (value instanceof PdfArray) return value.elements.map(readText);
    return value && [readText(value)];
  }

  /** What the value names counts; the indexes only tell options of the same name apart. */
  protected readIndexes(): number[] {
    const stored = listNumbers(this.getValue("I")).filter((index) => index in this.items);
    const values = this.readValues();
    if (!values) return stored;
    const named = findOptions(this.items, values);
    const isSubset = stored.length === values.length && stored.every((i) => named.includes(i));
    return isSubset ? stored : named;
  }

  /** Stores what is chosen, and the positions that it has among the options. */
  protected store(value: IPdfPrimitive, indexes: readonly number[]): void {
    if (this.readOnly) return;
    this.setValue("I", indexes.length > 0 ? new PdfArray(indexes) : undefined);
    this.setValue("V", value);
  }
}

export class PdfComboBoxField extends PdfListField {
  /** Whether other texts than those of the options may be entered. */
  get editable(): boolean {
    return this.hasFlag("edit");
  }

  /** -1 when nothing is chosen, or a text of its own. */
  get selectedIndex(): number {
    return this.readIndexes()[0] ?? -1;
  }

  set selectedIndex(index: number) {
    const value = this.items[index]?.value ?? "";
    this.store(new PdfString(value), index in this.items ? [index] : []);
  }

  get selectedItem(): PdfFieldOption | undefined {
    return this.items[this.selectedIndex];
  }

  /**
   * The value as the file calls it, "" for none. Takes an option's text, too; anything else throws unless the field is
   * editable.
   */
  get selectedValue(): string {
    return this.readValues()?.[0] ?? this.selectedItem?.value ?? "";
  }

  set selectedValue(value: string) {
    const [index] = findOptions(this.items, [value]);
    if (index !== undefined) this.selectedIndex = index;
    else if (this.editable || value === "") this.store(new PdfString(value), []);
    else throw new PdfArgumentError("index", { name: "selectedValue", value });
  }
}

export class PdfListBoxField extends PdfListField {
  get multiSelect(): boolean {
    return this.hasFlag("multiSelect");
  }

  /** In the order of the options. Without `multiSelect` only the first of several is kept. */
  get selectedIndexes(): readonly number[] {
    return this.readIndexes();
  }

  set selectedIndexes(indexes: readonly number[]) {
    const known = indexes.filter((index) => index in this.items);
    const kept = this.multiSelect ? [...new Set(known)].sort((a, b) => a - b) : known.slice(0, 1);
    const values = kept.map((index) => new PdfString(this.items[index].value));
    this.store(new PdfArray(values), kept);
    if (!this.readOnly && kept.length > 0) this.#scrollTo(kept[0]);
  }

  /** The values as the file calls them. Takes values or texts of options, and passes over others. */
  get selectedValues(): readonly string[] {
    return this.readValues() ?? this.readIndexes().map((index) => this.items[index].value);
  }

  set selectedValues(values: readonly string[]) {
    this.selectedIndexes = values.flatMap((value) => findOptions(this.items, [value]));
  }

  /** The field shows its options from a stored one on, and the choice has to be among them. */
  #scrollTo(index: number): void {
    const start = numberOf(this.getValue("TI"));
    const rows = Math.max(
      1,
      Math.min(...this.widgets.map(({ bounds, style }) => countRows(bounds, style))),
    );
    const isAfter = index >= start + rows;
    if (index >= start && !isAfter) return;
    this.setValue("TI", new PdfNumber(isAfter ? index - rows + 1 : index));
  }
}

function listNumbers(value: IPdfPrimitive | undefined): number[] {
  const elements = value instanceof PdfArray ? value.elements.map(dereference) : [value];
  return elements.flatMap((element) => (element instanceof PdfNumber ? [element.intValue] : []));
}
