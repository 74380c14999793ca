/*
 * Checks that annotations and form fields drawn into the content of a copied page look as they did
 * on the source page. Small PDF files are put together from text, copied with drawAnnotations and
 * rendered, and the pictures are compared pixel by pixel. The source is rendered with its
 * annotations and the copy without, so whatever shows in the copy has become page content. Further
 * tests cover annotations that must leave no trace, remarks that stay readable as annotations,
 * letters that fonts lack, and the size of the copied file.
 */
import { expect, test } from "vitest";
import { buildFile, stream } from "../../../../tools/testing/build-file.ts";
import { findFaults } from "../../../../tools/testing/qpdf.ts";
import { difference, RenderedFile } from "../../../../tools/testing/renderer.ts";
import { latin1Bytes, latin1Text } from "../../src/bytes.ts";
import { PdfDocument } from "../../src/document/pdf-document.ts";
import { PdfRectangle } from "../../src/geometry.ts";
import type { PdfDictionary } from "../../src/primitives/index.ts";

// Forms that look different in every corner.
const corners = "1 0 0 rg 0 0 20 10 re f 0 0 1 rg 15 5 5 5 re f";
/**
 * The yellow is multiplied with what lies below it, at an opacity of .8, so a wrong backdrop or a
 * lost graphics state changes the picture.
 */
const mixing = "/M gs 1 1 0 rg 0 0 20 10 re f";
const form = (entries: string, content: string) =>
  stream(`/Type/XObject/Subtype/Form/BBox[0 0 20 10]${entries}`, content);
const mixingResources = "/Resources<</ExtGState<</M<</BM/Multiply/ca .8>>>>>>";

/**
 * Objects are numbered from 1 in this order, which the references rely on: 5 to 9 are the forms,
 * 10 and 11 the layers, 12 the font. The two empty slots are the page and its content, 3 and 4,
 * which makeFile fills; the annotation follows as 13. An entry added in the middle would shift all
 * numbers after it.
 */
const fixed = [
  "<</Type/Catalog/Pages 2 0 R/OCProperties<</OCGs[10 0 R 11 0 R]/D<</OFF[10 0 R]>>>>" +
    "/AcroForm<</Fields[13 0 R]/DR<</Font<</Helv 12 0 R>>>>/DA(/Helv 0 Tf 0 0 1 rg)>>>>",
  "<</Type/Pages/Kids[3 0 R]/Count 1/MediaBox[0 0 200 120]>>",
  "",
  "",
  form("", corners),
  form("/Matrix[0 2 -2 0 7 9]", corners),
  form(`${mixingResources}/Group<</S/Transparency/I true>>`, mixing),
  form("", "BT /Helv 10 Tf 2 2 Td (old) Tj ET"),
  form("", ""),
  "<</Type/OCG/Name(Hidden)>>",
  "<</Type/OCG/Name(Shown)>>",
  "<</Type/Font/Subtype/Type1/BaseFont/Helvetica>>",
];

/**
 * The colour ends at x = 90 while the annotations reach from 60 to 140, so they lie partly on blue
 * and partly on bare paper.
 */
const background = "0.4 0.6 1 rg 0 0 90 120 re f";

interface Case {
  /**
   * The complete text of object 13; "null" gives a page without an annotation.
   */
  annotation: string;
  /**
   * More entries for the page's dictionary, such as a rotation.
   */
  page?: string;
  content?: string;
  /** How the form's dictionary differs. */
  form?: string;
}

function makeFile({ annotation, page = "", content = background, form = "" }: Case): Uint8Array {
  const objects = [...fixed, annotation];
  // A copy of the fixed objects is changed, so that one case can't leak into the next. The entries
  // go in just before /Fields, which places them inside the AcroForm dictionary.
  objects[0] = objects[0].replace("/Fields", `${form}/Fields`);
  objects[2] = `<</Type/Page/Parent 2 0 R/Contents 4 0 R/Annots[13 0 R]${page}>>`;
  objects[3] = stream("", content);
  return buildFile(objects);
}

function copy(file: Uint8Array, drawAnnotations = true): Uint8Array {
  const target = new PdfDocument();
  for (const page of new PdfDocument({ inputBytes: file }).pages) {
    page.copyTo(target, { drawAnnotations });
  }
  return target.saveSync();
}

