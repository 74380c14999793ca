/*
 * Checks that new values of form fields reach the saved file and are drawn there. A test writes a
 * small form as text, sets values through the field classes, saves, and opens the result again to
 * look at its dictionaries, its text or its picture. The helper reopen also runs a structure check
 * on each saved file, while shownText flattens all fields first, so that their text is read as
 * page content. Several tests save the same document more than once, so saving must leave it fit
 * for further changes.
 */
import { expect, test, vi } from "vitest";
import { buildFile, stream } from "../../../../tools/testing/build-file.ts";
import { type FormFile, widget } from "../../../../tools/testing/build-form.ts";
import { findFaults } from "../../../../tools/testing/qpdf.ts";
import { difference, RenderedFile } from "../../../../tools/testing/renderer.ts";
import { PdfDocument } from "../../src/document/pdf-document.ts";
import type { PdfButtonField } from "../../src/forms/pdf-button-field.ts";
import type { PdfCheckBoxField } from "../../src/forms/pdf-check-box-field.ts";
import type { PdfField } from "../../src/forms/pdf-field.ts";
import type { PdfComboBoxField, PdfListBoxField } from "../../src/forms/pdf-list-field.ts";
import type { PdfRadioButtonListField } from "../../src/forms/pdf-radio-button-list-field.ts";
import type { PdfTextBoxField } from "../../src/forms/pdf-text-box-field.ts";
import { box, buildFont, segmentMap } from "../fonts/truetype/build-font.ts";
import { plain } from "../io/loaded-file.ts";
import { firstField, openForm } from "./open-form.ts";

/** Saves in the way given, and opens the result again. */
function reopen(document: PdfDocument, isUpdate = true): PdfDocument {
  document.fileStructure.incrementalUpdate = isUpdate;
  const file = document.saveSync();
  expect(findFaults(file)).toBe("");
  return new PdfDocument({ inputBytes: file });
}

/** What the renderer reads on the page once the fields are a part of it. */
function shownText(document: PdfDocument): string {
  // The fields keep this flag, so a document that was passed in here loses them when it is saved.
  // Tests that still need the fields pass a reopened one.
  for (const field of document.form.fields) field.flatten = true;
  return new RenderedFile(document.saveSync()).text(0);
}

/**
 * The red square is easy to recognise in a dictionary and contains no text, so a field that still
 * has this look adds nothing to what shownText reads.
 */
const old = stream("/Type/XObject/Subtype/Form/BBox[0 0 100 20]", "1 0 0 rg 0 0 9 9 re f");
/**
 * The objects of a test are numbered from 5, so the old look has to be the second in its list.
 */
const oldLook = "/AP<</N 6 0 R>>";

test.each([true, false])("a new value replaces the old one, saved as an update: %s", (isUpdate) => {
  const document = openForm({
    form: "/XFA(old)",
    fields: [5, 7],
    objects: [
      widget(`/FT/Tx/T(a)/V(Old)/RV(<b>Old</b>)${oldLook}`),
      old,
      widget(`/FT/Tx/T(b)/V(Other)${oldLook}`),
    ],
  });
  const field = firstField<PdfTextBoxField>(document);
  field.text = "First";
  // The first save lies between two changes on purpose: the second value must replace what the
  // first save wrote.
  reopen(document, isUpdate);
  field.text = "Gr\u00fc\u00dfe \u2013 100 \u20ac";
  const saved = reopen(document, isUpdate);
  expect(firstField<PdfTextBoxField>(saved).text).toBe("Gr\u00fc\u00dfe \u2013 100 \u20ac");
  const form = saved.helper.catalog.getDictionary("AcroForm");
  // The XFA data has to go, as it would still hold the old value.
  expect([form?.containsKey("XFA"), form?.containsKey("NeedAppearances")]).toEqual([false, false]);
  const untouched = saved.form.fields.at(1).widgets[0].dictionary;
  // Only the changed field is drawn anew; its neighbour keeps its old appearance.
  expect(plain(untouched.getDictionary("AP")?.resolve("N"))).toContain("1 0 0 rg 0 0 9 9 re f");
  expect(shownText(saved)).toBe("Gr\u00fc\u00dfe \u2013 100 \u20ac");
});

