import { expect, test } from "vitest";
import type { DocumentWorker } from "../../src/document/document-worker.ts";
import type { PageMatches } from "../../src/text/find-text.ts";
import { PdfTextSearchResult } from "../../src/text/pdf-text-search-result.ts";
import { TextSearch } from "../../src/text/text-search.ts";
import type { TextSelection } from "../../src/text/text-selection.ts";
import type { Viewer } from "../../src/viewer.ts";

/** A worker for a document with so many matches on its pages; pages without a number can't be read. */
function find(...counts: (number | undefined)[]): TextSearch {
  const findText = (_: string, { pageNumber }: { pageNumber: number }): PageMatches => {
    const count = counts[pageNumber - 1];
    if (count === undefined) throw new Error("The page is damaged.");
    return {
      bounds: Float32Array.from({ length: 4 * count }, () => pageNumber),
      starts: Uint32Array.from({ length: count }, (_, index) => index),
      rotation: "rotateAngle0",
    };
  };
  // Being async, it turns the error of a damaged page into a rejected promise.
  const ask = async (question: (worker: unknown) => PageMatches) => question({ call: findText });
  return new TextSearch({ ask } as unknown as DocumentWorker, counts.length);
}

test("tells of matches as they are found, and passes over pages that can't be read", async () => {
  const search = find(0, 2, undefined, 1);
  const seen: unknown[] = [];
  search.addListener(() => seen.push([search.count, search.isComplete]));
  await search.start("port", () => seen.push(search.current!.pageNumber));
  // The callback runs once, with page 2, before the listener hears of that page's two matches. The
  // damaged third page adds no entry, and the search still completes.
  expect(seen).toEqual([[0, false], 2, [2, false], [3, false], [3, true]]);
});

test("finds only the last of several texts", async () => {
  const search = find(1, 1);
  const first = search.start("a", () => undefined);
  // The second search starts while the first is still under way. Both promises settle, yet the
  // count is 2, one for each page, and not 4.
  await Promise.all([first, search.start("ab", () => undefined)]);
  expect([search.count, search.currentIndex]).toEqual([2, 1]);
  search.clear();
  expect([search.count, search.currentIndex, search.current]).toEqual([0, 0, undefined]);
});

test.each([
  { what: "to the next match", isNext: true, from: 1, to: 2 },
  { what: "from the last match to the first", isNext: true, from: 5, to: 1 },
  { what: "from the first match to the last", isNext: false, from: 1, to: 5 },
  { what: "on to the reader's page", isNext: true, from: 1, readerPage: 3, to: 3 },
  { what: "on from a page without matches", isNext: true, from: 1, readerPage: 4, to: 5 },
  { what: "back from a page without matches", isNext: false, from: 5, readerPage: 2, to: 2 },
  { what: "back at the end of the document", isNext: true, from: 2, readerPage: 6, to: 5 },
  { what: "to a neighbour on the reader's page", isNext: true, from: 3, readerPage: 3, to: 4 },
])("goes $what", async ({ isNext, from, readerPage, to }) => {
  // Matches 1 and 2 are on page 1, 3 and 4 on page 3, and 5 on page 5. A reader on page 4 who goes
  // on from match 1 thus comes to 5.
  const search = find(2, 0, 2, 0, 1, 0);
  await search.start("port", () => undefined);
  while (search.currentIndex !== from) search.step(true);
  search.step(isNext, readerPage);
  expect(search.currentIndex).toBe(to);
});

test("leads through all matches where a screen shows several pages, and on from where one has scrolled", async () => {
  const result = new PdfTextSearchResult();
  // The first page stays the current one.
  const viewer = { pageNumber: 1, findPageGeometry: () => ({}), reveal: () => undefined };
  const selection = { clear: () => undefined };
  result.attach(viewer as unknown as Viewer, find(2, 2), selection as unknown as TextSelection);
  result.start("port");
  // `start` isn't awaited here, so a timer lets the promises of the search settle first.
  await new Promise((resolve) => setTimeout(resolve));
  const seen: number[] = [];
  // Nobody waits for the worker before a match is shown.
  for (let step = 0; step < 5; step++) {
    seen.push(result.currentOccurrenceIndex);
    result.nextInstance();
  }
  // Matches 3 and 4 are on page 2 while the viewer stays on page 1. Steps that began from the
  // viewer's page would not get past the first page.
  expect(seen).toEqual([1, 2, 3, 4, 1]);

  result.start("port");
  await new Promise((resolve) => setTimeout(resolve));
  // Now the reader has scrolled since the match was shown, so the next match is the first one on
  // page 2 and not match 2.
  viewer.pageNumber = 2;
  result.nextInstance();
  expect(result.currentOccurrenceIndex).toBe(3);
});
