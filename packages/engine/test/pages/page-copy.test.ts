/*
 * Copies pages between documents and checks that the result looks like its source. One source file
 * holds a page for each peculiarity, such as a turn, a crop or a hidden layer. While the module
 * loads, those pages are copied into one new document and drawn as templates into another, and the
 * tests then compare the renderings page by page. Further tests build their own documents to look
 * at entries, fonts and file size.
 */
import { expect, test } from "vitest";
import { buildFile, stream } from "../../../../tools/testing/build-file.ts";
import { findFaults } from "../../../../tools/testing/qpdf.ts";
import { difference, RenderedFile } from "../../../../tools/testing/renderer.ts";
import { PdfDocument } from "../../src/document/pdf-document.ts";
import { PdfStandardFont } from "../../src/fonts/standard-font.ts";
import type { PdfFontFamily } from "../../src/fonts/standard-font-metrics.ts";
import { PdfTrueTypeFont } from "../../src/fonts/truetype/true-type-font.ts";
import { PdfPoint } from "../../src/geometry.ts";
import { PdfTemplate } from "../../src/graphics/pdf-template.ts";
import type { PdfPage } from "../../src/pages/pdf-page.ts";
import { PdfPageSettings } from "../../src/pages/pdf-page-settings.ts";
import { buildFont } from "../fonts/truetype/build-font.ts";
import { parseDictionary, plain } from "../io/loaded-file.ts";

// Different in every corner, with a text whose font stands on the root of the page tree.
const drawing =
  "1 0 0 rg 0 0 40 30 re f 0 0 1 rg 160 260 40 40 re f 0 1 0 rg 60 80 90 20 re f " +
  "BT /F1 24 Tf 70 120 Td (Copy me) Tj ET 0 g /Hidden gs";
/**
 * The cut comes right after "0 1 0 rg", so the second stream paints its first rectangle in a
 * colour that the first one set.
 */
const halves = [drawing.slice(0, 60), drawing.slice(60)];

/**
 * The keys become test names and the values go into the page dictionaries. The references count on
 * the order of the source's objects: 5 is the plain drawing, 6 the coded one, 7 and 8 its halves,
 * 9 the layered content and 10 the layer.
 */
const pages = {
  portrait: "/Contents 5 0 R",
  landscape: "/Contents 5 0 R/MediaBox[0 0 300 200]",
  turned: "/Contents 5 0 R/Rotate 90",
  "turned back": "/Contents 5 0 R/Rotate -90",
  cropped: "/Contents 5 0 R/CropBox[0 20 170 280.5]",
  "above and left of the origin": "/Contents 5 0 R/MediaBox[-50 -40 150 160]/Rotate 180",
  "LZW-coded": "/Contents 6 0 R",
  "in two streams": "/Contents[7 0 R 8 0 R]",
  "with a hidden layer": "/Contents 9 0 R/Resources<</Properties<</L 10 0 R>>>>",
  "in other units": "/Contents 5 0 R/UserUnit 2",
  empty: "",
};

/**
 * Ten objects come before the pages. Another object among them moves this number, and another page
 * has to be added to both /Count entries.
 */
const first = 11;
const numbers = Object.keys(pages).map((_, index) => first + index);
const source = buildFile([
  "<</Type/Catalog/Pages 2 0 R/OCProperties<</OCGs[10 0 R]/D<</OFF[10 0 R]>>>>>>",
  "<</Type/Pages/Kids[3 0 R]/Count 11/MediaBox[0 0 200 300]/Resources<</Font<</F1 4 0 R>>>>>>",
  `<</Type/Pages/Parent 2 0 R/Count 11/Kids[${numbers.map((n) => `${n} 0 R`).join(" ")}]>>`,
  "<</Type/Font/Subtype/Type1/BaseFont/Helvetica>>",
  stream("", drawing),
  stream("/Filter/LZWDecode", encodeLzw(drawing)),
  ...halves.map((half) => stream("", half)),
  stream("", "0 0 50 50 re f /OC /L BDC 50 50 99 99 re f EMC"),
  "<</Type/OCG/Name(Hidden)>>",
  ...Object.values(pages).map((entries) => `<</Type/Page/Parent 3 0 R${entries}>>`),
]);

