import { readText } from "../lettering/read-text.ts";
import { PdfDictionary } from "../primitives/index.ts";
import { type FieldState, PdfField } from "./pdf-field.ts";

/** A button that does something when it is pushed and holds no value. */
export class PdfButtonField extends PdfField {
  /** The caption. */
  get text(): string {
    return this.widgets[0].caption || readText(this.getValue("V"));
  }

  set text(value: string) {
    if (this.readOnly) return;
    for (const { dictionary } of this.widgets) {
      // Buttons of a file may share what is replaced here.
      const look = new PdfDictionary(dictionary.getDictionary("MK"));
      look.setString("CA", value);
      dictionary.addItems("MK", look);
    }
    this.form.noteChange(this);
  }

  /** @internal A caption never goes out of date, and an icon can't be drawn again. */
  override updateAppearance({ isChanged }: FieldState): boolean {
    return super.updateAppearance({ isChanged, isOutdated: false });
  }
}
