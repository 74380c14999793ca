/*
 * Builds small form files as raw PDF objects, opens them and checks what the form makes of them:
 * which nodes become fields, what fields may share, and which values, choices, fonts and captions
 * they report. The objects that a test lists are numbered from 5 on, which is why the first one is
 * "5 0 R" wherever another refers to it. Most tests go through `openForm`; those that compare
 * kinds and widget counts go through `listFields`. The forms are built afresh for each check, so
 * no state passes from one test to the next.
 */
import { describe, expect, onTestFinished, test, vi } from "vitest";
import { stream } from "../../../../tools/testing/build-file.ts";
import { buildForm, type FormFile, widget } from "../../../../tools/testing/build-form.ts";
import { PdfDocument } from "../../src/document/pdf-document.ts";
import { PdfStandardFont } from "../../src/fonts/standard-font.ts";
import type { PdfCheckBoxField } from "../../src/forms/pdf-check-box-field.ts";
import type { PdfField } from "../../src/forms/pdf-field.ts";
import type { PdfComboBoxField, PdfListBoxField } from "../../src/forms/pdf-list-field.ts";
import type { PdfRadioButtonListField } from "../../src/forms/pdf-radio-button-list-field.ts";
import type { PdfTextBoxField } from "../../src/forms/pdf-text-box-field.ts";
import { firstField, openForm } from "./open-form.ts";

/** Each field's kind and name, and in how many places it shows. */
function listFields(file: FormFile): string[] {
  // The pattern cuts both ends off the class name, so PdfRadioButtonListField becomes
  // "RadioButtonList". A field without a name leaves its place empty, hence the two spaces in an
  // expected "TextBox  1".
  return Array.from(openForm(file).form.fields, (field) => {
    const kind = field.constructor.name.replace(/^Pdf|Field$/g, "");
    return `${kind} ${field.name} ${field.widgets.length}`;
  });
}

/**
 * The key is the test's title. The expected lines stand in the order in which the form lists its
 * fields, so a change of order fails as well as a wrong count.
 */
const trees: Record<string, [expected: string[], file: FormFile]> = {
  "kids without a name are one field's widgets, at any depth": [
    ["TextBox a 3"],
    {
      objects: [
        "<</FT/Tx/T(a)/Kids[6 0 R 7 0 R]>>",
        widget("/Parent 5 0 R"),
        "<</Parent 5 0 R/Kids[8 0 R 9 0 R]>>",
        widget("/Parent 7 0 R"),
        widget("/Parent 7 0 R"),
      ],
    },
  ],
  "kids with names are fields of their own, also of a parent that has their type": [
    ["TextBox name.first 1", "TextBox name.last 1"],
    {
      objects: [
        "<</FT/Tx/T(name)/Kids[6 0 R 7 0 R]>>",
        widget("/Parent 5 0 R/T(first)"),
        widget("/T(last)"),
      ],
    },
  ],
  "a radio group's buttons may have names": [
    ["RadioButtonList size 2"],
    {
      objects: [
        "<</FT/Btn/Ff 32768/T(size)/Kids[6 0 R 7 0 R]>>",
        widget("/Parent 5 0 R/T(S)"),
        widget("/Parent 5 0 R/T(M)"),
      ],
    },
  ],
  "fields of one name and kind are one; those without a name have nothing in common": [
    ["TextBox a 2", "CheckBox a 1", "TextBox  1", "TextBox  1"],
    {
      fields: [5, 6, 7, 8, 9],
      objects: [
        widget("/FT/Tx/T(a)"),
        widget("/FT/Btn/T(a)"),
        widget("/FT/Tx/T(a)"),
        widget("/FT/Tx"),
        widget("/FT/Tx"),
      ],
    },
  ],
  "a field that is listed twice, and once more below its parent, counts once": [
    ["TextBox a 1"],
    {
      fields: [6, 6, 5],
      objects: ["<</T(a)/FT/Tx/Kids[6 0 R]>>", widget("/Parent 5 0 R")],
    },
  ],
  "kids and parents that lead back into themselves": [
    ["TextBox a.b 1"],
    {
      objects: [
        "<</T(a)/Parent 6 0 R/Kids[5 0 R 6 0 R 7 0 R]>>",
        "<</Parent 5 0 R/Kids[5 0 R 6 0 R]>>",
        widget("/Parent 5 0 R/T(b)/FT/Tx"),
      ],
    },
  ],
  "widgets that only their page knows": [
    ["CheckBox b.c 1"],
    {
      fields: [],
      widgets: [5],
      objects: [widget("/Parent 6 0 R/T(c)/FT/Btn"), "<</T(b)>>"],
    },
  ],
  "a field that its widgets name, but which doesn't list them": [
    ["RadioButtonList size 2"],
    {
      widgets: [6, 7],
      objects: ["<</FT/Btn/Ff 32768/T(size)>>", widget("/Parent 5 0 R"), widget("/Parent 5 0 R")],
    },
  ],
  "entries that are no fields": [
    ["ListBox list 1"],
    { fields: [5, 6, 7, 99], objects: [widget("/FT/Ch/T(list)"), "(text)", widget("/FT/Odd")] },
  ],
};

