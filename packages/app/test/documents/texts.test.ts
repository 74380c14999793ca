/*
 * Checks the texts around a file: its time, whether a search finds its name, the characters it may
 * not have, and how a long name is shortened in a title and in a row.
 */
import { createElement } from "react";
import { renderToStaticMarkup } from "react-dom/server";
import { expect, test } from "vitest";
import { FileName } from "../../src/documents/rows/file-name.tsx";
import { convertDateTime } from "../../src/documents/rows/texts.ts";
import {
  hasSpecialCharacter,
  searchFor,
  shortenFileName,
} from "../../src/documents/store/file-name.ts";

test.each([
  [new Date(2024, 11, 3, 13, 9), "13:09 • 03/12/2024"],
  [new Date(2024, 11, 3, 0, 30), "00:30 • 03/12/2024"],
])("a time has the hours of the whole day", (time, text) => {
  expect(convertDateTime(time.getTime())).toBe(text);
});

// Accents, dotted and dotless i, and both forms of sigma don't matter to a search. A letter of its
// own does: й is и with a mark once taken apart, as が is か, so dropping marks blindly would find
// too much.
test.each([
  ["ozturk", "Öztürk.pdf", true],
  ["İZMİR", "Izmir.pdf", true],
  ["ISPARTA", "ısparta.pdf", true],
  ["lodz", "Łódź.pdf", true],
  ["don dang ky", "Đơn đăng ký.pdf", true],
  ["αθηνα", "Αθήνα.pdf", true],
  ["ΠΡΟΣ", "Προσφορά.pdf", true],
  ["счет", "Счёт.pdf", true],
  ["и", "Мой.pdf", false],
  ["й", "Мой.pdf", true],
  ["الايجار", "عقد الإيجار.pdf", true],
  ["か", "が.pdf", false],
  ["가", "각.pdf", false],
  ["की", "का.pdf", false],
])("whether a search for %s finds %s", (query, name, isFound) => {
  expect(searchFor(query)(name)).toBe(isFound);
});

test("a name has no character that file systems refuse", () => {
  expect(Array.from('a\\/:*?"<>|.').filter(hasSpecialCharacter).join("")).toBe('\\/:*?"<>|');
});

test("a title leaves out the middle of a name only where that makes it shorter", () => {
  expect(shortenFileName("Household budget.xlsx")).toBe("Household budget.xlsx");
  // These 26 characters become 12, three dots and 8, which is 23. The 21 above would grow.
  expect(shortenFileName("Household budget 2026.xlsx")).toBe("Household bu...026.xlsx");
});

test.each([
  ["short.pdf", undefined],
  ["Contract of the flat in Rome signed.pdf", "signed.pdf"],
  ["임대차계약서최종본확인용서류모음집서명완료본.pdf".normalize("NFD"), "모음집서명완료본.pdf"],
  ["確定申告書 控え（税務署提出用）.pdf", "（税務署提出用）.pdf"],
  ["عقد إيجار الشقة الجديدة signed.pdf", undefined],
])("%s keeps its end, and is read out whole", (name, end) => {
  const markup = renderToStaticMarkup(createElement(FileName, { path: `/a/${name}` }));
  // The end is the hidden span right before another one. Without a match this is undefined, as for
  // short and Arabic names.
  expect(/<span aria-hidden="true">([^<]*)<\/span><span class/.exec(markup)?.[1]).toBe(end);
  // The decomposed Korean name has to come out composed.
  expect(markup).toContain(`>${name.normalize()}</`);
});
