/*
 * Checks how pages are found, measured, inserted and ordered, in loaded documents as well as new
 * ones. Loaded documents are written here as lists of raw objects, often with a faulty page tree,
 * and their pages are told apart by an /N entry. Where a test saves, the result is opened again or
 * handed to a renderer, so that the written tree is judged and not just the one in memory.
 */
import { describe, expect, test } from "vitest";
import { buildFile } from "../../../../tools/testing/build-file.ts";
import { findFaults } from "../../../../tools/testing/qpdf.ts";
import { RenderedFile } from "../../../../tools/testing/renderer.ts";
import { PdfDocument } from "../../src/document/pdf-document.ts";
import { PdfSize } from "../../src/geometry.ts";
import { PdfMargins, PdfPageSettings } from "../../src/pages/pdf-page-settings.ts";

/**
 * Objects are numbered in the order given. The catalog comes first and leads to object 2, so the
 * argument after it has to be the root of the page tree.
 */
const open = (...objects: string[]) => new PdfDocument({ inputBytes: buildFile(objects) });
const catalog = "<</Type/Catalog/Pages 2 0 R>>";

/** The pages' /N entries, by which the tests tell them apart. */
const labels = (document: PdfDocument) =>
  [...document.pages].map((page) => page.element.getNumber("N") ?? "new");

describe("the pages of a loaded document", () => {
  // The wanted order is that of a walk through the kids, depth first. In the second case node 3
  // names its parent and itself, which must not be followed again, and then page 5; the null, the
  // missing object 9 and the string count for nothing. In the third case having /Kids is what
  // makes a node, and /Count is never to be relied on.
  test.each([
    [
      "nested nodes, whatever they count",
      "<</Type/Pages/Count 9/Kids[3 0 R 5 0 R 6 0 R]>>",
      "<</Type/Pages/Count 0/Kids[4 0 R]>>",
      "<</Type/Page/N 1>>",
      "<</Type/Pages/Count 0/Kids[]>>",
      "<</Type/Page/N 2>>",
    ],
    [
      "nodes that lead back and kids that are none",
      "<</Type/Pages/Count 2/Kids[3 0 R null 9 0 R 4 0 R(text)]>>",
      "<</Type/Pages/Count 1/Kids[2 0 R 3 0 R 5 0 R]>>",
      "<</Type/Page/N 2>>",
      "<</Type/Page/N 1>>",
    ],
    ["nodes without a type", "<</Kids[3 0 R 4 0 R]>>", "<</N 1>>", "<</Kids[5 0 R]>>", "<</N 2>>"],
  ])("are found through %s", (_, ...objects) => {
    const document = open(catalog, ...objects);
    expect(labels(document)).toEqual([1, 2]);
    expect([...document.pages].map((page) => document.pages.indexOf(page))).toEqual([0, 1]);
  });

  test("are counted from 0, and are the same objects each time", () => {
    const { pages } = open(catalog, "<</Type/Pages/Kids[3 0 R]>>", "<</Type/Page>>");
    expect(pages.at(0)).toBe(pages.at(0));
    for (const index of [-1, 1, 0.5]) {
      expect(() => pages.at(index)).toThrow("page index is not within range");
    }
    // A page of another document has no index here, even though it stands at 0 in its own.
    expect(pages.indexOf(new PdfDocument().pages.add())).toBe(-1);
  });

  // The crop box is cut down to the media box: from -50 to 300 leaves 300 across, and from 100 to
  // 9000 leaves 842 - 100 = 742 in height. A crop box without area is passed over, and corners may
  // come in either order. The inherited box is itself a reference, which has to be resolved.
  test.each([
    ["its own", "/MediaBox[0 0 612 792]", [612, 792]],
    ["the nearest node's", "", [595, 842]],
    ["that of what is shown", "/CropBox[0 0 300 400]", [300, 400]],
    ["that of what is shown and there", "/CropBox[-50 100 300 9000]", [300, 742]],
    ["the same from any corner", "/MediaBox[0 792 612 0]", [612, 792]],
    ["no empty one", "/MediaBox[0 0 612 792]/CropBox[5 5 5 5]", [612, 792]],
  ])("have a size: %s", (_, entries, [width, height]) => {
    const document = open(
      catalog,
      "<</Type/Pages/Kids[3 0 R]/Count 1/MediaBox 4 0 R>>",
      `<</Type/Page/Parent 2 0 R${entries}>>`,
      "[0 0 595 842]",
    );
    expect(document.pages.at(0).size).toEqual(new PdfSize(width, height));
    const rendered = new RenderedFile(document.saveSync());
    expect(rendered.pageSize(0)).toEqual([width, height]);
    rendered.close();
  });

  test("are no more than a person could have made", () => {
    // All 1100 nodes use object 3 as their kids, and it names the same page 1100 times. A small
    // file would thus yield 1,210,000 pages. The nodes are separate objects, so a check for nodes
    // that were already visited doesn't help.
    const nodes = Array.from({ length: 1100 }, (_, index) => `${5 + index} 0 R`);
    const document = open(
      catalog,
      `<</Type/Pages/Kids[${nodes.join(" ")}]>>`,
      `[${"4 0 R ".repeat(1100)}]`,
      "<</Type/Page>>",
      ...nodes.map(() => "<</Type/Pages/Kids 3 0 R>>"),
    );
    expect(() => document.pages.count).toThrow("The document has too many pages.");
  });

  // The page's own angle replaces the inherited 90 instead of adding to it, and is brought into
  // the range from 0 to 270: -90 becomes 270 and 450 becomes 90.
  test.each([
    ["", 90],
    ["/Rotate -90", 270],
    ["/Rotate 360", 0],
    ["/Rotate 450", 90],
    ["/Rotate 180", 180],
  ])("are turned by their own or the nearest node's angle: %s", (entries, degrees) => {
    const document = open(
      catalog,
      "<</Type/Pages/Kids[3 0 R]/Count 1/Rotate 90>>",
      `<</Type/Page/Parent 2 0 R${entries}>>`,
    );
    expect(document.pages.at(0).rotation).toBe(`rotateAngle${degrees}`);
  });
});