/** Nine bits for each byte: as long as no more than 254 codes follow a clear code, their width stays. */
function encodeLzw(text: string): string {
  let bits = "";
  for (let at = 0; at < text.length; at += 250) {
    // Code 256 clears the table before each run of 250 bytes, and the bytes follow as plain codes,
    // so nothing is really compressed. The nine bits after the loop are 257, the end of the data.
    const codes = [256, ...Buffer.from(text.slice(at, at + 250))];
    bits += codes.map((code) => code.toString(2).padStart(9, "0")).join("");
  }
  bits += "100000001";
  // Codes don't end on byte borders, so the bits are regrouped by eight and the last group is
  // filled up with zeros on the right.
  return bits.replace(/.{1,8}/g, (byte) =>
    String.fromCharCode(Number.parseInt(byte.padEnd(8, "0"), 2)),
  );
}

function copyAll(copy: (page: PdfPage, target: PdfDocument) => void): Uint8Array {
  const document = new PdfDocument({ inputBytes: source });
  const target = new PdfDocument();
  for (const page of document.pages) copy(page, target);
  // The source is disposed of before the target is saved, so a copy that still had to read from it
  // would fail here.
  document.dispose();
  return target.saveSync();
}

const expected = new RenderedFile(source);

test("the sources show something", () => {
  const { pixels } = expected.render(0);
  // Without this, the comparisons below could pass by matching one blank page with another.
  expect(pixels.filter((value) => value < 128).length).toBeGreaterThan(5000);
});

const copied = new RenderedFile(copyAll((page, target) => page.copyTo(target)));
const stamped = new RenderedFile(
  copyAll((page, target) => {
    const template = page.createTemplate();
    const { width, height } = template.size;
    // The settings turn a size upright unless told otherwise, so a wide template needs landscape
    // to keep its shape.
    const settings = new PdfPageSettings(template.size, width > height ? "landscape" : "portrait");
    target.pages.add(settings).graphics.drawPdfTemplate(template, new PdfPoint(0, 0));
  }),
);

test.each(Object.keys(pages).map((name, index) => [name, index] as const))(
  "a page %s is painted like its source",
  (_, index) => {
    const picture = expected.render(index, 2);
    // A size is compared for the copy alone; the stamped page is judged by its picture.
    expect(copied.pageSize(index)).toEqual(expected.pageSize(index));
    expect(difference(picture, copied.render(index, 2))).toBe(0);
    expect(difference(picture, stamped.render(index, 2))).toBe(0);
  },
);

test("a copied page keeps how its colours mix, and the length of its units", () => {
  const group = "<</S/Transparency/CS/DeviceCMYK/I true>>";
  const inputBytes = buildFile([
    "<</Type/Catalog/Pages 2 0 R>>",
    "<</Type/Pages/Kids[3 0 R]/Count 1/MediaBox[0 0 200 300]>>",
    "<</Type/Page/Parent 2 0 R/Group 4 0 R/UserUnit 2.5>>",
    group,
  ]);
  const target = new PdfDocument();
  new PdfDocument({ inputBytes }).pages.at(0).copyTo(target);
  const { element } = new PdfDocument({ inputBytes: target.saveSync() }).pages.at(0);
  expect(element.getNumber("UserUnit")).toBe(2.5);
  // The group may have become an object of its own in the copy, so it is resolved and compared by
  // content instead of by number.
  expect(plain(element.resolve("Group"))).toEqual(plain(parseDictionary(group)));
});

