/*
 * Builds small PDF files, works on their annotations through the page's collection, and compares
 * what is saved with what was expected. A test usually goes from makeFile to open to
 * annotationsOf, changes something and calls saveSync. The saved bytes are then opened afresh, so
 * that a value is seen to be in the file and not just in memory, or they are rendered and compared
 * as pictures. Rectangles in the files count from the bottom left, while those of the API count
 * from the top left of the visible page.
 */
import { expect, test } from "vitest";
import { buildFile, stream } from "../../../../tools/testing/build-file.ts";
import { findFaults } from "../../../../tools/testing/qpdf.ts";
import { difference, RenderedFile } from "../../../../tools/testing/renderer.ts";
import { shapeMark } from "../../src/annotations/painting/mark-shapes.ts";
import type { PdfDocumentLinkAnnotation } from "../../src/annotations/pdf-link-annotations.ts";
import { PdfPopupAnnotation } from "../../src/annotations/pdf-popup-annotation.ts";
import { PdfTextMarkupAnnotation } from "../../src/annotations/pdf-text-markup-annotation.ts";
import { latin1Text } from "../../src/bytes.ts";
import { PdfDocument } from "../../src/document/pdf-document.ts";
import { PdfRectangle, PdfSize } from "../../src/geometry.ts";
import { PdfColor } from "../../src/graphics/pdf-color.ts";
import { PdfTemplate } from "../../src/graphics/pdf-template.ts";
import type { PdfPageRotateAngle } from "../../src/pages/pdf-page-settings.ts";
import { dereference, type PdfDictionary } from "../../src/primitives/index.ts";
import { plain } from "../io/loaded-file.ts";

const rect = "/Rect[30 40 80 60]";

/** A file of one page, 200 x 100 as it lies, whose annotations are the objects from 5 on. */
function makeFile(annotations: readonly string[], page = "", more: readonly string[] = []) {
  // Objects 1 to 4 are the catalog, the page tree, the page and its content. Those in "more"
  // follow the annotations, so with three annotations the first of them is object 8. The entries
  // in "page" stand last in the page's dictionary, and tests repeat Annots or Contents there to
  // replace the usual ones.
  const references = annotations.map((_, index) => `${5 + index} 0 R`).join(" ");
  return buildFile([
    "<</Type/Catalog/Pages 2 0 R/Dests<</Old[3 0 R/Fit]>>>>",
    "<</Type/Pages/Kids[3 0 R]/Count 1/MediaBox[0 0 200 100]>>",
    `<</Type/Page/Parent 2 0 R/Contents 4 0 R/Annots[${references}]${page}>>`,
    stream("", "0 0 0 rg 30 40 50 20 re f"),
    ...annotations.map((entries) => `<</Type/Annot${entries}>>`),
    ...more,
  ]);
}

const open = (file: Uint8Array) => new PdfDocument({ inputBytes: file });
const annotationsOf = (document: PdfDocument) => document.pages.at(0).annotations;
const numbers = ({ x, y, width, height }: PdfRectangle) => [x, y, width, height];