describe("a page inserted into a loaded document", () => {
  test("is found again however many were inserted at its place", () => {
    // The kids name one page twice, and it counts as two: 2 + 600 = 602.
    const document = open(catalog, "<</Type/Pages/Kids[3 0 R 3 0 R]>>", "<</Type/Page>>");
    for (let i = 0; i < 600; i++) document.pages.insert(1);
    expect(new PdfDocument({ inputBytes: document.saveSync() }).pages.count).toBe(602);
  });

  // The root's rotation and small box are a trap for the inserted page, which would inherit both
  // if it had no entries of its own. Index 2 falls on the border between the inner node and the
  // page beside it.
  const nested = [
    catalog,
    "<</Type/Pages/Count 3/Kids[3 0 R 6 0 R]/Rotate 90/MediaBox[0 0 100 100]>>",
    "<</Type/Pages/Count 2/Kids[4 0 R 5 0 R]/Parent 2 0 R>>",
    "<</Type/Page/N 1/Parent 3 0 R>>",
    "<</Type/Page/N 2/Parent 3 0 R>>",
    "<</Type/Page/N 3/Parent 2 0 R>>",
  ];

  test.each([0, 1, 2, 3])("stands where it was put: %i", (index) => {
    const document = open(...nested);
    const page = document.pages.insert(index);
    expect(document.pages.indexOf(page)).toBe(index);
    const expected: unknown[] = [1, 2, 3];
    expected.splice(index, 0, "new");
    expect(labels(document)).toEqual(expected);

    const saved = document.saveSync();
    expect(labels(new PdfDocument({ inputBytes: saved }))).toEqual(expected);
    expect(findFaults(saved)).toBe("");
    const rendered = new RenderedFile(saved);
    expect(rendered.pageCount).toBe(4);
    // Neither the root's 100 by 100 box nor its quarter turn may show on the new page.
    expect(rendered.pageSize(index)).toEqual([595, 842]);
    rendered.close();
  });

  test("is upright, however its size is given", () => {
    const document = open(...nested);
    // The orientation decides, not the order of the numbers: without one being given the page is
    // portrait, so the longer side becomes the height.
    const page = document.pages.insert(0, new PdfPageSettings(new PdfSize(842, 595)));
    expect(page.size).toEqual(new PdfSize(595, 842));
    const rendered = new RenderedFile(document.saveSync());
    expect(rendered.pageSize(0)).toEqual([595, 842]);
    rendered.close();
  });

  // A renderer may trust /Count and the type of the root, so adding a page has to leave a sound
  // tree behind. A lone page in place of the root must be kept as the first page.
  test.each([
    ["leads to nothing", ["<</Type/Catalog/Pages 9 0 R>>"], ["new"]],
    ["leads to a page", [catalog, "<</Type/Page/N 1/MediaBox[0 0 9 9]>>"], [1, "new"]],
    ["counts wrongly", [catalog, "<</Type/Pages/Count 0/Kids[3 0 R]>>", "<</N 1>>"], [1, "new"]],
  ])("is found by others where the catalog %s", (_, objects, expected) => {
    const document = open(...objects);
    document.pages.add();
    const saved = document.saveSync();
    expect(labels(new PdfDocument({ inputBytes: saved }))).toEqual(expected);
    const rendered = new RenderedFile(saved);
    expect(rendered.pageCount).toBe(expected.length);
    rendered.close();
  });
});