test("a page is copied with the values that its fields have by now", () => {
  const document = openForm({ objects: [widget(`/FT/Tx/T(a)/V(Old)${oldLook}`), old] });
  firstField<PdfTextBoxField>(document).text = "New";
  const target = new PdfDocument();
  // The document has not been saved since the change, so copying has to bring the appearance up to
  // date by itself.
  document.pages.at(0).copyTo(target, { drawAnnotations: true });
  expect(new RenderedFile(target.saveSync()).text(0)).toBe("New");
});

// Object 5 is a field with two places, of which 6 has a stale value of its own and 7 doesn't name
// its parent. Object 8 is a separate field with the same name.
test("a field in several places, and fields of one name, show one value", () => {
  const document = openForm({
    fields: [5, 8],
    widgets: [6, 7, 8],
    objects: [
      "<</FT/Tx/T(a)/Kids[6 0 R 7 0 R]>>",
      widget("/Parent 5 0 R/V(stale)"),
      // Without a /Parent its readers could not find the value.
      widget("", 70),
      widget("/FT/Tx/T(a)/V(other)", 10),
    ],
  });
  firstField<PdfTextBoxField>(document).text = "same";
  const saved = reopen(document);
  const [field, ...others] = saved.form.fields;
  // The field of the same name has been joined to the first, as its third widget.
  expect(others).toEqual([]);
  expect(field.widgets.map(({ dictionary }) => plain(dictionary.getValue("V")))).toEqual(
    Array(3).fill("(same)"),
  );
  expect(shownText(saved).match(/same/g)).toHaveLength(3);
});

test("a form that asks its readers to draw it is drawn, except for its buttons", () => {
  const document = openForm({
    form: "/NeedAppearances true",
    fields: [5, 7, 8],
    objects: [
      widget("/FT/Tx/T(a)/V(one)"),
      old,
      widget(`/FT/Tx/T(b)/V(two)${oldLook}`),
      widget(`/FT/Btn/Ff 65536/T(icon)${oldLook}`),
    ],
  });
  // Setting one value makes the whole form be drawn: the second field's old look gives way to
  // "two", and the request to the readers is taken back. The push button, marked by 65536, keeps
  // its icon, which could not be made again from a value.
  firstField<PdfTextBoxField>(document).text = "new";
  const saved = reopen(document);
  expect(saved.helper.catalog.getDictionary("AcroForm")?.getBoolean("NeedAppearances")).toBe(false);
  const icon = saved.form.fields.at(2).widgets[0].dictionary;
  expect(plain(icon.getDictionary("AP")?.resolve("N"))).toContain("9 9 re f");
  expect(shownText(saved)).toMatch(/new\s*two/);
});

test("a form that asks its readers to draw it gets its ticks drawn too", () => {
  const document = openForm({
    form: "/NeedAppearances true",
    fields: [5, 7],
    objects: [
      widget("/FT/Tx/T(a)"),
      stream("/Type/XObject/Subtype/Form/BBox[0 0 100 20]", ""),
      widget("/FT/Btn/T(b)/V/On/AS/On/AP<</N<</On 6 0 R/Off 6 0 R>>>>", 70),
    ],
  });
  const copy = new PdfDocument();
  // This copy is made before any value is set, so the tick has to be drawn on copying too and not
  // just on saving. The box's own appearances are empty streams, so a tick can't come from them.
  document.pages.at(0).copyTo(copy, { drawAnnotations: true });
  firstField<PdfTextBoxField>(document).text = " ";
  const saved = reopen(document);
  expect(shownText(saved)).toContain("\u2714");
  expect(new RenderedFile(copy.saveSync()).text(0)).toContain("\u2714");
});

test("a field that only its appearance turns stays turned", () => {
  const fill = (entries: string, look: string) => {
    const document = openForm({
      objects: [
        `<</Type/Annot/Subtype/Widget/Rect[20 10 40 110]/FT/Tx/T(a)${entries}>>`,
        stream(`/Type/XObject/Subtype/Form/BBox[0 0 100 20]${look}`, ""),
      ],
    });
    firstField<PdfTextBoxField>(document).text = "Jane Doe";
    return new RenderedFile(reopen(document).saveSync()).render(0, 1, true);
  };
  const turned = fill("/MK<</R 90>>", "");
  // The matrix turns the old look by a quarter, just as /R 90 does. Once the look is replaced, the
  // turn must be carried over, or the text would run across a place that is only 20 wide.
  expect(difference(fill(oldLook, "/Matrix[0 1 -1 0 20 0]"), turned)).toBe(0);
  expect(difference(fill("", ""), turned)).toBeGreaterThan(0);
});

