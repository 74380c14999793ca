/*
 * Builds small PDFs in memory and checks what `findText` gives for them: how many matches there
 * are, how many lines each spans, and where its bounds lie. `open` takes raw text operators, while
 * `openLines` encodes strings of any writing. Most expected places come from `extractTextLines` on
 * the same extractor, so search is compared with extraction and not with fixed font metrics.
 */
import { expect, test } from "vitest";
import { measureProcessor } from "../../../../tools/testing/processor-time.ts";
import { PdfDocument } from "../../src/document/pdf-document.ts";
import type { TextSearchOption } from "../../src/text/page-text.ts";
import { PdfTextExtractor } from "../../src/text/pdf-text-extractor.ts";
import { buildPage, toHex } from "./build-page.ts";

/**
 * The content lands inside a text block with the font at size 10 and the start at (20, 150), so
 * callers pass only operators. Strings follow PDF syntax: brackets need a backslash, and octal
 * codes such as `\\326` arrive as escapes.
 */
const open = (content: string, entries?: string) =>
  new PdfTextExtractor(
    new PdfDocument({ inputBytes: buildPage(`BT /F 10 Tf 20 150 Td ${content} ET`, { entries }) }),
  );

// Matches may overlap: "aa" is found in "aaa" at letters 0 and 1. A run of blanks equals one
// blank, but a term that is empty or only blank finds nothing.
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
  // `Td` counts from the start of the current line, not from the end of the shown text: "brown"
  // starts at (80, 150) and "fox" at (20, 138).
  const extractor = open("(the quick) Tj 60 0 Td (brown) Tj -60 -12 Td (fox jumps) Tj");
  const [match, ...others] = extractor.findText(["Quick brown fox"]);
  expect(others).toEqual([]);
  expect(match.pageIndex).toBe(0);
  expect(match.bounds).toBe(match.boundsCollection[0]);
  const lines = extractor.extractTextLines(0);
  // The gaps are entries too, so "quick" is at 2 and "brown" at 4, although only a move separates
  // these two.
  const [quick, brown, fox] = [
    lines[0].wordCollection[2],
    lines[0].wordCollection[4],
    lines[1].wordCollection[0],
  ];
  expect([quick.text, brown.text, fox.text]).toEqual(["quick", "brown", "fox"]);
  // One rectangle per line: the first also covers the gap before "brown", the second leaves out
  // "jumps".
  const expected = [quick.bounds.union(brown.bounds), fox.bounds];
  expect(match.boundsCollection).toHaveLength(2);
  match.boundsCollection.forEach(({ x, y, width, height }, line) => {
    expect(x).toBeCloseTo(expected[line].x, 3);
    expect(y).toBeCloseTo(expected[line].y, 3);
    expect(width).toBeCloseTo(expected[line].width, 3);
    expect(height).toBeCloseTo(expected[line].height, 3);
  });
});

/** Lines of any writing; a bar stands for a gap without a blank. */
function openLines(lines: readonly string[]): PdfTextExtractor {
  // At size 10, -800 moves the next letters 8 units to the right. `T*` then goes down by the 12
  // that `TL` sets.
  const shown = lines.map((line) => `[<${line.split("|").map(toHex).join("> -800 <")}>] TJ`);
  const fonts = "/F<</Subtype/Type0/Encoding/UniGB-UCS2-H/DescendantFonts[<<>>]>>";
  const content = `BT /F 10 Tf 12 TL 20 150 Td ${shown.join(" T* ")} ET`;
  return new PdfTextExtractor(new PdfDocument({ inputBytes: buildPage(content, { fonts }) }));
}

test.each<[lines: string[], found: string[], missed: string[]]>([
  [["inter-", "national"], ["international", "inter-national", "inter- national"], ["national-"]],
  [["inter\xad", "na\xadtional"], ["international", "inter-na-tional"], ["inter national"]],
  [["1 -", "2"], ["1 - 2"], ["1 2"]],
  [["“don’t”|well‐", "known"], [`"don't" well-known`, "“don’t” well‑known"], [`"dont"`]],
  [["Œuvre ½", "1914–18"], ["oeuvre 1/2 1914-18", "œuvre ½ 1914–18"], ["oeuvre 12"]],
  [["中文", "字"], ["中文字"], []],
  [["ภาษา", "ไทย"], ["ภาษาไทย"], []],
  [["コンピュー", "タ"], ["コンピュータ"], []],
  [["東京！", "大阪"], ["東京！大阪"], []],
  [["中|文|PDF", "字 字"], ["中文PDF字", "中文 PDF 字 字"], ["PDF字字"]],
  [["ﾊﾞｽ|ガス", "a"], ["バス ガス a"], []],
  [["우리|나라", "사람"], ["우리 나라 사람", "우리 나라사람"], ["우리나라"]],
])("in the lines %j finds %j, and not %j", (lines, found, missed) => {
  const extractor = openLines(lines);
  const count = (term: string) =>
    extractor.findText([term]).map(({ boundsCollection }) => boundsCollection.length);
  // Each term must match exactly once, with two rectangles, which proves that the match crosses
  // the line break.
  expect(found.map(count)).toEqual(found.map(() => [2]));
  expect(missed.flatMap(count)).toEqual([]);
});