// A web address without a visible border is a text link, and with one it is a URI annotation; a
// missing Border counts as visible. Answers to other annotations, form fields and stamps are no
// members of the collection. The case of a subtype doesn't matter, but it has to be a name, not a
// string.
test.each([
  ["/Subtype/Link/A<</S/URI/URI(x)>>", "PdfUriAnnotation"],
  ["/Subtype/Link/A<</S/URI/URI(x)>>/Border[0 0 1]", "PdfUriAnnotation"],
  ["/Subtype/Link/A<</S/URI/URI(x)>>/Border[0 0 0[3 2]]", "PdfUriAnnotation"],
  ["/Subtype/Link/A<</S/URI/URI(x)>>/Border[0 0 0]", "PdfTextWebLink"],
  ["/Subtype/Link/A<</S/GoTo/D[3 0 R/Fit]>>", "PdfDocumentLinkAnnotation"],
  ["/Subtype/Link", "PdfDocumentLinkAnnotation"],
  ["/Subtype/Link/A<</S/Launch/F(x)>>", undefined],
  ["/Subtype/Text", "PdfPopupAnnotation"],
  ["/Subtype/Text/IRT 4 0 R", undefined],
  ["/Subtype/HIGHLIGHT", "PdfTextMarkupAnnotation"],
  ["/Subtype/Squiggly", "PdfTextMarkupAnnotation"],
  ["/Subtype/Line", "PdfLineAnnotation"],
  ["/Subtype/Square", "PdfRectangleAnnotation"],
  ["/Subtype/Circle", "PdfEllipseAnnotation"],
  ["/Subtype/Polygon", "PdfPolygonAnnotation"],
  ["/Subtype/Widget/FT/Tx/T(a)", undefined],
  ["/Subtype/Stamp", undefined],
  ["/Subtype(Text)", undefined],
])("%s is read as %s", (entries, kind) => {
  const [annotation] = annotationsOf(open(makeFile([`${rect}${entries}`])));
  expect(annotation?.constructor.name).toBe(kind);
});

test("reading takes what makes no sense as absent, and changes no byte", () => {
  // The second annotation has a rectangle of three numbers and is left out, so two of the three
  // are expected below.
  const file = makeFile([
    `${rect}/Subtype/Highlight/C[1]/QuadPoints[1 2 3]/CA(x)/BS 3/Border<<>>/F/No/Contents 5`,
    "/Subtype/Highlight/Rect[1 2 3]",
    `${rect}/Subtype/Square/RD[9 9]/BE[]/AP 4 0 R/T(Ann)/Author/No`,
  ]);
  const document = open(file);
  const annotations = [...annotationsOf(document)];
  const seen = annotations.map((each) => {
    const { bounds, text, author, opacity, border, annotationFlags, appearance } = each;
    return [
      numbers(bounds),
      text,
      author,
      opacity,
      border.width,
      annotationFlags,
      appearance.normal,
    ];
  });
  expect(seen).toEqual([
    [[30, 40, 50, 20], "", "", 1, 1, [], undefined],
    [[30, 40, 50, 20], "", "Ann", 1, 1, [], undefined],
  ]);
  // Three numbers make no quadrilateral, so the rectangle of the annotation takes their place.
  expect((annotations[0] as PdfTextMarkupAnnotation).boundsCollection.map(numbers)).toEqual([
    [30, 40, 50, 20],
  ]);
  // Getters must not write defaults or repairs into the dictionaries: otherwise this save would
  // append changes.
  expect(document.saveSync()).toEqual(file);
});

test("a change leaves everything else of a foreign annotation as it was", () => {
  const annotation =
    `${rect}/Subtype/Highlight/F 516/C[1 0 0]/CA .5/Author(Old)/T(T)/XX[1(a)]/RC(<p>Old</p>)` +
    "/QuadPoints[30 60 80 60 30 40 80 40]";
  const document = open(makeFile([annotation]));
  const [changed] = annotationsOf(document);
  changed.author = "New";
  changed.text = "Hi";
  changed.opacity = 1;
  changed.annotationFlags = ["locked"];
  const [saved] = annotationsOf(open(document.saveSync()));
  // 516 is 512 + 4: the print flag gives way to locked, which is 128, and the unknown 512 stays.
  // Author and RC are gone, since they would still show the old name and text beside the new ones
  // in T and Contents. The foreign XX is kept.
  expect(plain(saved.element)).toEqual({
    Type: "/Annot",
    Rect: [30, 40, 80, 60],
    Subtype: "/Highlight",
    F: 512 + 128,
    C: [1, 0, 0],
    CA: 1,
    T: "(New)",
    XX: [1, "(a)"],
    QuadPoints: [30, 60, 80, 60, 30, 40, 80, 40],
    Contents: "(Hi)",
  });
  expect(saved.author).toBe("New");
});