test.each([undefined, true])(
  "letters that no font has leave what the form asks for: %s",
  (asked) => {
    const value = "Thanks \u0928\u092e\u0938\u094d\u0924\u0947";
    const document = openForm({
      form: asked ? "/NeedAppearances true" : "",
      fields: [5, 7],
      objects: [
        widget(`/FT/Tx/T(a)/V(Old)${oldLook}`),
        old,
        widget(`/FT/Tx/T(b)/V(Other)${oldLook}`),
      ],
    });
    firstField<PdfTextBoxField>(document).text = value;
    const saved = reopen(document);
    const form = saved.helper.catalog.getDictionary("AcroForm");
    // With a value that can't be drawn, the form keeps its request if it had one and gets none if
    // it had none. The text itself must still be readable in the result.
    expect(form?.getBoolean("NeedAppearances")).toBe(asked);
    expect(shownText(saved)).toContain(value);
  },
);

test("letters that the field's own font lacks are drawn with the font that was given", () => {
  const letter = 0x416;
  const document = openForm({
    objects: [widget("/FT/Tx/T(a)"), widget("/FT/Tx/T(b)", 70)],
    fields: [5, 6],
  });
  // The mock counts its calls, so the test can tell when the font is read. Its map knows just the
  // space and the one letter.
  const readFont = vi.fn(() =>
    buildFont({
      glyphs: [box(0, 0, 0, 0), box(0, 0, 0, 0), box(0, 0, 900, 700)],
      widths: [500, 500, 1000],
      cmaps: [{ platform: 3, encoding: 1, map: segmentMap({ 32: 1, [letter]: 2 }) }],
    }),
  );
  document.fallbackFonts.use({ readFont });
  const fill = (text: string) => {
    for (const field of document.form.fields) (field as PdfTextBoxField).text = text;
    return reopen(document);
  };
  fill("Plain");
  // The field's own font has all of these letters, so the given font must not even be read.
  expect(readFont).not.toHaveBeenCalled();
  const saved = fill(String.fromCharCode(letter, letter));
  // Two fields need the font and one reading serves both.
  expect(readFont).toHaveBeenCalledOnce();
  // Collects the fonts in the resources of each field's first appearance, as plain values. If a
  // dictionary on the way is absent, the list is empty and the length check below fails.
  const fonts = Array.from(saved.form.fields, ({ widgets: [{ dictionary }] }) => {
    const look = dictionary.getDictionary("AP")?.getDictionary("N");
    return [...(look?.getDictionary("Resources")?.getDictionary("Font")?.entries() ?? [])].map(
      ([, font]) => plain(font),
    );
  });
  // Only the font that was needed is listed, and both fields have the same one.
  expect(fonts[0]).toHaveLength(1);
  expect(fonts[1]).toEqual(fonts[0]);
  expect(shownText(saved)).toMatch(/\u0416\u0416\s*\u0416\u0416/);
});

/**
 * Both states share the stream in object 6, since these tests look at the names of the states and
 * not at their pictures.
 */
const states = (on: string) => `/AP<</N<</${on} 6 0 R/Off 6 0 R>>>>`;

test("boxes of one value go together, and their states have appearances", () => {
  const document = openForm({
    widgets: [7, 8, 9, 10],
    objects: [
      "<</FT/Btn/T(a)/V/B/Kids[7 0 R 8 0 R 9 0 R 10 0 R]>>",
      old,
      widget(`/Parent 5 0 R/AS/Off${states("A#20a")}`),
      widget(`/Parent 5 0 R/AS/Off${states("A#20a")}`),
      widget(`/Parent 5 0 R/AS/B${states("B")}`),
      widget("/Parent 5 0 R"),
    ],
  });
  const read = (each: PdfDocument) =>
    firstField<PdfCheckBoxField>(each).items.map(({ dictionary }) => dictionary.getName("AS"));
  const field = firstField<PdfCheckBoxField>(document);
  // The first two boxes have the same state name, so ticking the second ticks the first as well
  // and turns the third off. The name is written with #20 for its space, and that form is kept in
  // /AS and /V.
  field.items[1].checked = true;
  let saved = reopen(document);
  expect(read(saved)).toEqual(["A#20a", "A#20a", "Off", "Off"]);
  expect(plain(saved.form.fields.at(0).getValue("V"))).toBe("/A#20a");
  // The last box comes without appearances, so it has no state name to switch to. It is given the
  // states Yes and Off.
  field.items[3].checked = true;
  saved = reopen(document);
  expect(read(saved)).toEqual(["Off", "Off", "Off", "Yes"]);
  const look = firstField(saved).widgets[3].dictionary.getDictionary("AP")?.getDictionary("N");
  expect(Array.from(look?.entries() ?? [], ([state]) => state)).toEqual(["Yes", "Off"]);
  field.items[3].checked = false;
  expect(read(reopen(document))).toEqual(["Off", "Off", "Off", "Off"]);
  // With no box ticked, the value is removed instead of being set to a name.
  expect(field.getValue("V")).toBeUndefined();
});