// Places count glyphs from 0, blanks included, and both ends belong to the match. "gros" ends
// inside "ß", so it takes in all of glyph 3. The marks of "й" and "が" make other letters, unlike
// that of "ё".
test.each<[word: string, term: string, place: [first: number, last: number] | undefined]>([
  ["Zoë", "zoe", [0, 2]],
  ["Zoe", "ZOË", [0, 2]],
  ["résumé", "sum", [2, 4]],
  ["Großer Ärger", "grosser", [0, 5]],
  ["Großer Ärger", "gros", [0, 3]],
  ["Großer Ärger", "arger", [7, 11]],
  ["Ærø x̣y", "ro xy", [1, 6]],
  ["Łódź", "lodz", [0, 3]],
  ["Мой счёт", "счет", [4, 7]],
  ["Мой счёт", "мои", undefined],
  ["がか", "か", [1, 1]],
])("in %j finds %j at the letters %j", (word, term, place) => {
  const extractor = openLines([word]);
  const glyphs = extractor.extractTextLines(0)[0].wordCollection.flatMap((each) => each.glyphs);
  const found = extractor.findText([term]).map(({ bounds: { x, right } }) => [x, right]);
  const ends = place?.map((index) => glyphs[index].bounds);
  expect(found).toEqual(ends ? [[ends[0].x, ends[1].right].map((x) => expect.closeTo(x, 3))] : []);
  const exact = { searchOption: "caseSensitive" } as const;
  // With this option accents count as well as case, so a plain `includes` predicts the result.
  expect(extractor.findText([term], exact)).toHaveLength(word.includes(term) ? 1 : 0);
  expect(extractor.findText([word], { searchOption: "both" })).toHaveLength(1);
});

test("counts the two letters that stand for one only once", () => {
  expect(openLines(["Straße"]).findText(["s"])).toHaveLength(2);
});

test("finds a word with and without a blank where letters stand only slightly apart", () => {
  // The gaps are 1.4 and 2.5 units wide. The narrow one may be read either way, the wide one only
  // as a blank, so "sin" is not found.
  const extractor = open("[(P)-140(\\(x\\) is)-250(in)] TJ");
  const counts = ["P(x)", "P (x)", "is in", "sin"].map((term) => extractor.findText([term]).length);
  expect(counts).toEqual([1, 1, 1, 0]);
});

test("finds Hebrew and Arabic words with and without their vowels, and with any alif", () => {
  // The search has to read the replacement text, since the letter shown is always "a". `FEFF`
  // marks it as UTF-16, and the move puts each word on its own line.
  const show = (word: string) => `/S<</ActualText<FEFF${toHex(word)}>>>BDC (a) Tj EMC 0 -20 Td`;
  const extractor = open(["שָׁלוֹם", "שלום", "مُحَمَّدٌ", "الإيجار"].map(show).join(" "));
  const count = (term: string) => extractor.findText([term], { searchOption: "wholeWords" }).length;
  expect(["שלום", "שָׁלוֹם", "محمد", "مُحَمَّدٌ"].map(count)).toEqual([2, 2, 1, 1]);
  expect(["الإيجار", "الايجار", "ٱلأيجار"].map(count)).toEqual([1, 1, 1]);
});

test("a match keeps its place behind ligatures and letters with another length in lower case", () => {
  // The first replacement is U+0130, whose lower case has two code units, and "ffi" has three
  // letters on one glyph. Offsets in the folded text therefore run ahead of the glyph indexes.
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
  // Within a page the order follows the terms, not the positions: "a" at 17 comes before "b" at 9.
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
  // Each `'` first moves down 9 units, so 40,000 lines need 360,000, and the media box reaches
  // that far down to hold them all.
  const extractor = open(`9 TL ${"(a a) ' ".repeat(40_000)}`, "/MediaBox[0 -360000 300 200]");
  const time = measureProcessor(() => {
    expect(extractor.findText(["a"])).toHaveLength(80_000);
  });
  expect(time).toBeLessThan(10_000);
});
