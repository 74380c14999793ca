/*
 * Checks how a CrossTable settles on the section to start from when startxref is inexact, absent
 * or counted from another origin. Files are built with FileText, then their text is altered or cut
 * before openFile reads it. The version of object 2 that comes back shows which section won, and
 * startCrossReference must report the place found, not the one stated. Files with no usable
 * section are refused with an error.
 */
import { describe, expect, test } from "vitest";
import { FileText, openFile, plain, rows, twoObjects } from "./loaded-file.ts";

describe("the newest section is found", () => {
  test.each([
    ["a few bytes behind the stated offset", (start: number) => start - 3],
    ["when the offset lies beyond the file", () => 99999],
    ["when the offset leads into an object", () => 30],
  ])("%s", (_, state) => {
    const text = twoObjects().table("/Root 1 0 R", [1, 2]);
    // The table begins at byte 62, so the stated offsets are 59, a little too early, 99999, and
    // 30, which lies within object 1 (bytes 9 to 40).
    const stated = text.text.replace(/startxref\n\d+/, `startxref\n${state(text.offsets[0])}`);
    const file = openFile(stated);
    expect(plain(file.getObject(2))).toBe("(two)");
    expect(file.startCrossReference).toBe(text.offsets[0]);
  });

  test.each([
    ["from the header", 1020],
    ["from the start of the file", 0],
  ])("behind other data, with offsets that count %s", (_, origin) => {
    // The header lies across a multiple of 1,024.
    const text = new FileText(`${"-".repeat(1019)}\n%PDF-1.4\n`).object(1, "(one)");
    // With 1020 as the origin, object 1 is listed at 9, and with 0 at 1029. The table must find
    // out which is meant, and headerOffset shows what it chose.
    text.table("", [1], origin);
    text.object(2, "(two)").table(`/Prev ${text.offsets[0]}`, [2], origin);
    const file = text.open();
    expect([file.headerOffset, file.startCrossReference]).toEqual([origin, text.offsets[0]]);
    expect([1, 2].map((number) => plain(file.getObject(number)))).toEqual(["(one)", "(two)"]);
  });

  test("before the header, from which nothing can count then", () => {
    // The table is at byte 24 and the header comes after it. An offset counted from the header
    // would have to be negative, so the origin must be 0.
    const text = new FileText("% A header that is none\n").table("", []);
    const file = openFile(`${text.text}%PDF-1.7`);
    expect([file.headerOffset, file.startCrossReference]).toEqual([0, text.offsets[0]]);
  });

  test("in an update that lacks its last lines", () => {
    // The end text says where to cut, and the root decides whether the last trailer can pass for
    // that of a full section.
    const value = (end: string, root = "/Root 1 0 R") => {
      const text = twoObjects().table("", [1, 2]);
      text.object(2, "(new)").table(`${root}/Prev ${text.offsets[0]}`, [2]);
      const file = text.text.slice(0, text.text.lastIndexOf(end));
      return plain(openFile(file).getObject(2));
    };
    expect([value("%%EOF"), value("startxref")]).toEqual(["(new)", "(new)"]);
    // In a file made for the web this is the second half of its one table.
    expect(value("startxref", "")).toBe("(two)");
  });

  test("at the beginning of a file made for the web that lacks its end", () => {
    const text = new FileText().object(5, "<</Linearized 1>>").object(1, "(one)");
    const entries = "/Type/XRef/Root 1 0 R/W[1 1 0]/Index[1 1]";
    text.stream(6, entries, rows(1, text.offsets[1])).object(2, "(two)");
    text.stream(7, "/Type/XRef/W[1 1 0]", "");
    // Cuts into the dictionary of section 7, which leaves section 6, the one with a /Root, to
    // supply the trailer. That section doesn't list object 2, so it has to be found by a search.
    const file = openFile(text.text.slice(0, text.text.lastIndexOf("/W")));
    expect(plain(file.trailer)).toMatchObject({ Root: "1 0 R" });
    expect(plain(file.getObject(2))).toBe("(two)");
  });

  test("before an update that was cut short", () => {
    // The new object 2 is complete, but the table that would list it breaks off within its row, so
    // the version of the last finished section holds.
    const text = twoObjects().table("", [1, 2]).object(2, "(new)").text;
    expect(plain(openFile(`${text}xref\n2 1\n00000`).getObject(2))).toBe("(two)");
  });
});

// In the last two files the offset 9 is right, as the header takes nine bytes; it is the rows that
// can't be read.
test.each([
  ["Could not find valid signature (%PDF-)", "no such file"],
  ["Invalid cross reference table.", "%PDF-1.7\n1 0 obj null endobj"],
  ["Invalid cross reference table.", "%PDF-1.7\nxref\n0 1\ngarbage\nstartxref\n9\n%%EOF"],
  [
    "Invalid cross reference table.",
    "%PDF-1.7\nxref\n0 1\n0 0<<0 n\ntrailer<<>>startxref\n9\n%%EOF",
  ],
])("refuses a file with %j", (message, text) => {
  expect(() => openFile(text)).toThrow(message);
});