/**
 * This is 80 by 40, four times the 20 by 10 box of the forms, so an unturned form is scaled
 * evenly.
 */
const place = "/Rect[60 30 140 70]";
const stamp = (entries: string) => `<</Type/Annot/Subtype/Stamp${place}${entries}>>`;
/**
 * Two quadrilaterals stand for two lines of marked text, the second only half as wide as the
 * first. Their points run from the upper left over the upper right to the lower left and lower
 * right.
 */
const markup = (kind: string, entries = "") =>
  `<</Type/Annot/Subtype/${kind}${place}/QuadPoints[60 70 140 70 60 55 140 55 60 45 100 45 60 30 100 30]${entries}>>`;
const shape = (kind: string, entries: string) =>
  `<</Type/Annot/Subtype/${kind}${place}${entries}>>`;
const field = (entries: string) => `<</Type/Annot/Subtype/Widget/T(field)${place}${entries}>>`;

/**
 * The flag 16 keeps a stamp upright while its page is turned. Three cases test what the page's
 * content leaves behind: open states and a changed matrix must not move the stamp, a Q too many
 * must not upset it, and a q inside a string or inside the data of an inline image is no operator
 * and must not be counted. In the outdated field, the old look has to give way to the value
 * because the form asks its readers to draw it.
 */
const seen: Record<string, Case> = {
  "a stamp": { annotation: stamp("/AP<</N 5 0 R>>") },
  "a stamp with a matrix": { annotation: stamp("/AP<</N 6 0 R>>") },
  "a stamp on a turned page": { annotation: stamp("/AP<</N 5 0 R>>"), page: "/Rotate 90" },
  "a stamp that stays upright at 90 degrees": {
    annotation: stamp("/F 16/AP<</N 5 0 R>>"),
    page: "/Rotate 90",
  },
  "a stamp that stays upright at 180 degrees": {
    annotation: stamp("/F 16/AP<</N 5 0 R>>"),
    page: "/Rotate 180",
  },
  "a stamp that stays upright at 270 degrees": {
    annotation: stamp("/F 16/AP<</N 6 0 R>>"),
    page: "/Rotate 270/MediaBox[20 10 190 110]",
  },
  "a stamp over content that leaves states open": {
    annotation: stamp("/AP<</N 5 0 R>>"),
    content: `${background} q .5 0 0 .5 9 9 cm q 2 0 0 1 0 0 cm`,
  },
  "a stamp over content that closes states too often": {
    annotation: stamp("/AP<</N 5 0 R>>"),
    content: `(q) Tj Q ${background} Q .5 0 0 .5 9 9 cm`,
  },
  "a stamp over an inline image with operators in its data": {
    annotation: stamp("/AP<</N 5 0 R>>"),
    content: "q 50 0 0 50 0 0 cm BI/W 2/H 2/CS/G/BPC 8 ID q q  EI Q",
  },
  "a highlight in a group of its own": { annotation: markup("Highlight", "/AP<</N 7 0 R>>") },
  "a highlight without an appearance": { annotation: markup("Highlight", "/C[1 .8 0]/CA .7") },
  "a square without an appearance": { annotation: shape("Square", "/C[1 0 0]/BS<</W 3>>") },
  "a circle without an appearance": {
    annotation: shape("Circle", "/C[1 0 0]/IC[0 1 0]/CA .5/BS<</W 2>>"),
  },
  "a drawing without an appearance": {
    annotation: shape("Ink", "/C[0 0 1]/InkList[[70 40 90 60 130 45]]"),
  },
  "a ticked box": { annotation: field("/FT/Btn/V/Yes/AS/Yes/AP<</N<</Yes 5 0 R/Off 9 0 R>>>>") },
  "a text field without an appearance": {
    annotation: field("/FT/Tx/V(Jane Doe)/MK<</BC[1 0 0]/BG[1]>>"),
  },
  "a text field whose appearance is out of date": {
    annotation: field("/FT/Tx/V(Jane Doe)/Q 2/DA(/Helv 12 Tf 1 0 0 rg)/AP<</N 8 0 R>>"),
    form: "/NeedAppearances true",
  },
  "a text field of several lines": {
    annotation: field("/FT/Tx/Ff 4096/V(One line\rand another one that wraps)/DA(/Helv 9 Tf)"),
  },
  "a text field whose colour comes after other operators": {
    annotation: field("/FT/Tx/V(Jane)/DA(/Helv 12 Tf 1 0 0 RG 0 0 1 rg)"),
  },
  "a text field on its side": {
    annotation: field("/FT/Tx/V(Jane Doe)/DA(/Helv 9 Tf)/MK<</R 90/BC[0]>>"),
  },
  "a raised text field": {
    annotation: field(
      "/FT/Tx/V(Jane)/BS<</W 2/S/B>>/Q 2/DA(/Helv 12 Tf)/MK<</BC[1 0 0]/BG[1 1 .8]>>",
    ),
  },
  "a sunken text field": {
    annotation: field(
      "/FT/Tx/V(Jane)/BS<</W 2/S/I>>/Q 1/DA(/Helv 12 Tf)/MK<</BC[1 0 0]/BG[1 1 .8]>>",
    ),
  },
  "an underlined text field": {
    annotation: field("/FT/Tx/V(Jane)/BS<</W 2/S/U>>/DA(/Helv 12 Tf)/MK<</BC[1 0 0]/BG[1 1 .8]>>"),
  },
  "a password": { annotation: field("/FT/Tx/Ff 8192/V(Jane)/DA(/Helv 12 Tf)") },
  "a text field that is too short for its text": {
    annotation: field("/FT/Tx/V(Jane Doe, born Smith)/DA(/Helv 14 Tf)/MK<</BC[1 0 0]>>/BS<</W 4>>"),
  },
  "a button without an appearance": {
    annotation: field("/FT/Btn/Ff 65536/MK<</BC[0]/BG[.8]/CA(Send)>>/DA(/Helv 12 Tf 0 g)"),
  },
  "a list with a chosen option": {
    annotation: field("/FT/Ch/Opt[[(a) (Apple)] (Banana)]/V(a)/DA(/Helv 12 Tf 0 g)"),
  },
};

