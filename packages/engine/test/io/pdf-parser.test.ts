/*
 * Feeds short pieces of PDF syntax to PdfParser and compares the results as plain data. simple()
 * reads a single value, while parseOffset() reads an indirect object at a given place. Well-formed
 * input comes first, then damaged input that has to give as much as can be saved, then the ways in
 * which the end of a stream is found. References are kept as such, because noTable resolves
 * nothing.
 */
import { describe, expect, test } from "vitest";
import { latin1Bytes, latin1Text } from "../../src/bytes.ts";
import { PdfParser } from "../../src/io/pdf-parser.ts";
import { PdfName, PdfStream, type PdfString } from "../../src/primitives/index.ts";
import { noTable, plain } from "./loaded-file.ts";

const parserOf = (text: string, findLength?: (objectNumber: number) => number | undefined) =>
  new PdfParser(latin1Bytes(text), noTable, findLength);

// A number may begin a reference, so two more tokens decide: in [1 2 3 R 4] the 1 stands alone and
// "2 3 R" belongs together. 9007199254740993 is one more than 2 to the power of 53 and rounds to
// the even neighbour. An odd last hex digit is filled up with 0, so the final 6 becomes 0x60, a
// backquote.
test.each<[string, unknown]>([
  ["[1 2 3 R 4]", [1, "2 3 R", 4]],
  ["[1 2 3 4 R% note\n5 %\n0\nR]", [1, 2, "3 4 R", "5 0 R"]],
  ["[-.5 +7 5. 0.1 9007199254740993.0]", [-0.5, 7, 5, 0.1, 9007199254740992]],
  [
    "<</Type/Page/A 1 0 R/B true/C null/D[]>>",
    { Type: "/Page", A: "1 0 R", B: true, C: null, D: [] },
  ],
  ["(a(b)c)", "(a(b)c)"],
  ["(a\\)b\\q\\n\\101\\1)", "(a)bq\nA\x01)"],
  ["(a\\\nb\\\r\nc\\\rd\r\n)", "(abcd\r\n)"],
  ["<48 65 6c6C6>", "(Hell`)"],
  ["<FEFF00410042>", "(\xfe\xff\0A\0B)"],
  ["/A#20B#C4", "/A#20B#C4"],
])("reads %j", (source, value) => {
  expect(plain(parserOf(source).simple())).toEqual(value);
});

// A lone sign or point counts as 0, and stray brackets and unknown words vanish. In a dictionary,
// surplus values are skipped up to the next name, and a key without a usable value is dropped. The
// keyword endobj closes whatever is still open, so damage doesn't spread to the next object.
test.each<[string, unknown]>([
  ["[- 1. . --2 } ) > foo 3]", [0, 1, 0, -2, 3]],
  ["<</A foo/B 1 2 (x) /C 3>>", { B: 1, C: 3 }],
  ["<</A [1 2 >>", { A: [1, 2] }],
  ["<</A 1 /B 2 endobj 5 0 obj", { A: 1, B: 2 }],
  ["<</A 1 /B (open endobj 5 0 obj (closed)", { A: 1, B: "(open )" }],
  ["[<4", ["(@)"]],
  ["<</A 1 (/B 2 /C 3>> endobj 5 0 obj (x)", { A: 1, B: 2, C: 3 }],
  ["<<</A 1>>", { A: 1 }],
])("skips what makes no sense in %j", (source, value) => {
  expect(plain(parserOf(source).simple())).toEqual(value);
});

test("keeps the form of strings and shares no names between indirect objects", () => {
  const parser = parserOf("[<41>(A)] 1 0 obj /N endobj 2 0 obj /N endobj");
  const strings = parser.simple() as unknown as { elements: PdfString[] };
  expect(strings.elements.map((string) => string.isHex)).toEqual([true, false]);
  // Object 1 begins at 10. Object 2 begins at 28, so 27 is the blank before it, which parseOffset
  // must skip.
  const [first, second] = [10, 27].map((offset) => parser.parseOffset(offset)?.value);
  expect(first).toBeInstanceOf(PdfName);
  expect(first).not.toBe(second);
});

test("leaves out what is nested too deeply", () => {
  // Parsing that calls itself for each level could run out of stack here. The parser must also get
  // past all the closing brackets to reach /C; what becomes of /B is left open.
  const depth = 100_000;
  const source = `<</A 1/B ${"[".repeat(depth)}${"]".repeat(depth)}/C 2>>`;
  expect(plain(parserOf(source).simple())).toMatchObject({ A: 1, C: 2 });
});

describe("streams", () => {
  const read = (source: string, findLength?: (objectNumber: number) => number | undefined) => {
    const value = parserOf(source, findLength).parseOffset(0)?.value;
    return value instanceof PdfStream ? latin1Text(value.dataStream) : value;
  };

  // A stated length holds if the end of the stream follows it, even when the data contains the
  // keyword. Thus 11 covers "1 endstream", while 7 would reach into the keyword of
  // "hello\nendstream" and is given up. Data that is ended by the keyword keeps the line end
  // before it, hence "hello\n" with six characters.
  test.each([
    ["its length", "<</Length 5>>stream\r\nhello\nendstream", "hello"],
    [
      "its length, with the keyword in its data",
      "<</Length 11>>stream\n1 endstream \r\n endstream",
      "1 endstream",
    ],
    ["a length elsewhere", "<</Length 7 0 R>>stream \nhello\nendstream", "hello"],
    ["the keyword, the length being wrong", "<</Length 3>>stream\nhello\nendstream", "hello\n"],
    ["the keyword, the length being absent", "<<>>stream\rhello\nendstream", "hello\n"],
    [
      "the keyword, the length leading nowhere",
      "<</Length 8 0 R>>stream\nhello endstream",
      "hello ",
    ],
    [
      "its length, the keyword being misspelt",
      "<</Length 5>>stream\nhello\nendstrm endobj 2 0 obj<<>>stream\nendstream",
      "hello",
    ],
    [
      "their keyword, the length being a little too great",
      "<</Length 7>>stream\nhello\nendstream endobj",
      "hello\n",
    ],
    [
      "their object, the keyword being absent",
      "<<>>stream\nhello endobj 2 0 obj<<>>stream\nendstream",
      "hello ",
    ],
    ["the file, which ends too early", "<</Length 50>>stream\nhello", "hello"],
  ])("end by %s", (_, body, data) => {
    // The lookup knows object 7 alone, with the length 5; the reference to object 8 therefore
    // gives no length.
    expect(read(`1 0 obj\n${body}`, (number) => (number === 7 ? 5 : undefined))).toBe(data);
  });

  test("are views of the file", () => {
    const file = latin1Bytes("1 0 obj<</Length 2>>stream\nab\nendstream");
    const stream = new PdfParser(file, noTable).parseOffset(0)?.value as PdfStream;
    // Sharing the buffer means that no data is copied, so a change to the file's bytes would show
    // in the stream as well.
    expect(stream.dataStream.buffer).toBe(file.buffer);
  });
});
