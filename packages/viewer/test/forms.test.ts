/*
 * Builds a two-page PDF with form fields in memory, loads it into a form, fills fields in and
 * checks what a saved file then holds. Before each test, a new history and form are made, with
 * plain objects in place of the worker and the viewer plugin. Filling in a field records a step in
 * that history, and saving applies the form's current changes to a newly opened copy of the file,
 * so undoing shows in the next save.
 */
import { PdfDocument } from "@paperlon/engine";
import { beforeEach, expect, test } from "vitest";
import { buildFile } from "../../../tools/testing/build-file.ts";
import type { DocumentWorker } from "../src/document/document-worker.ts";
import type { PdfViewerPlugin } from "../src/document/pdf-viewer-plugin.ts";
import { DocumentForm } from "../src/forms/document-form.ts";
import { fillForm } from "../src/forms/fill-form.ts";
import {
  type PdfButtonFormField,
  type PdfChoiceFormField,
  type PdfFormField,
  PdfTextFormField,
} from "../src/forms/form-fields.ts";
import { readFields } from "../src/forms/read-fields.ts";
import { ChangeTracker } from "../src/history.ts";
import { readValues } from "./form-values.ts";

/**
 * Both states draw the same empty object 5; only their names tell them apart.
 */
const states = (on: string) => `/AP<</N<</${on} 5 0 R/Off 5 0 R>>>>`;

/** The objects from 6 on. */
const widgets = [
  "/FT/Tx/T(name)/V(Ada)/MaxLen 5/TU(Your name)",
  // The same field, on the other page.
  "/FT/Tx/T(name)/V(stale)",
  "/FT/Tx/T(fixed)/V(old)/Ff 1",
  "/FT/Tx/T(away)/F 2",
  `/FT/Btn/T(agree)/AS/Off${states("Yes")}`,
  `/Parent 15 0 R/AS/Off${states("a")}`,
  `/Parent 15 0 R/AS/Off${states("b")}`,
  "/FT/Ch/T(colour)/Ff 131072/Opt[[(r1)(Red)][(g)(Green)][(r2)(Red)]]",
  "/FT/Ch/T(days)/Ff 2097152/Opt[(Mon)(Tue)(Wed)]/V(Tue)",
];
/**
 * These are object numbers, not indexes: 7 is the second widget of `name`, 12 the radio button
 * `b`.
 */
const onSecondPage = [7, 12];

const reference = (number: number) => `${number} 0 R`;
const numbers = widgets.map((_, index) => index + 6);
const listPage = (isSecond: boolean) =>
  numbers.filter((number) => onSecondPage.includes(number) === isSecond).map(reference);

/**
 * Objects are numbered by their place here, from 1. The nine widgets take 6 to 14, which makes the
 * radio group 15, the parent that its buttons name, so adding a widget moves that number.
 */
const file = buildFile([
  "<</Type/Catalog/Pages 2 0 R/AcroForm<</Fields[]>>>>",
  "<</Type/Pages/Kids[3 0 R 4 0 R]/Count 2/MediaBox[0 0 100 100]>>",
  // A place in the list that is nothing counts all the same.
  `<</Type/Page/Parent 2 0 R/Annots[null ${listPage(false).join(" ")}]>>`,
  `<</Type/Page/Parent 2 0 R/Annots[${listPage(true).join(" ")}]>>`,
  "<</Subtype/Form/BBox[0 0 9 9]/Length 0>>stream\n\nendstream",
  ...widgets.map((entries) => `<</Type/Annot/Subtype/Widget/Rect[10 10 90 30]${entries}>>`),
  "<</FT/Btn/T(choice)/Ff 32768/Kids[11 0 R 12 0 R]>>",
]);

let history: ChangeTracker;
let form: DocumentForm;
let hidden: Map<number, readonly number[]>;

beforeEach(async () => {
  const held = new PdfDocument({ inputBytes: file });
  // The clone acts like a worker's message: the form shares no object with `held`, and a function
  // among the fields would throw.
  const worker = { call: async () => structuredClone(readFields(held)) };
  history = new ChangeTracker();
  hidden = new Map();
  form = new DocumentForm(
    history,
    { ask: (question: (worker: unknown) => unknown) => question(worker) } as DocumentWorker,
    {
      hideAnnotations: (_: object, page: number, places: readonly number[]) => {
        hidden.set(page, places);
      },
    } as PdfViewerPlugin,
  );
  // Listens before loading, so that the form's first notice can't be missed.
  await new Promise<void>((resolve) => {
    form.addListener(resolve);
    form.load();
  });
});

/**
 * Takes the first widget with the label. The cast is unchecked, so the caller's type has to fit,
 * and an unknown label throws.
 */
const field = <Field extends PdfFormField>(label: string) =>
  form.order.find((widget) => widget.field.facts.label === label)!.field as Field;

/** The form's values in a file that was saved with what was filled in. */
function save(): Record<string, unknown> {
  const document = new PdfDocument({ inputBytes: file });
  fillForm(document, structuredClone(form.changes));
  return readValues(document.saveSync());
}

/**
 * `name` is read from object 6, not from the `stale` of object 7, and -1 means that no button of
 * the group is on.
 */
const unchanged = {
  name: "Ada",
  fixed: "old",
  away: "",
  agree: false,
  choice: -1,
  colour: "",
  days: ["Tue"],
};

