/*
 * Checks the exchange of form values as XFDF: the exact text that an export writes, and what an
 * import does to a form. `openValues` makes a form with one field of each kind, empty or filled,
 * and most tests import something into it and export again to see the outcome. The last tests hold
 * broken or oversized data against the importer, which must refuse them with an error.
 */
import { expect, test } from "vitest";
import { widget } from "../../../../tools/testing/build-form.ts";
import { utf8Bytes, utf8Text } from "../../src/bytes.ts";
import type { PdfListBoxField } from "../../src/forms/pdf-list-field.ts";
import { exportFormData, importFormData } from "../../src/forms/xfdf.ts";
import { openForm } from "./open-form.ts";

/** Fields of every kind that has values, the choices between "x" and "y". */
function openValues(values: Record<string, string> = {}) {
  // Each value is raw PDF entries, not plain text, and is put into the field's dictionary as it
  // stands.
  const { text = "", box = "", group = "", combo = "", list = "" } = values;
  const options = "/Opt[[(x)(Ex)][(y)(Why)]]";
  const states = (on: string) => `/AP<</N<</${on} 4 0 R/Off 4 0 R>>>>`;
  // Objects 8 and 9 are missing from the list as they are the buttons of group 7. The flag 4 keeps
  // "secret" out of an export, and the flag 1 makes "fixed" read-only: it is exported, but an
  // import leaves it alone.
  return openForm({
    fields: [5, 6, 7, 10, 11, 12, 13],
    objects: [
      widget(`/FT/Tx/T(a "text" & more)${text}`),
      widget(`/FT/Btn/T(box)${states("On")}${box}`),
      `<</FT/Btn/Ff 32768/T(group)/Kids[8 0 R 9 0 R]${group}>>`,
      widget(`/Parent 7 0 R${states("x")}`),
      widget(`/Parent 7 0 R${states("y")}`),
      widget(`/FT/Ch/Ff 131072/T(combo)${options}${combo}`),
      widget(`/FT/Ch/Ff 2097152/T(list[0])${options}${list}`),
      widget("/FT/Tx/T(secret)/Ff 4/V(stays here)"),
      widget("/FT/Tx/T(fixed)/Ff 1/V(fixed)"),
    ],
  }).form;
}

/**
 * The doubled backslashes reach the PDF string as escapes. \001 is a character that XML can't
 * hold, so the export drops it.
 */
const filled = {
  text: "/V(a\\r\\n  <b> ]]> \\001)",
  box: "/V/On/AS/On",
  group: "/V/y",
  combo: "/V(y)",
  list: "/V[(x)(y)]",
};

test("values come back as they went out", () => {
  const data = exportFormData(openValues(filled));
  // The carriage return goes out as &#xD; because an XML parser turns a bare one into a line feed,
  // and the value would come back changed.
  expect(utf8Text(data)).toBe(`<?xml version="1.0" encoding="utf-8"?>
<xfdf xmlns="http://ns.adobe.com/xfdf/" xml:space="preserve">
  <fields>
    <field name="a &quot;text&quot; &amp; more">
      <value>a&#xD;
  &lt;b> ]]&gt; </value>
    </field>
    <field name="box">
      <value>On</value>
    </field>
    <field name="group">
      <value>y</value>
    </field>
    <field name="combo">
      <value>y</value>
    </field>
    <field name="list[0]">
      <value>x</value>
      <value>y</value>
    </field>
    <field name="fixed">
      <value>fixed</value>
    </field>
  </fields>
  <f href=""/>
</xfdf>`);
  const form = openValues();
  importFormData(form, data);
  expect(utf8Text(exportFormData(form))).toBe(utf8Text(data));
});

const importInto = (form: ReturnType<typeof openValues>, fields: string) =>
  importFormData(form, utf8Bytes(`<xfdf><f href="form.pdf"/><fields>${fields}</fields></xfdf>`));
const entry = (name: string, value: string) =>
  `<field name="${name}"><value>${value}</value></field>`;

// "z" is no option of the combo box, "nobody" is no field and "fixed" is read-only. The entry for
// the list stands last, so its change shows that none of the others stopped the import. It also
// reaches "list[0]" without the index in its name.
test("a value that a field can't have, or no field is there for, ends nothing", () => {
  const form = openValues(filled);
  importInto(
    form,
    entry("combo", "z") + entry("nobody", "x") + entry("fixed", "z") + entry("list", "x"),
  );
  const text = utf8Text(exportFormData(form));
  expect(text).toContain('"combo">\n      <value>y</value>');
  expect(text).toContain('"list[0]">\n      <value>x</value>\n    </field>');
  expect(text).toContain("<value>fixed</value>");
  const chosen = (value: string) => {
    importInto(form, entry("list", value));
    // The list is object 11, the fifth of the form's fields. The calls build on each other: "z"
    // leaves the "x" chosen before, and an empty value then clears the choice.
    return (form.fields.at(4) as PdfListBoxField).selectedValues;
  };
  expect([chosen("z"), chosen("")]).toEqual([["x"], []]);
});

test.each([
  ["yes", "On"],
  ["On", "On"],
  ["OFF", "Off"],
  ["other", "Off"],
])("%s makes a box %s", (value, expected) => {
  // The box starts in the opposite state, so an import that did nothing would fail the test.
  const form = openValues(expected === "Off" ? filled : {});
  importInto(form, entry("box", value));
  expect(utf8Text(exportFormData(form))).toContain(`"box">\n      <value>${expected}</value>`);
});

test("the names of nested fields are joined", () => {
  const objects = ["<</T(a)/Kids[6 0 R]>>", widget("/Parent 5 0 R/T(b)/FT/Tx")];
  const { form } = openForm({ objects });
  // The element for "b" lies inside the one for "a", and the field is found as "a.b". CDATA lets
  // the & stand unescaped.
  importInto(form, `<field name="a">${entry("b", "<![CDATA[x & y]]>")}</field>`);
  expect(form.fields.at(0)).toMatchObject({ name: "a.b", text: "x & y" });
});

test("data that are no sound XML, or declare entities, change nothing", () => {
  // An element left open, data that are no XML at all, and a document type that declares an
  // entity.
  for (const text of ["<xfdf><fields>", "%FDF-1.2", '<!DOCTYPE x [<!ENTITY y "z">]><xfdf/>']) {
    expect(() => importFormData(openValues(), utf8Bytes(text))).toThrow("not sound XML");
  }
});

// Both texts are well-formed, 600,000 tags in the one and 5000 nested namespace declarations in
// the other. They are refused for their amount alone, with the same message.
test.each([
  ["tags", `<xfdf>${"<b/>".repeat(600_000)}</xfdf>`],
  ["namespaces", `${'<a xmlns:b="c">'.repeat(5000)}${"</a>".repeat(5000)}`],
])("data with too many %s are not read", (_, text) => {
  expect(() => importFormData(openValues(), utf8Bytes(text))).toThrow("not sound XML");
});