const red = new PdfColor(255, 0, 0);
/**
 * The same place as the black box in the page's content: its upper edge is at 60 of 100 from the
 * bottom, which is 40 from the top.
 */
const line = new PdfRectangle(30, 40, 50, 20);

function addMark(document: PdfDocument, bounds = line): PdfTextMarkupAnnotation {
  const mark = new PdfTextMarkupAnnotation({ bounds, text: "", color: red });
  // Without this the mark would be saved without a look of its own. The look is made during the
  // save, so what is set on the returned mark before then still counts.
  mark.setAppearance = true;
  annotationsOf(document).add(mark);
  return mark;
}

const render = (file: Uint8Array) => new RenderedFile(file).render(0, 2, true);

test("a mark lies on its words on a cropped page, and is read from there", () => {
  const crop = "/MediaBox[-50 10 400 300]/CropBox[25 35 225 135]";
  const document = open(makeFile([], crop));
  // The black box again, seen from the corner of the crop box: 30 - 25 = 5 from the left and 135 -
  // 60 = 75 from the top. The media box has other corners, so a mix-up of the two would show.
  const words = new PdfRectangle(5, 75, 50, 20);
  addMark(document, words);
  const saved = document.saveSync();
  const [mark] = annotationsOf(open(saved)) as Iterable<PdfTextMarkupAnnotation>;
  expect([mark.bounds, ...mark.boundsCollection].map(numbers)).toEqual([
    [5, 75, 50, 20],
    [5, 75, 50, 20],
  ]);
  // Black words stay black.
  expect(difference(render(makeFile([], crop)), render(saved))).toBe(0);
});

test.each([90, 180, 270])(
  "a page turned by %d degrees shows marks and notes as any other",
  (angle) => {
    const picture = (rotation: number) => {
      // A page turned by a quarter has its sides swapped in the file, so that every picture comes
      // out 100 wide and 60 high. The corner at 7, 9 shows whether the origin of the box is
      // heeded.
      const isOnSide = rotation % 180 !== 0;
      const [width, height] = isOnSide ? [60, 100] : [100, 60];
      const box = `/Rotate ${rotation}/MediaBox[7 9 ${7 + width} ${9 + height}]`;
      const document = open(makeFile([], `${box}/Contents null`));
      // A place on the page as it is seen, on the page as it lies.
      const place = (x: number, y: number, along: number, across: number) => {
        // Turned by 90 degrees, the page lies 60 wide and 100 high. The first mark, at 10, 3 and
        // 60 by 12 as seen, then lies at 3, 100 - 10 - 60 = 30 and measures 12 by 60.
        const places: Record<number, PdfRectangle> = {
          0: new PdfRectangle(x, y, along, across),
          90: new PdfRectangle(y, height - x - along, across, along),
          180: new PdfRectangle(width - x - along, height - y - across, along, across),
          270: new PdfRectangle(width - y - across, x, across, along),
        };
        return places[rotation];
      };
      const kinds = ["highlight", "underline", "strikethrough", "squiggly"] as const;
      // The marks are 12 high and 14 apart, so their tops are at 3, 17, 31 and 45, and the last
      // ends at 57 of 60.
      for (const [index, type] of kinds.entries()) {
        const bounds = place(10, 3 + 14 * index, 60, 12);
        addMark(document, bounds).textMarkupAnnotationType = type;
      }
      const note = new PdfPopupAnnotation({ bounds: place(75, 10, 20, 30) });
      note.setAppearance = true;
      annotationsOf(document).add(note);
      return new RenderedFile(document.saveSync()).render(0, 4, true);
    };
    const upright = picture(0);
    const blank = makeFile([], "/MediaBox[0 0 100 60]/Contents null");
    // Two empty pictures would be equal as well, so this makes sure first that something was
    // drawn.
    expect(difference(new RenderedFile(blank).render(0, 4), upright)).toBeGreaterThan(0.1);
    expect(difference(upright, picture(angle))).toBe(0);
  },
);

