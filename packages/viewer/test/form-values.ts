/*
 * Reads a saved file back with the engine and turns its form into a plain object that tests can
 * compare as a whole.
 */
import {
  PdfCheckBoxField,
  PdfComboBoxField,
  PdfDocument,
  PdfListBoxField,
  PdfRadioButtonListField,
  PdfTextBoxField,
} from "@paperlon/engine";

/** What is filled in in a file, by the fields' names. */
export function readValues(file: Uint8Array): Record<string, unknown> {
  const { form } = new PdfDocument({ inputBytes: file });
  return Object.fromEntries(
    Array.from(form.fields, (field) => {
      if (field instanceof PdfTextBoxField) return [field.name, field.text];
      if (field instanceof PdfCheckBoxField) return [field.name, field.isChecked];
      if (field instanceof PdfRadioButtonListField) return [field.name, field.selectedIndex];
      if (field instanceof PdfComboBoxField) return [field.name, field.selectedValue];
      if (field instanceof PdfListBoxField) return [field.name, field.selectedValues];
      // A field of another kind keeps its name with no value; toEqual treats such an entry as if
      // it were absent.
      return [field.name, undefined];
    }),
  );
}
