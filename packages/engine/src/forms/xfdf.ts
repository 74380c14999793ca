// ISO 19444-1: the XML forms data format.

import type { Element } from "@xmldom/xmldom";
import { utf8Bytes } from "../bytes.ts";
import { PdfArgumentError } from "../errors.ts";
import { maxNesting } from "../limits.ts";
import { parseXml } from "../xml.ts";
import { findOptions, type PdfFieldOption } from "./field-rules.ts";
import { PdfCheckBoxField } from "./pdf-check-box-field.ts";
import type { PdfField } from "./pdf-field.ts";
import type { PdfForm } from "./pdf-form.ts";
import { PdfComboBoxField, PdfListBoxField } from "./pdf-list-field.ts";
import { PdfRadioButtonListField } from "./pdf-radio-button-list-field.ts";
import { PdfTextBoxField } from "./pdf-text-box-field.ts";

/** The form's values as an XFDF document, without those of fields that are not to be exported. */
export function exportFormData(form: PdfForm): Uint8Array {
  const values = new Map<string, readonly string[]>();
  for (const field of form.fields) {
    const exported = field.canExport && field.name !== "" ? readValues(field) : undefined;
    if (exported) values.set(field.name, exported);
  }
  const fields = Array.from(values, ([name, texts]) => {
    const start = `    <field name="${escapeAttribute(name)}"`;
    if (texts.length === 0) return `${start}/>`;
    const lines = texts.map((text) => `      <value>${escapeText(text)}</value>`);
    return [`${start}>`, ...lines, "    </field>"].join("\n");
  });
  const lines = [
    '<?xml version="1.0" encoding="utf-8"?>',
    '<xfdf xmlns="http://ns.adobe.com/xfdf/" xml:space="preserve">',
    ...(fields.length > 0 ? ["  <fields>", ...fields, "  </fields>"] : ["  <fields/>"]),
    '  <f href=""/>',
    "</xfdf>",
  ];
  return utf8Bytes(lines.join("\n"));
}

/** Undefined for a field that has no value. */
function readValues(field: PdfField): readonly string[] | undefined {
  if (field instanceof PdfCheckBoxField) {
    return [field.items.find(({ checked }) => checked)?.value ?? "Off"];
  }
  if (field instanceof PdfRadioButtonListField) {
    const { selectedIndex, selectedValue, optionTexts } = field;
    return [optionTexts[selectedIndex] || selectedValue || "Off"];
  }
  if (!field.getValue("V")) return undefined;
  if (field instanceof PdfTextBoxField) return [field.text];
  if (field instanceof PdfComboBoxField) return [field.selectedValue];
  return field instanceof PdfListBoxField ? field.selectedValues : undefined;
}

/** What XML forbids is left out. Readers would take a bare carriage return for a line feed. */
function escapeText(text: string): string {
  return text
    .replace(/[^\t\n\r -\ud7ff\ue000-\ufffd\u{10000}-\u{10ffff}]/gu, "")
    .replaceAll("&", "&amp;")
    .replaceAll("<", "&lt;")
    .replaceAll("]]>", "]]&gt;")
    .replaceAll("\r", "&#xD;");
}

/** Readers take all white space in an attribute for blanks. */
function escapeAttribute(text: string): string {
  return escapeText(text)
    .replaceAll('"', "&quot;")
    .replaceAll("\t", "&#x9;")
    .replaceAll("\n", "&#xA;");
}

/** Gives the form's fields the values that an XFDF document has for them. Read-only fields keep theirs. */
export function importFormData(form: PdfForm, data: Uint8Array): void {
  const root = parseXml(data)?.documentElement;
  if (!root) throw new PdfArgumentError("The form data are not sound XML.", { code: "damaged" });
  const fields = indexFields(form);
  for (const list of childrenOf(root, "fields")) {
    for (const [name, values] of findValues(list, "", 0)) {
      const field = fields.get(name);
      if (field && !field.readOnly) importValues(field, values);
    }
  }
}

/** The fields by their names; one called "list[0]" is also known as "list" if no other is. */
function indexFields(form: PdfForm): Map<string, PdfField> {
  const fields = new Map<string, PdfField>();
  const others = new Map<string, PdfField>();
  for (const field of form.fields) {
    if (!fields.has(field.name)) fields.set(field.name, field);
    const shortName = field.name.replace(/\[.*/s, "");
    if (!others.has(shortName)) others.set(shortName, field);
  }
  return new Map([...others, ...fields]);
}

/** Fields may stand inside of others: their names are joined like those in the form. */
function* findValues(
  parent: Element,
  prefix: string,
  depth: number,
): Generator<[name: string, values: string[]]> {
  for (const field of depth < maxNesting ? childrenOf(parent, "field") : []) {
    const name = prefix + (field.getAttribute("name") ?? "");
    const values = childrenOf(field, "value").map(({ textContent }) => textContent ?? "");
    if (values.length > 0) yield [name, values];
    yield* findValues(field, `${name}.`, depth + 1);
  }
}

function childrenOf(parent: Element, name: string): Element[] {
  return Array.from(parent.childNodes).filter(
    (node) => (node as Element).localName === name,
  ) as Element[];
}

/** A value that a field can't have leaves it as it is. */
function importValues(field: PdfField, values: readonly string[]): void {
  const [value] = values;
  if (field instanceof PdfTextBoxField) field.text = value;
  else if (field instanceof PdfRadioButtonListField) field.selectedValue = value;
  else if (field instanceof PdfListBoxField) {
    if (nameChoice(field.items, values)) field.selectedValues = values;
  } else if (field instanceof PdfComboBoxField) {
    if (field.editable || nameChoice(field.items, [value])) field.selectedValue = value;
  } else if (field instanceof PdfCheckBoxField) {
    const named = field.items.find((box) => box.value === value);
    if (named) named.checked = true;
    else field.isChecked = /^(on|yes)$/i.test(value);
  }
}

/** An empty value stands for no choice. */
function nameChoice(options: readonly PdfFieldOption[], values: readonly string[]): boolean {
  return values[0] === "" || findOptions(options, values).length > 0;
}