test("a line of text on its side is marked along its length, a narrow letter below it", () => {
  const [wide, high, letter] = [
    new PdfRectangle(10, 20, 80, 10),
    new PdfRectangle(10, 20, 10, 80),
    new PdfRectangle(10, 20, 2, 10),
  ];
  const underline = (line: PdfRectangle, page: PdfPageRotateAngle = "rotateAngle0") =>
    shapeMark("underline", [line], page)[0].path;
  // The shape of a long box tells where its line leads, whatever the angle of the page.
  expect(underline(wide, "rotateAngle270")).toBe(underline(wide));
  expect(underline(high)).toBe(underline(high, "rotateAngle90"));
  // This box is higher than wide too, but is still marked across its foot: 28.33 is its lower edge
  // at 30 less a sixth of its height of 10.
  expect(underline(letter)).toBe("M10 28.333333333333336L12 28.333333333333336");
});

test("a look is made anew at each save after a change, and not without one", () => {
  const document = open(makeFile([], "/Contents null"));
  const mark = addMark(document);
  const first = document.saveSync();
  // A second save with nothing changed must give the same bytes, so the look may not be made again
  // as a new object.
  expect(document.saveSync()).toEqual(first);
  mark.color = new PdfColor(0, 0, 255);
  const blue = render(document.saveSync());
  expect(difference(render(first), blue)).toBeGreaterThan(0);

  // The same change on a mark that was read from a file has to lead to the same picture as on one
  // that was just made.
  const loaded = open(first);
  annotationsOf(loaded).at(0).color = new PdfColor(0, 0, 255);
  const changed = loaded.saveSync();
  expect(difference(render(changed), blue)).toBe(0);
  expect(findFaults(changed)).toBe("");
});

test("a look of the caller's own stays until the colour is changed", () => {
  const document = open(makeFile([]));
  const mark = addMark(document);
  const look = new PdfTemplate(50, 20);
  mark.appearance.normal = look;
  document.saveSync();
  // The mark asks for a look to be made, yet the save leaves the caller's alone. Elements are
  // compared by identity, since a look made anew could measure the same.
  expect(mark.appearance.normal?.element).toBe(look.element);
  mark.color = new PdfColor(0, 0, 255);
  document.saveSync();
  expect(mark.appearance.normal?.element).not.toBe(look.element);
});

test("annotations that are written inside their page can be changed", () => {
  const annotation = `<</Subtype/Square${rect}/C[1 0 0]>>`;
  // The annotation stands in the array itself and has no object number, so the change has to reach
  // the file by way of the page.
  const document = open(makeFile([], `/Annots[${annotation}]`));
  const [square] = annotationsOf(document);
  square.color = new PdfColor(0, 0, 255);
  square.setAppearance = true;
  const [saved] = annotationsOf(open(document.saveSync()));
  expect([saved.color.b, saved.appearance.normal?.size.width]).toEqual([255, 50]);
});