test.each(Object.entries(seen))("%s is painted like the source", (_, example) => {
  const file = makeFile(example);
  const copied = copy(file);
  const source = new RenderedFile(file);
  const expected = source.render(0, 2, true);
  // The annotation has to be visible in the source, or a copy that lost it would pass as well.
  expect(difference(source.render(0, 2), expected)).toBeGreaterThan(0);
  expect(difference(expected, new RenderedFile(copied).render(0, 2))).toBe(0);
  expect(findFaults(copied)).toBe("");
});

test("an appearance is painted without a subtype", () => {
  const whole = latin1Text(makeFile({ annotation: stamp("/AP<</N 5 0 R>>") }));
  // Both names have eight characters, so the replacement leaves every byte offset in the file as
  // it was.
  const file = latin1Bytes(whole.replaceAll("/Subtype/Form", "/Nothing/Form"));
  const expected = new RenderedFile(file).render(0, 2, true);
  expect(difference(expected, new RenderedFile(copy(file)).render(0, 2))).toBe(0);
});

// Where readers don't agree on a look, all copies and saved files have the same.
test.each([
  markup("Underline", "/C[1 0 0]"),
  markup("StrikeOut", "/C[.6]"),
  markup("Squiggly", "/C[.2]/CA .5"),
  shape("Text", "/Name/Help/C[1 0 0]"),
  shape("Polygon", "/C[1 0 0]/IC[0 1 0]/Vertices[60 30 140 40 100 70]/BE<</S/C/I 1>>"),
  shape("Line", "/C[1 0 0]/L[70 40 130 60]/LE[/Circle/OpenArrow]/Cap true/Contents(5 m)"),
])("%s is painted like the appearance that it gets in a file", (annotation) => {
  const file = makeFile({ annotation, page: "/Rotate 90" });
  const document = new PdfDocument({ inputBytes: file });
  // This gives the annotation a stored appearance when the document is saved. The copy below is
  // made from the file without one, so both ways of drawing have to agree, here on a turned page.
  document.pages.at(0).annotations.at(0).setAppearance = true;
  const saved = new RenderedFile(document.saveSync());
  const expected = saved.render(0, 2, true);
  expect(difference(saved.render(0, 2), expected)).toBeGreaterThan(0);
  expect(difference(expected, new RenderedFile(copy(file)).render(0, 2))).toBe(0);
});

