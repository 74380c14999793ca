/*
 * Checks into which period categorizeFiles puts a document by its time of change, and how many it
 * lists as recent, measured from a fixed moment.
 */
import { expect, test } from "vitest";
import { FileModel } from "../../src/documents/store/file-model.ts";
import { categorizeFiles } from "../../src/home/lists/categorize-files.ts";

/**
 * Months count from 0, so this is 12 March 2025, 15:30 local time, and 9 February lies 31 days
 * back.
 */
const now = new Date(2025, 2, 12, 15, 30).getTime();
const documentOf = (modified: number) =>
  new FileModel({ id: `${modified}`, file: { path: `/${modified}`, size: 0, modified } });

test.each([
  ["a minute ago", new Date(2025, 2, 12, 15, 29), "today"],
  ["at midnight", new Date(2025, 2, 12), "today"],
  ["just before midnight", new Date(2025, 2, 11, 23, 59), "yesterday"],
  ["two days ago", new Date(2025, 2, 10, 12), "last7Day"],
  ["eight days ago", new Date(2025, 2, 4, 12), "monthAgo"],
  ["31 days ago", new Date(2025, 1, 9, 15), undefined],
])("what was changed %s", (_, time, period) => {
  const sections = Object.entries(categorizeFiles([documentOf(time.getTime())], now));
  expect(sections.find(([, files]) => files.length > 0)?.[0]).toBe(period);
});

test("only the 20 newest documents are recent, the newest first", () => {
  // A minute apart, all 30 are from today, so the limit alone drops ten.
  const files = Array.from({ length: 30 }, (_, minute) => documentOf(now - minute * 60_000));
  expect(categorizeFiles(files.toReversed(), now).today).toEqual(files.slice(0, 20));
});