test("a page can be appended to a document read from a file, its own or another", () => {
  const index = Object.keys(pages).indexOf("cropped");
  for (const isOwn of [true, false]) {
    const document = new PdfDocument({ inputBytes: source });
    const from = isOwn ? document : new PdfDocument({ inputBytes: source });
    from.pages.at(index).copyTo(document);
    const file = document.saveSync();
    expect(findFaults(file)).toBe("");
    const actual = new RenderedFile(file);
    const last = actual.pageCount - 1;
    // The last index equals the old page count exactly when one page was added. The first page is
    // compared as well, to show that appending leaves the existing ones alone.
    expect(last).toBe(expected.pageCount);
    expect(difference(expected.render(index), actual.render(last))).toBe(0);
    expect(difference(expected.render(0), actual.render(0))).toBe(0);
  }
});

test.each(["its own document", "another document"])(
  "a copy in %s stays as the page was, in a font with all the letters",
  (place) => {
    const font = new PdfTrueTypeFont(buildFont(), 10);
    const source = new PdfDocument();
    const target = place === "its own document" ? source : new PdfDocument();
    const page = source.pages.add();
    // The page is copied after each drawing. The first copy must not gain the "AA" drawn later,
    // and the second has both texts, on separate lines since they are drawn at 20 and 40. In its
    // own document the page itself comes before its copies, which is why the last two are taken.
    for (const text of ["A", "AA"]) {
      page.graphics.drawString(text, font, { location: new PdfPoint(0, 20 * text.length) });
      page.copyTo(target);
    }
    const file = new RenderedFile(target.saveSync());
    const texts = Array.from({ length: file.pageCount }, (_, index) => file.text(index));
    expect(texts.slice(-2)).toEqual(["A", "A\r\nAA"]);
  },
);

test("a page on a template keeps its fonts wherever the template is drawn", () => {
  const drawWith = (family: PdfFontFamily) => {
    const document = new PdfDocument();
    document.pages.add().graphics.drawString("abc", new PdfStandardFont(family, 20));
    return new PdfDocument({ inputBytes: document.saveSync() });
  };
  const template = new PdfTemplate(595, 842);
  const page = drawWith("courier").pages.at(0);
  template.graphics!.drawPdfTemplate(page.createTemplate(), new PdfPoint(0, 0));
  const target = drawWith("symbol");
  target.pages.at(0).graphics.drawPdfTemplate(template, new PdfPoint(0, 0));
  // If the target's Symbol font took the place of the page's Courier, the same codes would read as
  // Greek letters.
  expect(new RenderedFile(target.saveSync()).text(0)).toContain("abc");
});

test("what the pages of a document share, their copies share too", () => {
  const count = 500;
  const noise = Array.from({ length: 60_000 }, (_, i) => String.fromCharCode((i * i * 7) & 0xff));
  // A page and its content take two consecutive numbers, so the pages are 5, 7, 9 and so on.
  const kids = Array.from({ length: count }, (_, index) => 5 + 2 * index);
  const shared = buildFile([
    "<</Type/Catalog/Pages 2 0 R>>",
    `<</Type/Pages/Count ${count}/MediaBox[0 0 200 300]/Kids[${kids.map((n) => `${n} 0 R`).join(" ")}]>>`,
    "<</Type/Font/Subtype/TrueType/BaseFont/A/FontDescriptor<</Type/FontDescriptor/FontFile2 4 0 R>>>>",
    stream("", noise.join("")),
    ...kids.flatMap((number) => [
      `<</Type/Page/Parent 2 0 R/Resources<</Font<</F1 3 0 R>>>>/Contents ${number + 1} 0 R>>`,
      stream("/Filter/ASCIIHexDecode", "20".repeat(200)),
    ]),
  ]);
  const document = new PdfDocument({ inputBytes: shared });
  const target = new PdfDocument();
  for (const page of document.pages) page.copyTo(target);
  const copy = target.saveSync();
  // The font file has 60,000 bytes. Copied anew for each of the 500 pages, it would come to 30 MB,
  // far more than the tenth that the copy may grow by.
  expect(copy.length / shared.length).toBeLessThan(1.1);
  expect(findFaults(copy)).toBe("");
});
