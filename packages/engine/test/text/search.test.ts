import { expect, test } from "vitest";
import { PdfDocument } from "../../src/document/pdf-document.ts";
import type { TextSearchOption } from "../../src/text/page-text.ts";
import { PdfTextExtractor } from "../../src/text/pdf-text-extractor.ts";
import { buildPage } from "./build-page.ts";

const open = (content: string) =>
  new PdfTextExtractor(
    new PdfDocument({ inputBytes: buildPage(`BT /F 10 Tf 20 150 Td ${content} ET`) }),
  );

test.each<[text: string, term: string, option: TextSearchOption | undefined, count: number]>([
  ["The other THE.", "the", undefined, 3],
  ["The other THE.", "the", "caseSensitive", 1],
  ["The other THE", "the", "wholeWords", 2],
  ["The other THE", "THE", "both", 1],
  ["aaa", "aa", undefined, 2],
  ["a.c abc", "a.c", undefined, 1],
  ["a  \\240 b", "A B", undefined, 1],
  ["\\326l", "öl", undefined, 1],
  ["x", "", undefined, 0],
  ["x y", " ", undefined, 0],
])("in %j finds %j with %s %d times", (text, term, searchOption, count) => {
  expect(open(`(${text}) Tj`).findText([term], { searchOption })).toHaveLength(count);
});

test("finds a phrase whose words are placed apart and go on in the next line", () => {
  const extractor = open("(the quick) Tj 60 0 Td (brown) Tj -60 -12 Td (fox jumps) Tj");
  const [match, ...others] = extractor.findText(["Quick brown fox"]);
  expect(others).toEqual([]);
  expect(match.pageIndex).toBe(0);
  expect(match.bounds).toBe(match.boundsCollection[0]);
  const lines = extractor.extractTextLines(0);
  const [quick, brown, fox] = [
    lines[0].wordCollection[2],
    lines[0].wordCollection[4],
    lines[1].wordCollection[0],
  ];
  expect([quick.text, brown.text, fox.text]).toEqual(["quick", "brown", "fox"]);
  const expected = [quick.bounds.union(brown.bounds), fox.bounds];
  expect(match.boundsCollection).toHaveLength(2);
  match.boundsCollection.forEach(({ x, y, width, height }, line) => {
    expect(x).toBeCloseTo(expected[line].x, 3);
    expect(y).toBeCloseTo(expected[line].y, 3);
    expect(width).toBeCloseTo(expected[line].width, 3);
    expect(height).toBeCloseTo(expected[line].height, 3);
  });
});

test.each([
  ["Chinese", "<4E2D6587>", "<5B57>", "中文字"],
  ["Thai", "<0E200E320E290E32>", "<0E440E170E22>", "ภาษาไทย"],
])("finds %s words that go on in the next line", (_, first, second, term) => {
  const font = "<</Subtype/Type0/Encoding/UniGB-UCS2-H/DescendantFonts[<<>>]>>";
  const content = `BT /F 10 Tf 20 150 Td ${first} Tj 0 -12 Td ${second} Tj ET`;
  const file = buildPage(content, { fonts: `/F${font}` });
  const extractor = new PdfTextExtractor(new PdfDocument({ inputBytes: file }));
  expect(extractor.findText([term])[0].boundsCollection).toHaveLength(2);
});

test("a match keeps its place behind ligatures and letters with another length in lower case", () => {
  const extractor = open(
    "/S<</ActualText(\\376\\377\\1\\60)>>BDC (I) Tj EMC /S<</ActualText(ffi)>>BDC (f) Tj EMC (ne) Tj",
  );
  const [{ bounds }] = extractor.findText(["NE"]);
  const glyphs = extractor.extractTextLines(0)[0].wordCollection[0].glyphs;
  expect(glyphs.map(({ text }) => text)).toEqual(["İ", "ffi", "n", "e"]);
  expect(bounds.x).toBeCloseTo(glyphs[2].bounds.x, 3);
  expect(extractor.findText(["iffin"])[0].bounds.x).toBeCloseTo(20, 3);
});

test("gives the matches of each page term by term, or those of one page", () => {
  const document = new PdfDocument({ inputBytes: buildPage("BT /F 9 Tf 9 9 Td (b a b) Tj ET") });
  document.pages.at(0).copyTo(document);
  const extractor = new PdfTextExtractor(document);
  const places = extractor
    .findText(["a", "b"])
    .map(({ pageIndex, bounds }) => [pageIndex, Math.round(bounds.x)]);
  expect(places).toEqual([
    [0, 17],
    [0, 9],
    [0, 24],
    [1, 17],
    [1, 9],
    [1, 24],
  ]);
  expect(extractor.findText(["a"], { startPageIndex: 1 })).toHaveLength(1);
});

test("searches a page of many lines in time that grows with their number", () => {
  const extractor = open(`9 TL ${"(a a) ' ".repeat(40_000)}`);
  const begin = performance.now();
  expect(extractor.findText(["a"])).toHaveLength(80_000);
  expect(performance.now() - begin).toBeLessThan(10_000);
});