test("a radio button is a circle in the middle of its place", () => {
  const picture = (place: string) => {
    const document = openForm({
      objects: [
        `<</Type/Annot/Subtype/Widget/Rect[${place}]/FT/Btn/Ff 32768/T(a)/AS/A/MK<</BC[0]/BG[1 1 0]>>>>`,
      ],
    });
    firstField(document).flatten = true;
    return new RenderedFile(document.saveSync()).render(0, 2);
  };
  // Both places have their middle at 70, 50 and are 20 high. The first is 100 wide and the second
  // 20, so the pictures match if the circle takes its size from the shorter side and nothing is
  // painted outside it.
  expect(difference(picture("20 40 120 60"), picture("60 40 80 60"))).toBe(0);
});

test("a choice in a radio group turns all other buttons off", () => {
  const document = openForm({
    widgets: [7, 8, 9],
    objects: [
      "<</FT/Btn/Ff 32768/T(a)/V/B/Opt[(Ann)(Bob)(Cat)]/Kids[7 0 R 8 0 R 9 0 R]>>",
      old,
      widget(`/Parent 5 0 R/AS/A${states("A")}`),
      widget(`/Parent 5 0 R/AS/B${states("B")}`),
      widget("/Parent 5 0 R"),
    ],
  });
  const group = firstField<PdfRadioButtonListField>(document);
  // Sets the value, then reads the index and the states from the saved file. The same group is
  // used for all three choices, so each has to undo the one before.
  const choose = (value: string) => {
    group.selectedValue = value;
    const { selectedIndex, items } = firstField<PdfRadioButtonListField>(reopen(document));
    return [selectedIndex, ...items.map(({ dictionary }) => dictionary.getName("AS"))];
  };
  expect(choose("A")).toEqual([0, "A", "Off", "Off"]);
  // "Cat" is found among the option texts, while "A" above is the name of a state. The third
  // button has no state of its own and gets its index, 2, as the name.
  expect(choose("Cat")).toEqual([2, "Off", "Off", "2"]);
  // A value that fits no button clears the choice and doesn't throw.
  expect(choose("nobody")).toEqual([-1, "Off", "Off", "Off"]);
});

test("a choice is stored as its option is called, and shown as its text", () => {
  const document = openForm({
    fields: [5, 6],
    objects: [
      widget("/FT/Ch/Ff 131072/T(a)/I[0]/Opt[[(r)(Red)][(g)(Green)]]"),
      widget("/FT/Ch/Ff 2097152/T(b)/Opt[[(x)(Ex)](Why)(Zed)]", 70, 40),
    ],
  });
  const [combo, list] = document.form.fields as Iterable<PdfField> as [
    PdfComboBoxField,
    PdfListBoxField,
  ];
  combo.selectedValue = "Green";
  // The values are given out of order, and one by its export name instead of its text. They are
  // stored in the order of the options, with the indexes 0 and 2.
  list.selectedValues = ["Zed", "x"];
  // An unknown value throws, and the earlier choice stays, as the saved Green shows.
  expect(() => {
    combo.selectedValue = "Blue";
  }).toThrow("index");
  const saved = reopen(document);
  const entries = Array.from(saved.form.fields, (field) => [
    field.getValue("V"),
    field.getValue("I"),
  ]);
  expect(entries.map((each) => each.map(plain))).toEqual([
    ["(g)", [1]],
    [
      ["(x)", "(Zed)"],
      [0, 2],
    ],
  ]);
  expect(shownText(saved)).toMatch(/Green/);
});