test.each(Object.entries(trees))("%s", (_, [expected, file]) => {
  expect(listFields(file)).toEqual(expected);
});

// Each of the 40 nodes names the next one 20 times, so a reader that followed every reference
// would walk 20 to the power of 40 paths. It has to remember the nodes it has been to.
test("nodes that share their kids many times over are read in no time", () => {
  // Node n points up to n - 1 and down to n + 1. The levels take the numbers 5 to 44, so the last
  // one's kids are object 45, the widget added at the end. It is the one node with a name, so the
  // full name is just "end".
  const level = (n: number) => `<</Parent ${n - 1} 0 R/Kids[${`${n + 1} 0 R `.repeat(20)}]>>`;
  const objects = Array.from({ length: 40 }, (_, index) => level(index + 5));
  expect(listFields({ objects: [...objects, widget("/T(end)/FT/Tx")] })).toEqual(["TextBox end 1"]);
});

describe("what fields share", () => {
  // The shared object comes first and is number 5, so the fields start at 6. `entries` refers to
  // it by "5 0 R".
  const openFields = (count: number, shared: string, entries: string) => {
    const fields = Array.from({ length: count }, (_, index) => index + 6);
    const objects = fields.map((n) => widget(`/T(${n})${entries}`));
    return openForm({ fields, objects: [shared, ...objects] }).form;
  };

  test("is one list of options, however long", () => {
    // A Set tells arrays apart by identity, so a size of 1 means that all 1000 fields hand out the
    // very same array. Lists of their own would come to ten million texts.
    const { fields } = openFields(1000, `[${"(a)".repeat(10_000)}]`, "/FT/Ch/Opt 5 0 R");
    const lists = Array.from(fields, (field) => (field as PdfListBoxField).itemTexts);
    expect([lists.length, new Set(lists).size, lists[0].length]).toEqual([1000, 1, 10_000]);
  });

  test("is no long text for any number of them", () => {
    // The text has 5 x 80,000 = 400,000 characters. Ten fields with it make 4 million, which is
    // accepted; 500 would make 200 million, which is refused with an error.
    const text = `(${"text ".repeat(80_000)})`;
    expect(openFields(10, text, "/FT/Tx/V 5 0 R").fields.count).toBe(10);
    expect(() => openFields(500, text, "/FT/Tx/V 5 0 R").fields).toThrow(
      "The document shares too much.",
    );
  });
});

// Looks that name all earlier ones double the paths each time: the first has one, the second two,
// the fortieth 2 to the power of 39. Following each path anew would never end in practice.
test("a form opens whose appearances each name all those made before", () => {
  const fields = Array.from({ length: 40 }, (_, index) => index + 5);
  // The fields are objects 5 to 44 and their looks 45 to 84, so the look of field n is object n +
  // 40. The order in which `objects` is put together below must keep to this.
  const looks = fields.map((_, index) => {
    const earlier = fields.slice(0, index).map((n) => `/X${n} ${n + 40} 0 R`);
    return stream(`/Subtype/Form/Resources<</XObject<<${earlier.join("")}>>>>`, "");
  });
  const objects = fields.map((n) => widget(`/FT/Tx/T(${n})/AP<</N ${n + 40} 0 R>>`));
  expect(openForm({ fields, objects: [...objects, ...looks] }).form.fields.count).toBe(40);
});

