/*
 * Writes changed values into a document's form, finding each field by the index that was read with
 * it. The type of a value chooses the branch: a string is text, a number the position of a button,
 * an array the positions of options. A field whose kind doesn't match stays as it is.
 */
import {
  PdfCheckBoxField,
  PdfComboBoxField,
  type PdfDocument,
  PdfListBoxField,
  PdfRadioButtonListField,
  PdfTextBoxField,
} from "@paperlon/engine";
import type { FieldChange } from "./field-facts.ts";

/** Fills in what was filled in on the pages. */
export function fillForm({ form }: PdfDocument, changes: readonly FieldChange[]): void {
  for (const { index, value } of changes) {
    const field = form.fields.at(index);
    if (typeof value === "string") {
      if (field instanceof PdfTextBoxField) field.text = value;
    } else if (typeof value === "number") {
      if (field instanceof PdfRadioButtonListField) field.selectedIndex = value;
      else if (field instanceof PdfCheckBoxField) checkBox(field, value);
    } else if (field instanceof PdfListBoxField) {
      field.selectedIndexes = value;
    } else if (field instanceof PdfComboBoxField) {
      // Takes the first position only; an empty choice becomes -1.
      field.selectedIndex = value[0] ?? -1;
    }
  }
}

function checkBox(field: PdfCheckBoxField, index: number): void {
  // The number is the first button that is on: [false, true, true] arrives as 1, and all off as
  // -1.
  if (index < 0) field.isChecked = false;
  else field.items[index].checked = true;
}