// The note is object 5, its popup 6, the stamp 7, and all three share the look in object 8.
test("a mark and a note that are added and removed leave no trace", () => {
  const look = stream("/Type/XObject/Subtype/Form/BBox[0 0 9 9]", "0 0 9 9 re f");
  const file = makeFile(
    [
      `${rect}/Subtype/Text/Popup 6 0 R/AP<</N 8 0 R>>`,
      `${rect}/Subtype/Popup/Parent 5 0 R/AP<</N 8 0 R>>`,
      `${rect}/Subtype/Stamp/AP<</N 8 0 R>>`,
    ],
    "",
    [look],
  );
  const document = open(file);
  addMark(document);
  const note = new PdfPopupAnnotation({ bounds: new PdfRectangle(1, 2, 18, 20), text: "Hi" });
  expect(annotationsOf(document).add(note)).toBe(2);
  // Adding the same note again gives its index and makes no second entry. The index counts members
  // of the collection, here the old note, the mark and the new note.
  expect(annotationsOf(document).add(note)).toBe(2);

  const marked = open(document.saveSync());
  const annotations = annotationsOf(marked);
  const [present, ...added] = annotations;
  // Places count the entries of the page's array, where the popup and the stamp also stand, so the
  // new ones are at 3 and 4, not at 1 and 2.
  expect(added.map((each) => annotations.placeOf(each))).toEqual([3, 4]);
  expect(annotations.atPlace(4)?.text).toBe("Hi");
  for (const each of added) annotations.remove(each);
  const cleaned = marked.saveSync();
  expect(difference(render(file), render(cleaned))).toBe(0);
  expect(findFaults(cleaned)).toBe("");

  // This note belongs to the first document, and what was read from the saved file is a different
  // object.
  expect(() => annotations.remove(note)).toThrow("not on this page");
  // The popup goes along with its note, so the stamp is the one entry left in the array below.
  annotations.remove(present);
  expect(annotations.count).toBe(0);
  const stamped = open(marked.saveSync());
  const [stamp, ...others] = stamped.pages.at(0).element.getArray("Annots")!.elements;
  expect(others).toEqual([]);
  const kept = dereference(stamp) as PdfDictionary;
  // The look was shared with the note and the popup. Removing these must not take it from the
  // stamp, which still needs it.
  expect(plain(kept.getDictionary("AP")?.resolve("N"))).toBe("0 0 9 9 re f");
});

test("the notes that answer an annotation go with it, and marks that do stay", () => {
  // The objects are 5 to 10: 6 answers the highlight, 7 is the popup of 6, and 8 answers 6. The
  // underline in 9 answers the highlight too, and 10 answers the underline.
  const document = open(
    makeFile([
      `${rect}/Subtype/Highlight/Contents(secret)`,
      `${rect}/Subtype/Text/IRT 5 0 R/Contents(secret)/Popup 7 0 R`,
      `${rect}/Subtype/Popup/Parent 6 0 R`,
      `${rect}/Subtype/Text/IRT 6 0 R/Contents(secret)`,
      `${rect}/Subtype/Underline/IRT 5 0 R/Contents(seen)`,
      `${rect}/Subtype/Text/IRT 9 0 R/Contents(seen)`,
    ]),
  );
  const annotations = annotationsOf(document);
  // Answers to answers count, hence place 3. The underline is a mark of its own and stays, and so
  // does the note that hangs on it.
  expect(annotations.placesOfAnswers(annotations.at(0))).toEqual([1, 3]);
  annotations.remove(annotations.at(0));
  // An incremental update appends to the old bytes, in which the removed text could still be
  // found. The file has to be written anew for the last check to hold.
  document.fileStructure.incrementalUpdate = false;
  const saved = document.saveSync();
  expect(findFaults(saved)).toBe("");
  expect([...open(saved).pages.at(0).helper.annotations].map(plain)).toMatchObject([
    { Subtype: "/Underline", Contents: "(seen)" },
    { Subtype: "/Text", Contents: "(seen)" },
  ]);
  expect(latin1Text(saved)).not.toContain("secret");
});

test("an annotation that is listed twice goes at once, and from its own page alone", () => {
  const annotations = "/Annots 6 0 R";
  const file = makeFile([`${rect}/Subtype/Text`], annotations, ["[5 0 R 5 0 R]"]);
  const document = open(file);
  // Taken before the removal: the array is an object of its own that other pages could refer to.
  // The page must get a changed copy, and the two entries here must remain.
  const shared = document.pages.at(0).element.getArray("Annots");
  annotationsOf(document).remove(annotationsOf(document).at(0));
  expect(annotationsOf(open(document.saveSync())).count).toBe(0);
  expect(shared?.count).toBe(2);
});