test("reading a form alters nothing in the document", () => {
  // Whole files get the time at which they were made.
  vi.useFakeTimers({ toFake: ["Date"] });
  // Runs also when an expectation fails, so the fake clock can't leak into later tests.
  onTestFinished(() => void vi.useRealTimers());
  const file = buildForm({
    form: "/NeedAppearances true/XFA(x)",
    objects: ["<</FT/Tx/T(a)/V(text)/Kids[6 0 R]>>", widget("/DA(/Helv 0 Tf)")],
  });
  // Every call opens the same bytes anew, so two results can differ only by the reading in
  // between. `void` drops the values: what matters is that the getters run, since they might fill
  // in or repair entries on the way.
  const save = (isRead: boolean, isUpdate: boolean) => {
    const document = new PdfDocument({ inputBytes: file });
    document.fileStructure.incrementalUpdate = isUpdate;
    if (isRead) for (const field of document.form.fields) void [field.bounds, field.readOnly];
    return document.saveSync();
  };
  // The comparison is byte by byte, once for a save that appends to the file and once for one that
  // writes it whole.
  for (const isUpdate of [true, false]) expect(save(true, isUpdate)).toEqual(save(false, isUpdate));
});

test("a field lies where its page shows it, whatever box the page has", () => {
  const document = openForm({
    page: "/CropBox[10 20 150 100]/Rotate 90",
    objects: [widget("/FT/Tx/T(a)")],
  });
  const { bounds, page } = document.form.fields.at(0);
  // `toBe` asks for the same page object, not for one that looks alike.
  expect(page).toBe(document.pages.at(0));
  expect(bounds).toMatchObject({ x: 10, y: 40, width: 100, height: 20 });
});

/**
 * The first look has the state "A" for on, the second "B b", as #20 in a PDF name is a space.
 */
const boxes = ["/AP<</N<</A 9 0 R/Off 9 0 R>>>>", "/AP<</N<</Off 9 0 R/B#20b 9 0 R>>>>"];

test("a check box is on when its widget says so, else when its value does", () => {
  const isChecked = (entries: string) =>
    firstField<PdfCheckBoxField>(openForm({ objects: [widget(`/FT/Btn/T(a)${entries}`)] }))
      .isChecked;
  // The state in /AS comes first: with /V/A and /AS/Off the box is off. Without /AS the value
  // decides, and in a box without appearances any name but Off counts as on.
  expect(isChecked(`${boxes[0]}/AS/A`)).toBe(true);
  expect(isChecked(`${boxes[0]}/V/A`)).toBe(true);
  expect(isChecked(`${boxes[0]}/V/A/AS/Off`)).toBe(false);
  expect(isChecked("/V/Any")).toBe(true);
  expect(isChecked("/V/Off")).toBe(false);
});

test("the button that a radio group's value names is the chosen one", () => {
  const choose = (group: string, states = ["/A", "/B#20b"]) => {
    const buttons = boxes.map((look, index) => widget(`/Parent 5 0 R${look}/AS${states[index]}`));
    // The text among the kids is skipped and takes no index, so object 6 is button 0 and object 7
    // is button 1.
    const kids = "/Kids[(no button) 6 0 R 7 0 R]";
    const document = openForm({
      objects: [`<</FT/Btn/Ff 32768/T(a)${kids}${group}>>`, ...buttons],
    });
    const { selectedIndex, selectedValue } = firstField<PdfRadioButtonListField>(document);
    return [selectedIndex, selectedValue];
  };
  // By default both buttons claim to be on in /AS, so these results can come only from the group's
  // value. With /V/Off none is chosen, in spite of both claims.
  expect(choose("/V/B#20b")).toEqual([1, "B b"]);
  expect(choose("/V/A")).toEqual([0, "A"]);
  expect(choose("/V/Off")).toEqual([-1, ""]);
  // Without a value in the group, the button whose own state is on is the chosen one.
  expect(choose("", ["/Off", "/B#20b"])).toEqual([1, "B b"]);
  // The value is the second text in /Opt, which leads to the second button. The selected value is
  // still that button's state name, not the text.
  expect(choose("/V(second)/Opt[(first)(second)]")).toEqual([1, "B b"]);
});

