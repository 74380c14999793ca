import { expect, test } from "vitest";
import { convertDateTime } from "../../src/documents/rows/texts.ts";
import { searchFor } from "../../src/documents/store/file-name.ts";

test.each([
  [new Date(2024, 11, 3, 13, 9), "13:09 • 03/12/2024"],
  [new Date(2024, 11, 3, 0, 30), "00:30 • 03/12/2024"],
])("a time has the hours of the whole day", (time, text) => {
  expect(convertDateTime(time.getTime())).toBe(text);
});

test.each([
  ["ozturk", "Öztürk.pdf", true],
  ["İZMİR", "Izmir.pdf", true],
  ["ISPARTA", "ısparta.pdf", true],
  ["lodz", "Łódź.pdf", true],
  ["don dang ky", "Đơn đăng ký.pdf", true],
  ["αθηνα", "Αθήνα.pdf", true],
  ["счет", "Счёт.pdf", true],
  ["и", "Мой.pdf", false],
  ["й", "Мой.pdf", true],
  ["か", "が.pdf", false],
  ["가", "각.pdf", false],
  ["की", "का.pdf", false],
])("whether a search for %s finds %s", (query, name, isFound) => {
  expect(searchFor(query)(name)).toBe(isFound);
});