test("a note that was given no place is still found in the file", () => {
  const document = open(makeFile([]));
  const bounds = new PdfRectangle(0, 0, 0, 0);
  annotationsOf(document).add(new PdfPopupAnnotation({ bounds, text: "Hi" }));
  expect(annotationsOf(open(document.saveSync())).at(0).text).toBe("Hi");
});

// The places are empty, 3 by 3, and 3 by 20: too small in at least one direction. The upper left
// corner stays, at 70 and 100 - 80 = 20, and the size is 13 by 18.
test.each(["70 80 70 80", "70 77 73 80", "70 60 73 80"])(
  "a note at %s is seen in its icon's own size",
  (place) => {
    const document = open(makeFile([`/Subtype/Text/Rect[${place}]/Name/Key`]));
    const [note] = annotationsOf(document) as Iterable<PdfPopupAnnotation>;
    expect(numbers(note.shownBounds)).toEqual([70, 20, 13, 18]);
    note.setAppearance = true;
    // Once a look is made, the rectangle in the file takes on that size as well.
    expect(numbers(annotationsOf(open(document.saveSync())).at(0).bounds)).toEqual([
      70, 20, 13, 18,
    ]);
  },
);

test("a line shows its new text", () => {
  const document = open(makeFile([`${rect}/Subtype/Line/L[30 50 80 50]/Cap true/Contents(Old)`]));
  const [measure] = annotationsOf(document);
  measure.setAppearance = true;
  // This makes a look with the old text, which the save after the change has to replace.
  document.saveSync();
  measure.text = "New";
  document.saveSync();
  expect(plain(measure.appearance.normal?.element)).toContain("(New)");
});

test("an annotation of another document is copied to its place on a page", () => {
  const source = open(makeFile([`${rect}/Subtype/Highlight/C[1 0 0]/P 3 0 R`]));
  annotationsOf(source).at(0).setAppearance = true;
  const target = new PdfDocument();
  const page = target.pages.add();
  const [original] = annotationsOf(source);
  page.annotations.add(original);
  // Adding copies the annotation, so the original still belongs to its own page.
  expect(original.page).toBe(source.pages.at(0));
  const [copy] = annotationsOf(open(target.saveSync()));
  // The new page has margins.
  expect(numbers(copy.bounds)).toEqual([70, 80, 50, 20]);
  // The source had a P that led to its own page. The copy must name the new one, or it would drag
  // the foreign page along.
  expect(copy.element.getDictionary("P")).toBe(copy.page?.element);
  expect(copy.appearance.normal?.size).toEqual(new PdfSize(50, 20));
});

// The box begins at 10 and is 100 high, so the point 12, 70 becomes 12 - 10 = 2 and 100 - 70 = 30.
// A null counts as 0. Dest goes before the action in A, and the name Old is looked up in the
// catalog that makeFile writes. There is no destination where numbers are missing, where the page
// is no reference to a page, or where the name is unknown.
test.each([
  ["/Dest[3 0 R/XYZ 12 70 1.5]", [2, 30, 1.5, "location"]],
  ["/Dest[3 0 R/XYZ null null null]", [0, 0, 0, "location"]],
  ["/A<</S/GoTo/D[3 0 R/FitH 60]>>", [0, 40, 0, "fitH"]],
  ["/Dest[3 0 R/FitR 20 30 60 90]", [10, 10, 0, "fitR"]],
  ["/Dest/Old/A<</S/GoTo/D[3 0 R/FitH 60]>>", [0, 0, 0, "fitToPage"]],
  ["/Dest[3 0 R/FitR 20 30]", undefined],
  ["/Dest[3/XYZ 0 0 0]", undefined],
  ["/Dest[4 0 R/Fit]", undefined],
  ["/Dest(Missing)", undefined],
])("a link with %s leads to %j", (entries, expected) => {
  const box = "/MediaBox[10 0 210 100]";
  const [link] = annotationsOf(open(makeFile([`${rect}/Subtype/Link${entries}`], box)));
  const { destination } = link as PdfDocumentLinkAnnotation;
  const { x, y } = destination?.location ?? {};
  expect(destination && [x, y, destination.zoom, destination.mode]).toEqual(expected);
});