/**
 * The flag 2 hides an annotation, and 36 is 4 for printing plus 32 for not showing it on screen.
 * Layer 10 is switched off in the catalog. The box is in the state Off, for which it has no
 * appearance. Object 4 is the page's content, a stream without a /BBox, so there is nothing to
 * scale into the rectangle.
 */
const unseen: Record<string, string> = {
  "a hidden stamp": stamp("/F 2/AP<</N 5 0 R>>"),
  "a stamp that is only printed": stamp("/F 36/AP<</N 5 0 R>>"),
  "a stamp on a hidden layer": stamp("/OC 10 0 R/AP<</N 5 0 R>>"),
  "a popup": `<</Type/Annot/Subtype/Popup/Open true${place}/AP<</N 5 0 R>>>>`,
  "a link's border": `<</Type/Annot/Subtype/Link${place}/Border[0 0 3]>>`,
  "a box that is not ticked": field("/FT/Btn/AS/Off/AP<</N<</Yes 5 0 R>>>>"),
  "an appearance without a box to fit": stamp("/AP<</N 4 0 R>>"),
};

test.each(Object.entries(unseen))("%s leaves no trace", (_, annotation) => {
  const file = makeFile({ annotation });
  // Neither file is rendered with its annotations here, so a difference could only come from
  // something added to the page's content.
  const copied = new RenderedFile(copy(file)).render(0);
  expect(difference(new RenderedFile(file).render(0), copied)).toBe(0);
});

function render(example: Case, drawAnnotations = true) {
  return new RenderedFile(copy(makeFile(example), drawAnnotations)).render(0, 2);
}

test("annotations are drawn on request alone, and on layers that are shown", () => {
  const plain = render({ annotation: stamp("/AP<</N 5 0 R>>") }, false);
  const drawn = render({ annotation: stamp("/AP<</N 5 0 R>>") });
  // Without the option, the page looks as if it had no annotation at all.
  expect(difference(plain, render({ annotation: "null" }))).toBe(0);
  expect(difference(plain, drawn)).toBeGreaterThan(0);
  expect(difference(drawn, render({ annotation: stamp("/OC 11 0 R/AP<</N 5 0 R>>") }))).toBe(0);
});

// The note names object 14 as its popup although the file ends with 13, and the copy must still
// have a sound structure.
test.each([
  ["a note", `<</Type/Annot/Subtype/Text${place}/Contents(Why?)/C[1 0 0]/Popup 14 0 R>>`],
  ["a mark", markup("Highlight", "/Contents(Why?)/AP<</N 7 0 R>>")],
])("%s that says something can still be read on a copied page", (_, annotation) => {
  const copied = copy(makeFile({ annotation, page: "/Rotate 90/MediaBox[20 10 190 110]" }));
  const [remark] = new PdfDocument({ inputBytes: copied }).pages.at(0).annotations;
  // The rectangle is given as x, y, width and height. It keeps its coordinates although the page
  // is turned and its box starts at 20, 10.
  expect([remark.text, remark.element.getRectangle("Rect")]).toEqual([
    "Why?",
    new PdfRectangle(60, 30, 80, 40),
  ]);
  const rendered = new RenderedFile(copied);
  expect(difference(rendered.render(0), rendered.render(0, 1, true, false))).toBeGreaterThan(0);
  expect(findFaults(copied)).toBe("");
});