test("letters stand in the middle of their cells", () => {
  // The flag 16777216 divides the field into as many cells as /MaxLen says: four on a width of
  // 100, so 25 each. The bottom edge also serves as the field's name.
  const comb = (entries: string, bottom: number) =>
    widget(`/FT/Tx/Ff 16777216/MaxLen 4/DA(/Cour 12 Tf)/T(${bottom})${entries}`, bottom);
  const document = openForm({ fields: [5, 6], objects: [comb("/Q 1", 20), comb("/Q 2", 60)] });
  for (const field of document.form.fields) (field as PdfTextBoxField).text = "HH";
  const picture = new RenderedFile(reopen(document).saveSync()).render(0, 1, true);
  // Finds the middle of the dark pixels in each cell, counted from the cell's left edge; an empty
  // cell gives 0. The top is counted from the upper edge of the picture: on a page 120 high, a
  // field from 20 to 40 starts at 80.
  const darkColumns = (top: number) =>
    Array.from({ length: 4 }, (_, cell) => {
      const letter = [];
      for (let x = 20 + 25 * cell; x < 45 + 25 * cell; x++) {
        for (let y = top; y < top + 20; y++) {
          // A pixel takes four bytes, and the first, its red part, is enough to tell black from
          // white.
          if (picture.pixels[4 * (y * picture.width + x)] < 128) letter.push(x - 20 - 25 * cell);
        }
      }
      return letter.length > 0 ? Math.round((Math.min(...letter) + Math.max(...letter)) / 2) : 0;
    });
  // 12 is the middle of columns 0 to 24. Centred, the two letters take the second and third cell;
  // aligned to the right, the last two.
  expect([darkColumns(80), darkColumns(40)]).toEqual([
    [0, 12, 12, 0],
    [0, 0, 12, 12],
  ]);
});

test("a field of more cells than anyone could see is drawn as a line", () => {
  // 9999 cells would each be a tiny fraction of a point wide. The whole value is then written as
  // one string, which is why "(Jane)" can be found in the stream.
  const document = openForm({ objects: [widget("/FT/Tx/Ff 16777216/MaxLen 9999/MK<</BC[0]>>")] });
  const field = firstField<PdfTextBoxField>(document);
  field.text = "Jane";
  document.saveSync();
  // Saving puts the new appearance into the open document itself, so there is no need to load the
  // file again.
  const [{ dictionary }] = field.widgets;
  expect(plain(dictionary.getDictionary("AP")?.resolve("N"))).toContain("(Jane)");
});

test("a choice further down in a list is in view", () => {
  const options = Array.from({ length: 40 }, (_, index) => `(Option ${index})`).join("");
  const openList = (entries: string) =>
    openForm({ objects: [widget(`/FT/Ch/T(a)/Opt[${options}]${entries}`, 40, 48)] });
  expect(shownText(openList("/V(Option 30)"))).toContain("Option 30");
  // At the end of the list, the view is filled from the last option upwards, so three whole lines
  // fit into the height of 48.
  expect(shownText(openList("/V(Option 39)"))).toBe("Option 37\r\nOption 38\r\nOption 39");
  const document = openList("");
  const list = firstField<PdfListBoxField>(document);
  // One document goes through all three choices, so the view has to move down and back up from
  // where the choice before left it. Only the reopened copy is flattened.
  for (const index of [30, 31, 2]) {
    list.selectedIndexes = [index];
    // The last one that is drawn is seen in part.
    expect(shownText(reopen(document))).toContain(`Option ${index}\r\nOption`);
  }
});

test("a read-only field keeps its value", () => {
  const document = openForm({ objects: [widget("/FT/Tx/T(a)/Ff 1/V(kept)")] });
  const before = document.saveSync();
  firstField<PdfTextBoxField>(document).text = "lost";
  // The new value is ignored without an error, and the file stays the same to the byte.
  expect(document.saveSync()).toEqual(before);
});

test("a button's new caption is drawn", () => {
  const document = openForm({
    objects: [widget(`/FT/Btn/Ff 65536/T(a)/MK<</CA(Old)>>${oldLook}`), old],
  });
  firstField<PdfButtonField>(document).text = "Send";
  expect(shownText(reopen(document))).toBe("Send");
});

