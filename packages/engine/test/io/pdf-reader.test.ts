/*
 * Checks how PdfReader cuts bytes into tokens and finds words in either direction. An empty token
 * marks the end of the input, and a search without a result gives -1.
 */
import { expect, test } from "vitest";
import { latin1Bytes } from "../../src/bytes.ts";
import { PdfReader } from "../../src/io/pdf-reader.ts";

const readerOf = (text: string, position = 0) => new PdfReader(latin1Bytes(text), position);

// A slash is a token apart from its name. The bytes 0x0B and 0xA0 separate tokens, whereas a zero
// byte is a token itself.
test.each([
  ["/Helv 12 Tf\x0b0\xa0g", ["/", "Helv", "12", "Tf", "0", "g", ""]],
  ["  <</A", ["<", "<", "/", "A", ""]],
  ["\0\0a", ["\0", "\0", "a", ""]],
])("cuts %j into tokens", (text, tokens) => {
  const reader = readerOf(text);
  expect(tokens.map(() => reader.getNextToken())).toEqual(tokens);
});

test("finds words in both directions, but no xref inside startxref", () => {
  const text = "startxref xref ssendstream startxref 12 xre";
  expect(readerOf(text).searchForward("xref")).toBe(10);
  expect(readerOf(text, 11).searchForward("xref")).toBe(-1);
  expect(readerOf(text).searchForward("endstream")).toBe(17);
  expect(readerOf(text, text.length).searchBack("xref")).toBe(10);
  expect(readerOf(text, text.length).searchBack("startxref")).toBe(27);
  // The second startxref takes up bytes 27 to 35. Searching back from 35 leaves out its last
  // letter, so the first one, at 0, is found.
  expect(readerOf(text, 35).searchBack("startxref")).toBe(0);
  expect(readerOf("  ", 2).searchBack("xref")).toBe(-1);
});