test("notes that answer others can still be read on a copied page", () => {
  const note = (entries: string) => `<</Type/Annot/Subtype/Text${place}${entries}>>`;
  // Here 4 is the highlight, 5 answers 6, 6 answers 4, and 8 answers the square 7. The flags 30
  // contain the 2 for hidden, yet those two answers have to survive, whereas the hidden note 9,
  // which answers nothing, is dropped.
  const file = buildFile([
    "<</Type/Catalog/Pages 2 0 R>>",
    "<</Type/Pages/Kids[3 0 R]/Count 1/MediaBox[0 0 200 120]>>",
    "<</Type/Page/Parent 2 0 R/Annots[5 0 R 4 0 R 6 0 R 7 0 R 8 0 R 9 0 R]>>",
    markup("Highlight"),
    note("/F 30/IRT 6 0 R/Contents(Because)"),
    note("/F 30/IRT 4 0 R/Contents(Why?)"),
    shape("Square", "/C[1 0 0]"),
    note("/IRT 7 0 R/Contents(Alone)"),
    note("/F 2/Contents(Hidden)"),
  ]);
  const copied = copy(file);
  const annotations = [...new PdfDocument({ inputBytes: copied }).pages.at(0).helper.annotations];
  const textOf = (annotation?: PdfDictionary) => annotation?.getString("Contents")?.value;
  const answers = annotations.map((each) => [textOf(each), textOf(each.getDictionary("IRT"))]);
  // The square is not among the four that remain, so the note that answered it stands alone. The
  // highlight remains without a text of its own, because a note refers to it.
  expect(answers).toEqual([
    [undefined, undefined],
    ["Because", "Why?"],
    ["Why?", undefined],
    ["Alone", undefined],
  ]);
  // The texts alone can't show this link, since the highlight has none and a lost reference would
  // read as undefined too.
  expect(annotations[2].getDictionary("IRT")).toBe(annotations[0]);
  expect(latin1Text(copied)).not.toContain("Hidden");
  expect(findFaults(copied)).toBe("");
});

test("a field in letters that no font at hand has keeps its appearance", () => {
  const value = "/V<FEFF004E00670075007900651EC5006E>/AP<</N 8 0 R>>";
  // The form asks for a new drawing, but the value contains U+1EC5, which can't be drawn here.
  // Keeping the old look is better than showing a name with a gap.
  const outdated = { annotation: field(`/FT/Tx${value}`), form: "/NeedAppearances true" };
  const kept = render({ annotation: field("/FT/Tx/AP<</N 8 0 R>>") });
  expect(difference(kept, render({ annotation: "null" }))).toBeGreaterThan(0);
  expect(difference(kept, render(outdated))).toBe(0);
});

test("a field without an appearance shows at least that there are letters which no font has", () => {
  const annotation = field("/FT/Tx/V<FEFF0416004200310032>/DA(/Helv 12 Tf)");
  const file = copy(makeFile({ annotation }));
  expect(new RenderedFile(file).text(0)).toBe("\u0416B12");
  // The same text with a space in place of the first letter. If the pictures differ, something
  // visible stands where the unknown letter belongs.
  const known = field("/FT/Tx/V( B12)/DA(/Helv 12 Tf)");
  const blank = new RenderedFile(copy(makeFile({ annotation: known }))).render(0);
  expect(difference(new RenderedFile(file).render(0), blank)).toBeGreaterThan(0);
});

test.each([
  ["a line's caption", shape("Line", "/L[70 40 130 40]/Cap true/Contents<FEFF04160031>")],
  ["a typed note", shape("FreeText", "/DA(/Helv 12 Tf)/Contents<FEFF04160031>")],
])("%s keeps letters that its font lacks", (_, annotation) => {
  const file = copy(makeFile({ annotation }));
  expect(findFaults(file)).toBe("");
  expect(new RenderedFile(file).text(0)).toBe("\u04161");
});

test("an appearance that many pages show is copied once", () => {
  const count = 300;
  const noise = Array.from({ length: 30_000 }, (_, i) => String.fromCharCode((i * i * 7) & 0xff));
  // Pages have the even numbers from 4 on, and each is followed by its annotation, the order in
  // which flatMap writes them below.
  const kids = Array.from({ length: count }, (_, index) => 4 + 2 * index);
  const group = "/Group<</S/Transparency/I true>>/Filter/FlateDecode";
  const file = buildFile([
    "<</Type/Catalog/Pages 2 0 R>>",
    `<</Type/Pages/Count ${count}/MediaBox[0 0 200 120]/Kids[${kids.map((n) => `${n} 0 R`).join(" ")}]>>`,
    form(group, noise.join("")),
    ...kids.flatMap((number) => [
      `<</Type/Page/Parent 2 0 R/Annots[${number + 1} 0 R]>>`,
      stamp("/AP<</N 3 0 R>>"),
    ]),
  ]);
  // 300 copies of the 30,000 characters would come to 9,000,000. The bound allows 500 more bytes
  // for each page, 150,000 together.
  expect(copy(file).length).toBeLessThan(file.length + 500 * count);
});