test("flattened fields become content of their page, others stay", () => {
  // The page is turned and cropped, so fields that ignored either would land in another place. The
  // group's list of kids also contains a null, and the last two fields are not shown on screen:
  // one is hidden, the other only printed.
  const file: FormFile = {
    page: "/CropBox[10 20 180 110]/Rotate 90",
    fields: [5, 8, 9, 10],
    widgets: [7, 8, 9, 10],
    objects: [
      "<</T(group)/Kids[7 0 R null]>>",
      old,
      widget(`/Parent 5 0 R/T(a)/FT/Tx/V(Jane)/MK<</R 90/BC[0]>>`),
      widget(`/FT/Tx/T(b)${oldLook}`, 70, 30),
      widget("/FT/Tx/T(hidden)/F 2"),
      widget("/FT/Tx/T(printed only)/F 36"),
    ],
  };
  const filled = openForm(file);
  firstField<PdfTextBoxField>(filled).text = "Jane";
  const document = reopen(filled);
  // Taken with the fields still in place, to compare with the flattened page rendered without
  // them.
  const picture = new RenderedFile(document.saveSync()).render(0, 2, true);
  for (const field of document.form.fields) field.flatten = true;
  const saved = reopen(document, false);
  // Fields that aren't shown can't become content, so they remain fields. The group has lost its
  // only widget and disappears as well.
  expect(Array.from(saved.form.fields, ({ name }) => name)).toEqual(["hidden", "printed only"]);
  expect(saved.pages.at(0).element.getArray("Annots")?.count).toBe(2);
  expect(saved.helper.catalog.getDictionary("AcroForm")?.getArray("Fields")?.count).toBe(2);
  expect(difference(picture, new RenderedFile(saved.saveSync()).render(0, 2))).toBe(0);
});

test("a field that several pages show becomes content of each", () => {
  // Both pages and the form refer to the same array, object 5. Taking the widget out for one page
  // therefore affects the other, which must still get its content.
  const page = "<</Type/Page/Parent 2 0 R/Annots 5 0 R>>";
  const inputBytes = buildFile([
    "<</Type/Catalog/Pages 2 0 R/AcroForm<</Fields 5 0 R>>>>",
    "<</Type/Pages/Kids[3 0 R 4 0 R]/Count 2/MediaBox[0 0 200 120]>>",
    page,
    page,
    "[6 0 R]",
    widget("/FT/Tx/T(a)/V(Jane)"),
  ]);
  const document = new PdfDocument({ inputBytes });
  firstField(document).flatten = true;
  const rendered = new RenderedFile(reopen(document).saveSync());
  expect([rendered.text(0), rendered.text(1)]).toEqual(["Jane", "Jane"]);
});

test("a field that doesn't list its widgets is filled in and flattened like others", () => {
  const document = openForm({
    widgets: [7, 8],
    objects: [
      "<</FT/Tx/T(a)/V(old)>>",
      old,
      widget("/Parent 5 0 R"),
      widget("/Parent 5 0 R/V(older)", 70),
    ],
  });
  // Object 5 has no /Kids, so its widgets can only be found through their /Parent. One of them
  // carries an older value, which must not show through.
  firstField<PdfTextBoxField>(document).text = "Jane";
  const filled = reopen(document);
  expect(firstField(filled).nodes[0].dictionary.getString("V")?.value).toBe("Jane");
  expect(shownText(filled).match(/Jane/g)).toHaveLength(2);
  // Reading the text above has marked the fields for flattening, so this save removes them.
  expect(reopen(filled).form.fields.count).toBe(0);
});

test("nodes below each other without end are no matter for flattening", () => {
  const depth = 20_000;
  // Each node is the parent of the next: object 5 leads to 6, and the last, 20004, to the widget
  // 20005. A search that called itself once for each level could run out of stack.
  const nodes = Array.from({ length: depth }, (_, index) => `<</Kids[${index + 6} 0 R]>>`);
  const document = openForm({
    widgets: [depth + 5],
    objects: [...nodes, widget(`/FT/Tx/T(a)/V(Jane)/Parent ${depth + 4} 0 R`)],
  });
  expect(shownText(document)).toBe("Jane");
});

test("a choice that is taken back doesn't return from the node above", () => {
  const document = openForm({
    widgets: [7],
    objects: [
      "<</FT/Btn/Ff 32768/T(a)/V/On/Kids[8 0 R]>>",
      old,
      widget(`/Parent 8 0 R/AS/On${states("On")}`),
      "<</T(b)/Parent 5 0 R/Kids[7 0 R]>>",
    ],
  });
  // The value stands in object 5, and the field below it inherits it. Removing it from the lower
  // node alone would let the inherited one come back, and the button would be on again after
  // loading.
  const field = firstField<PdfRadioButtonListField>(document);
  expect(field.selectedIndex).toBe(0);
  field.selectedIndex = -1;
  expect(firstField<PdfRadioButtonListField>(reopen(document)).selectedIndex).toBe(-1);
});