// Tiny waves or arcs along huge lengths would take millions of steps if each were drawn. The last
// case has numbers of 400 digits, beyond what a double can hold.
test.each([
  "/Subtype/Squiggly/QuadPoints[0 0 10000000 0 0 0 10000000 0]",
  "/Subtype/Squiggly/QuadPoints[0 .000001 10000000 .000001 0 0 10000000 0]",
  "/Subtype/Polygon/Vertices[0 0 10000000 0 10000000 10000000]/BE<</S/C/I .00001>>",
  "/Subtype/Circle/BE<</S/C/I .000001>>/RD[.000001 1 1 1]",
  `/Subtype/Polygon/Vertices[${"9".repeat(400)} 0 0 -${"9".repeat(400)} 5 5]`,
])("the look of %s takes no endless work", (entries) => {
  const document = open(makeFile([rect + entries]));
  annotationsOf(document).at(0).setAppearance = true;
  // The limit on the size stands for the limit on the work: a look with a step for each wave would
  // be far larger.
  expect(document.saveSync().length).toBeLessThan(200_000);
});

test.each([
  [
    "a list of points",
    `[${"0 0 9 0 0 9 9 9 ".repeat(2000)}]`,
    "/Subtype/Highlight/QuadPoints 505 0 R",
  ],
  ["a long text", `(${"text ".repeat(80_000)})`, "/Subtype/FreeText/Contents 505 0 R"],
  ["a border", `<</D[${"3 ".repeat(10_000)}]>>`, "/Subtype/Square/BS 505 0 R"],
])("%s is not read for any number of annotations that share it", (_, shared, entries) => {
  const count = (annotations: number) => {
    // There are 500 annotations in any case, objects 5 to 504, so that the shared object is number
    // 505. The count says how many of them refer to it, and the rest are bare.
    const all = new Array(500).fill("").fill(`${rect}${entries}`, 0, annotations);
    const page = open(makeFile(all, "", [shared])).pages.at(0);
    return page.helper.annotations.size;
  };
  // Ten that share the object are fine, and all 500 are counted, the bare ones included.
  expect(count(10)).toBe(500);
  expect(() => count(500)).toThrow("The document shares too much.");
});

test("annotations that all pages share are read as long as a file could have them by itself", () => {
  // The array is object 3, the pages are 4 to 1003 and the annotations 1004 to 2003, so a small
  // file asks for 1000 times 1000 annotations.
  const pages = Array.from({ length: 1000 }, (_, index) => `${index + 4} 0 R`);
  const annotations = pages.map((_, index) => `${index + 1004} 0 R`);
  const document = open(
    buildFile([
      "<</Type/Catalog/Pages 2 0 R>>",
      `<</Type/Pages/Kids[${pages.join(" ")}]>>`,
      `[${annotations.join(" ")}]`,
      ...pages.map(() => "<</Type/Page/Annots 3 0 R>>"),
      ...annotations.map(() => `<</Subtype/Square${rect}>>`),
    ]),
  );
  // The first 100 pages read 100,000 annotations between them, which is still allowed.
  const counts = Array.from(
    { length: 100 },
    (_, index) => document.pages.at(index).annotations.count,
  );
  expect(new Set(counts)).toEqual(new Set([1000]));
  // The count runs over the whole document, so going through all 1000 pages fails although no
  // single page has too many.
  expect(() => Array.from(document.pages, (page) => page.annotations)).toThrow("shares too much");
});
