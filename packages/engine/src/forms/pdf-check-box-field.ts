import { type PdfDictionary, PdfName } from "../primitives/index.ts";
import { switchButtons } from "./field-rules.ts";
import { PdfCheckFieldItem } from "./pdf-check-field-item.ts";
import { type FieldState, PdfField } from "./pdf-field.ts";

/** One of the boxes of a check box field. */
export class PdfCheckBoxItem extends PdfCheckFieldItem {
  declare readonly field: PdfCheckBoxField;

  /** @internal */
  constructor(field: PdfCheckBoxField, dictionary: PdfDictionary) {
    super(field, dictionary, "Yes");
  }

  get checked(): boolean {
    return this.isOn;
  }

  /** Boxes of the same value go together, all others go off. A read-only field stays as it is. */
  set checked(value: boolean) {
    if (value !== this.isOn) this.field.switch(this, value);
  }
}

export class PdfCheckBoxField extends PdfField {
  declare readonly widgets: readonly PdfCheckBoxItem[];

  get items(): readonly PdfCheckBoxItem[] {
    return this.widgets;
  }

  /** Whether the first box is on. */
  get isChecked(): boolean {
    return this.widgets[0].isOn;
  }

  /** Turns the first box on, or all off. */
  set isChecked(value: boolean) {
    const [first] = this.widgets;
    const isChange = value ? !first.isOn : this.widgets.some((box) => box.isOn);
    if (isChange) this.switch(first, value);
  }

  protected override createItem(widget: PdfDictionary): PdfCheckBoxItem {
    return new PdfCheckBoxItem(this, widget);
  }

  /** @internal */
  override updateAppearance(form: PdfDictionary, { isChanged }: FieldState): boolean {
    for (const button of this.widgets) button.updateAppearance(form, isChanged);
    return true;
  }

  /** @internal */
  switch(item: PdfCheckBoxItem, isOn: boolean): void {
    if (this.readOnly) return;
    const { widgets } = this;
    const values = widgets.map(({ onState }) => onState);
    const states = switchButtons(values, widgets.indexOf(item), isOn);
    for (const [index, widget] of widgets.entries()) widget.isOn = states[index];
    this.setValue("V", isOn ? new PdfName(item.onState) : undefined);
  }
}
