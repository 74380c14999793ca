import { readText } from "../lettering/read-text.ts";
import { type PdfDictionary, PdfName } from "../primitives/index.ts";
import { readOptionTexts } from "./field-entries.ts";
import { PdfCheckField, PdfCheckFieldItem } from "./pdf-check-field.ts";

/** One button of a radio group. */
export class PdfRadioButtonListItem extends PdfCheckFieldItem {}

/** Buttons of which one is chosen, or none. */
export class PdfRadioButtonListField extends PdfCheckField {
  declare readonly widgets: readonly PdfRadioButtonListItem[];

  get items(): readonly PdfRadioButtonListItem[] {
    return this.widgets;
  }

  /** Whether buttons of the same value are chosen together. */
  get inUnison(): boolean {
    return this.hasFlag("radiosInUnison");
  }

  /** -1 when no button is chosen. */
  get selectedIndex(): number {
    const value = this.getValue("V");
    if (!value) return this.widgets.findIndex((button) => button.isOn);
    const text = value instanceof PdfName ? PdfName.decodeName(value.value) : readText(value);
    if (text === "Off") return -1;
    const shown = this.widgets.findIndex((button) => button.isOn && button.value === text);
    return shown >= 0 ? shown : this.#find(text);
  }

  set selectedIndex(index: number) {
    if (this.readOnly) return;
    const isChosen = index in this.widgets;
    this.switchButton(index, isChosen, this.inUnison);
    this.setValue("DV", isChosen ? this.getValue("V") : undefined);
  }

  get selectedItem(): PdfRadioButtonListItem | undefined {
    return this.widgets[this.selectedIndex];
  }

  /** "" when no button is chosen. Takes a button's value or the form's text for it; any other chooses none. */
  get selectedValue(): string {
    return this.selectedItem?.value ?? "";
  }

  set selectedValue(value: string) {
    this.selectedIndex = this.#find(value);
  }

  /** @internal The texts that the form has for its buttons, in their order. */
  get optionTexts(): readonly string[] {
    return readOptionTexts(this.getValue("Opt"));
  }

  protected override createItem(widget: PdfDictionary, index: number): PdfRadioButtonListItem {
    return new PdfRadioButtonListItem(this, widget, String(index));
  }

  #find(value: string): number {
    const texts = this.optionTexts;
    return this.widgets.findIndex((button, i) => button.value === value || texts[i] === value);
  }
}