test.each([
  {
    what: "a text, as far as the field takes it",
    // The last argument says which of the field's widgets was used, counted from 0.
    fill: () => field<PdfTextFormField>("Your name").setText("Grace Hopper", 0),
    saved: { name: "Grace" },
  },
  {
    what: "a check box",
    fill: () => field<PdfButtonFormField>("agree").press(0),
    saved: { agree: true },
  },
  {
    what: "a radio button on another page than the group's first",
    fill: () => field<PdfButtonFormField>("choice").press(1),
    saved: { choice: 1 },
  },
  {
    what: "the second of two options that read the same",
    // Options are picked by index: 0 and 2 both read "Red", but only 2 saves `r2`.
    fill: () => field<PdfChoiceFormField>("colour").select([2], 0),
    saved: { colour: "r2" },
  },
  {
    what: "several options",
    fill: () => field<PdfChoiceFormField>("days").select([0, 2], 0),
    saved: { days: ["Mon", "Wed"] },
  },
  {
    what: "none of several options",
    fill: () => field<PdfChoiceFormField>("days").select([], 0),
    saved: { days: [] },
  },
])("saves $what, and takes it back in one step", ({ fill, saved }) => {
  expect(save()).toEqual(unchanged);
  fill();
  expect(save()).toEqual({ ...unchanged, ...saved });
  history.undo();
  expect(history.canUndo).toBe(false);
  expect(save()).toEqual(unchanged);
  history.redo();
  expect(save()).toEqual({ ...unchanged, ...saved });
});

// What is typed in is cut, not the text around it. From "Ada" to "Amelda", "A" and "da" stay and
// leave room for two letters of "mel", which gives "Ameda". A text already over the limit may
// shrink but not grow, and `\r` matches a typed `\n` as the same line break.
test.each([
  { before: "Grace", typed: "Gramce", kept: "Grace" },
  { before: "Ada", typed: "Amelda", kept: "Ameda" },
  { before: "Grace Hopper", typed: "Grace M Hopper", kept: "Grace Hopper" },
  { before: "Grace Hopper", typed: "Grace Hoppe", kept: "Grace Hoppe" },
  { before: "Grace Hopper", typed: "Ada Lovelace", kept: "Ada L" },
  { before: "A\rda", typed: "Amy\nda", kept: "Am\nda" },
])("has $kept of $typed where $before was and five letters fit", ({ before, typed, kept }) => {
  const { facts } = field<PdfTextFormField>("Your name");
  const name = new PdfTextFormField({ ...facts, text: before, isMultiline: true }, history);
  name.setText(typed, 0);
  expect(name.getValue()).toBe(kept);
});

test("leads back to where a field was filled in, of all the places that it has", () => {
  const pages: number[] = [];
  history.onReplay = ({ pageNumber }) => pages.push(pageNumber);
  field<PdfTextFormField>("Your name").setText("Bob", 1);
  field<PdfButtonFormField>("choice").press(1);
  field<PdfTextFormField>("Your name").setText("Eve", 0);
  // The string has three letters, so this undoes three times, latest first: "Eve" on page 1, then
  // the button and "Bob" on page 2.
  for (const _ of "all") history.undo();
  expect(pages).toEqual([1, 2, 2]);
});

test("shows each field on its own pages, in place of what the renderer paints there", () => {
  const labels = (page: number) => form.widgetsOn(page).map((each) => each.field.facts.label);
  expect(labels(1)).toEqual(["Your name", "fixed", "agree", "choice", "colour", "days"]);
  expect(labels(2)).toEqual(["Your name", "choice"]);
  expect(form.widgetsOn(2)[0].field).toBe(form.widgetsOn(1)[0].field);
  // Places count from 0 through `Annots`, the `null` included. Place 3 on page 1 is `away`, which
  // its flag hides, so it is left out.
  expect([...hidden]).toEqual([
    [1, [1, 2, 4, 5, 6, 7]],
    [2, [0, 1]],
  ]);
});

test("leaves to the renderer what can't be changed and has a look of its own", () => {
  const read = (formEntries: string) => {
    const look = "/AP<</N 5 0 R>>";
    const kinds = [`/T(stamp)/Ff 1${look}`, "/T(plain)/Ff 1", `/T(open)${look}`];
    const fields = kinds.map(
      (entries) => `<</Type/Annot/Subtype/Widget/FT/Tx/Rect[1 1 9 9]${entries}>>`,
    );
    // The looks refer to `5 0 R`, so the first field has to stand before that object, and the
    // others become 6 and 7.
    const inputBytes = buildFile([
      `<</Type/Catalog/Pages 2 0 R/AcroForm<</Fields[]${formEntries}>>>>`,
      "<</Type/Pages/Kids[3 0 R]/Count 1/MediaBox[0 0 100 100]>>",
      "<</Type/Page/Parent 2 0 R/Annots[4 0 R 6 0 R 7 0 R]>>",
      fields[0],
      "<</Subtype/Form/BBox[0 0 9 9]/Length 0>>stream\n\nendstream",
      ...fields.slice(1),
    ]);
    const shown = readFields(new PdfDocument({ inputBytes })).filter(
      ({ widgets }) => widgets[0].pageNumber > 0,
    );
    return shown.map(({ label }) => label);
  };
  expect(read("")).toEqual(["plain", "open"]);
  // With `NeedAppearances` set, the file's own look no longer keeps the read-only `stamp` with the
  // renderer.
  expect(read("/NeedAppearances true")).toEqual(["stamp", "plain", "open"]);
});

test("keeps what may not change", () => {
  const fixed = form.widgetsOn(1)[1].field as PdfTextFormField;
  fixed.setText("new", 0);
  field<PdfTextFormField>("Your name").setText("Ada", 0);
  const choice = field<PdfButtonFormField>("choice");
  // The second press neither turns the button off nor adds a step. As the read-only field and the
  // unchanged "Ada" add none either, one undo empties the history.
  choice.press(0);
  choice.press(0);
  expect(choice.getValue()).toEqual([true, false]);
  history.undo();
  expect(history.canUndo).toBe(false);
  expect(form.changes).toEqual([]);
});
