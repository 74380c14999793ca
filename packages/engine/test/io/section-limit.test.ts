/*
 * Builds files whose cross-reference streams go beyond lowered limits, and checks which objects
 * are found and whether the file was searched.
 */
import { expect, test, vi } from "vitest";
import { FileText, plain } from "./loaded-file.ts";

// Vitest moves this call above the imports, so the reader sees the lowered limits. The other
// limits stay as they are.
vi.mock("../../src/limits.ts", async (importOriginal) => ({
  ...(await importOriginal<object>()),
  maxOlderSectionBytes: 5,
  maxObjectNumber: 20,
}));

test("what only a section tells of that isn't read any more is found all the same", () => {
  const text = new FileText();
  let previous = "";
  for (const objectNumber of [1, 2, 3, 4]) {
    text.object(objectNumber, `(${objectNumber})`);
    const offset = text.offsets[objectNumber];
    const start = text.text.length;
    // A row is 3 bytes: the type and a two-byte offset, high byte first. Two older sections thus
    // already exceed 5 bytes.
    const row = String.fromCharCode(1, offset >> 8, offset & 255);
    const entries = `/Type/XRef/W[1 2 0]/Index[${objectNumber} 1]/Size 20${previous}`;
    text.stream(objectNumber + 10, entries, row).end(start);
    previous = `/Prev ${start}`;
  }
  const file = text.open();
  expect([1, 2, 3, 4].map((objectNumber) => plain(file.getObject(objectNumber)))).toEqual([
    "(1)",
    "(2)",
    "(3)",
    "(4)",
  ]);
});

test("a section that names one object again and again is not read to its end", () => {
  const isSearched = (rows: number) => {
    const text = new FileText().object(1, "(one)");
    const start = text.text.length;
    const row = String.fromCharCode(1, text.offsets[1]);
    text.stream(2, `/Type/XRef/W[1 1 0]/Index[${"1 1 ".repeat(rows)}]`, row.repeat(rows));
    return text.end(start).open().completedEntries !== undefined;
  };
  // Twenty rows are within the object limit of 20; the twenty-first sets off the search.
  expect([isSearched(20), isSearched(21)]).toEqual([false, true]);
});