describe("the pages of a new document", () => {
  test("follow its settings as they change", () => {
    const document = new PdfDocument();
    const { pages, pageSettings, sections } = document;
    // The default margins take 40 from each side: 595 - 80 = 515 and 842 - 80 = 762.
    expect(pages.add().clientSize).toEqual(new PdfSize(515, 762));
    pages.add();
    pageSettings.size = new PdfSize(200, 100);
    pageSettings.rotate = "rotateAngle90";
    pages.add();
    pageSettings.orientation = "landscape";
    pages.add();
    pageSettings.rotate = "rotateAngle0";
    pages.add();
    // The first two pages share a section, and each of the three later changes starts another.
    // Portrait turns 200 by 100 into 100 by 200, which the quarter turn shows as 200 by 100;
    // landscape then swaps that, and the last page is landscape without a turn.
    expect(sections.count).toBe(4);

    const rendered = new RenderedFile(document.saveSync());
    const sizes = [0, 1, 2, 3, 4].map((index) => rendered.pageSize(index));
    rendered.close();
    expect(sizes).toEqual([
      [595, 842],
      [595, 842],
      [200, 100],
      [100, 200],
      [200, 100],
    ]);
  });

  test("stand in the order of their sections", () => {
    const { pages, sections } = new PdfDocument();
    const [first, second] = [sections.add(), sections.add()];
    // The second section gets its page first, and that page must still come after those of the
    // first section.
    const last = second.pages.add();
    const [one, two] = [first.pages.add(), first.pages.add()];
    expect([...pages]).toEqual([one, two, last]);
    expect(pages.indexOf(last)).toBe(2);
    expect(second.pages.indexOf(last)).toBe(0);
    expect(() => pages.at(3)).toThrow("page index is not within range");
    expect(() => sections.at(2)).toThrow("index out of range");
    expect(() => open(catalog).sections.add()).toThrow("has no sections");
  });

  test("fix the settings of their section", () => {
    const section = new PdfDocument().sections.add();
    const { pageSettings } = section;
    pageSettings.margins.setAll(10);
    section.pages.add();
    // From the first page on, these changes must have no effect, whether made to the settings, to
    // their margins or by replacing either. The margins of 10 set before it do count: 595 - 20 =
    // 575.
    pageSettings.size = new PdfSize(1, 2);
    pageSettings.margins.left = 0;
    pageSettings.margins = new PdfMargins();
    section.pageSettings = new PdfPageSettings(new PdfSize(1, 2));
    expect(section.pages.at(0).size).toEqual(new PdfSize(595, 842));
    expect(section.pages.at(0).clientSize).toEqual(new PdfSize(575, 822));
  });
});
