import type { PdfDictionary } from "../primitives/index.ts";
import { PdfCheckField, PdfCheckFieldItem } from "./pdf-check-field.ts";

/** One of the boxes of a check box field. */
export class PdfCheckBoxItem extends PdfCheckFieldItem {
  declare readonly field: PdfCheckBoxField;

  /** Boxes of the same value go together, all others go off. */
  get checked(): boolean {
    return this.isOn;
  }

  set checked(value: boolean) {
    if (value !== this.isOn) this.field.switch(this, value);
  }
}

export class PdfCheckBoxField extends PdfCheckField {
  declare readonly widgets: readonly PdfCheckBoxItem[];

  get items(): readonly PdfCheckBoxItem[] {
    return this.widgets;
  }

  /** Whether the first box is on. False turns all off. */
  get isChecked(): boolean {
    return this.widgets[0].isOn;
  }

  set isChecked(value: boolean) {
    const [first] = this.widgets;
    const isChange = value ? !first.isOn : this.widgets.some((box) => box.isOn);
    if (isChange) this.switch(first, value);
  }

  /** @internal */
  switch(item: PdfCheckBoxItem, isOn: boolean): void {
    if (!this.readOnly) this.switchButton(this.widgets.indexOf(item), isOn, true);
  }

  protected override createItem(widget: PdfDictionary): PdfCheckBoxItem {
    return new PdfCheckBoxItem(this, widget, "Yes");
  }
}