test("a combo or list box has chosen what its value names, by option value and by text", () => {
  // The first two options have a value and a text of their own; the last two are equal, so that a
  // name alone can't tell them apart.
  const options = "/Opt[[(r)(Red)] [(g)(Green)] (Blue) (Blue)]";
  const choose = (entries: string, flags = 0) =>
    openForm({ objects: [widget(`/FT/Ch/T(a)/Ff ${flags}${options}${entries}`)] });
  // Bit 17 of the flags, 131072, makes a choice field a combo box; without it the same entries
  // give a list box.
  const combo = (entries: string) =>
    firstField<PdfComboBoxField>(choose(entries, 1 << 17)).selectedIndex;
  // The value goes before the index in /I: "Green" gives 1 although /I says 0. The index decides
  // between equal options, as with "Blue" at 2 and 3, and stands alone if there is no value. A
  // value that no option has gives -1, whatever /I says.
  expect(combo("/V(g)")).toBe(1);
  expect(combo("/V(Green)/I[0]")).toBe(1);
  expect(combo("/V(Blue)/I[3]")).toBe(3);
  expect(combo("/I[0]")).toBe(0);
  expect(combo("/V(other)/I[0]")).toBe(-1);
  const list = firstField<PdfListBoxField>(choose("/V[(Blue)(r)]"));
  // Without /I, "Blue" selects both of its options. The indexes come in rising order, the values
  // in the order of the file.
  expect(list.selectedIndexes).toEqual([0, 2, 3]);
  expect(list.selectedValues).toEqual(["Blue", "r"]);
});

test("a text stands in a string or a stream, of the field or of a node above it", () => {
  const text = (entries: string) => {
    const objects = [widget(`/FT/Tx/T(a)${entries}`), "<</V(above)>>"];
    // The length counts bytes: the two escapes are the UTF-8 form of one letter, so "Grün" takes
    // five.
    const long = "<</Length 5>>stream\nGr\xc3\xbcn\nendstream";
    return firstField<PdfTextBoxField>(openForm({ objects: [...objects, long] })).text;
  };
  // The bytes FEFF mark UTF-16, and 0416 is the letter. The stream below has no mark and is read
  // as UTF-8. A number is no text and gives an empty one.
  expect(text("/V<FEFF0416>")).toBe("Ж");
  expect(text("/V 7 0 R")).toBe("Grün");
  expect(text("/V 12")).toBe("");
});

test("a field tells of its font and of what stands on it", () => {
  const caption = "/MK<</CA(H)>>";
  const document = openForm({
    form: "/DA(/TiBo 9 Tf)",
    fields: [5, 6, 7, 8],
    objects: [
      widget("/FT/Tx/T(a)"),
      widget("/FT/Tx/T(b)/DA(/Cour 0 Tf)"),
      widget(`/FT/Btn/T(c)/AS/On#21${caption}`),
      widget("/FT/Btn/Ff 32768/T(d)"),
    ],
  });
  // The cast only informs the compiler; the order must match `fields` above.
  const [first, second, box, group] = document.form.fields as Iterable<PdfField> as [
    PdfField,
    PdfField,
    PdfCheckBoxField,
    PdfRadioButtonListField,
  ];
  // The first field has no /DA of its own and takes the form's: Times bold at 9 points. Widths are
  // compared, as they differ with typeface, style and size.
  expect(first.font.measureString("Wide")).toEqual(
    new PdfStandardFont("timesRoman", 9, { style: "bold" }).measureString("Wide"),
  );
  // A size of 0 in /DA leaves the size open; here it is measured as 12.
  expect(second.font.measureString("ii")).toEqual(
    new PdfStandardFont("courier", 12).measureString("ii"),
  );
  const [{ caption: text, appearanceState }] = box.widgets;
  // The caption "H" is a star in the ZapfDingbats font, which gives the box its style. The radio
  // group has no caption and falls back to a circle.
  expect([text, appearanceState, box.style, group.style]).toEqual(["H", "On!", "star", "circle"]);
});
