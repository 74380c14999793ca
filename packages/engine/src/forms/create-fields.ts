// ISO 32000-2, 12.7: the types of form fields.

import { type FieldNode, getFieldType, type PdfFieldType } from "./field-tree.ts";
import { PdfButtonField } from "./pdf-button-field.ts";
import { PdfCheckBoxField } from "./pdf-check-box-field.ts";
import type { FieldSource, PdfField } from "./pdf-field.ts";
import type { PdfForm } from "./pdf-form.ts";
import { PdfComboBoxField, PdfListBoxField } from "./pdf-list-field.ts";
import { PdfRadioButtonListField } from "./pdf-radio-button-list-field.ts";
import { PdfSignatureField } from "./pdf-signature-field.ts";
import { PdfTextBoxField } from "./pdf-text-box-field.ts";

/**
 * The record has to name each PdfFieldType, so a type added to the union won't compile until it
 * has a class here.
 */
const kinds: Record<PdfFieldType, new (source: FieldSource) => PdfField> = {
  textField: PdfTextBoxField,
  pushButton: PdfButtonField,
  checkBox: PdfCheckBoxField,
  radioButton: PdfRadioButtonListField,
  signatureField: PdfSignatureField,
  listBox: PdfListBoxField,
  comboBox: PdfComboBoxField,
};

/** Makes one field of those that share a kind and a name; fields without a name have nothing in common. */
export function createFields(form: PdfForm, found: readonly FieldNode[]): PdfField[] {
  // A map keeps the order of insertion, so fields come out in the order in which their first node
  // was found.
  const fields = new Map<unknown, { type: PdfFieldType; name: string; nodes: FieldNode[] }>();
  for (const node of found) {
    const { dictionary, parents } = node;
    const type = getFieldType([dictionary, ...parents]);
    if (!type) continue;
    const name = getFullName(node);
    const isShared = name !== "" && type !== "signatureField";
    // The type is part of the key, so a text field and a check box that are both named "a" stay
    // two fields. A node as its own key is compared by identity and so never joins another.
    const key = isShared ? `${type} ${name}` : node;
    const known = fields.get(key);
    if (known) known.nodes.push(node);
    else fields.set(key, { type, name, nodes: [node] });
  }
  return Array.from(fields.values(), ({ type, name, nodes }) => {
    return new kinds[type]({ form, name, nodes });
  });
}

/**
 * Parents come nearest first, hence the reversal: "b" below "a" gives "a.b". Levels without a name
 * are left out, and if none has one the result is "".
 */
function getFullName({ dictionary, parents }: FieldNode): string {
  const parts = [dictionary, ...parents].map((node) => node.getString("T")?.value);
  return parts
    .filter((part) => part)
    .reverse()
    .join(".");
}
