/*
 * Feeds short content streams to ContentReader and compares what it finds, written back as text.
 * Each call of next returns an operator, whose operands are then taken from the reader, until
 * undefined marks the end. Junk is dropped without an error, and a last test bounds the time that
 * this takes.
 */
import { expect, test } from "vitest";
import { measureProcessor } from "../../../../tools/testing/processor-time.ts";
import { latin1Bytes, latin1Text } from "../../src/bytes.ts";
import { type ContentOperand, ContentReader } from "../../src/content/content-reader.ts";

function show(operand: ContentOperand): string {
  // Byte strings come first because they are objects too, and the check for a value below is meant
  // for names.
  if (operand instanceof Uint8Array) return `(${latin1Text(operand)})`;
  if (Array.isArray(operand)) return `[${operand.map(show).join(" ")}]`;
  return typeof operand === "object" && "value" in operand ? `/${operand.value}` : String(operand);
}

function read(content: string): string[] {
  const reader = new ContentReader(latin1Bytes(content));
  const found: string[] = [];
  for (let operator = reader.next(); operator !== undefined; operator = reader.next()) {
    found.push([...reader.operands.map(show), operator].join(" "));
  }
  return found;
}

const image = "BI /W 4 /H 4 ID";

// Image data is skipped and its EI is not reported. An EI followed by \x02 or by a non-ASCII byte
// after the space still belongs to the data, while a NUL after it ends the image.
test.each([
  ["operators next to their operands", "BT/F1 12Tf(a(b)\\))Tj", ["BT", "/F1 12 Tf", "(a(b))) Tj"]],
  ["an array", "[(A)-120<42>0 0]TJ", ["[(A) -120 (B) 0 0] TJ"]],
  ["zeros before a word that begins with R", "1 0 0 RG", ["1 0 0 RG"]],
  ["words that begin like values", "f* n nn", ["f*", "n", "nn"]],
  ["a comment", "1 % 2 w\r3 d0", ["1 3 d0"]],
  ["stray signs and bytes", "(A) ) ] >> \xe9 \xff\xfeTj } Q", ["(A) Tj", "Q"]],
  ["an image", `${image} \x01EI\x02 EI\nQ q`, ["BI", "/W 4 /H 4 ID", "Q", "q"]],
  [
    "an image with its end in its data",
    `${image} \nEI \xe9( EI\r\n(A) Tj`,
    ["BI", "/W 4 /H 4 ID", "(A) Tj"],
  ],
  ["an image before a NUL", `${image} \x01EI\0Q\0q`, ["BI", "/W 4 /H 4 ID", "Q", "q"]],
  ["an image without an end", `${image} (abc`, ["BI", "/W 4 /H 4 ID"]],
])("reads %s", (_, content, operators) => {
  expect(read(content)).toEqual(operators);
});

test("reads a page of junk in time that grows with its length", () => {
  const time = measureProcessor(() => {
    expect(read("\xff".repeat(1_000_000))).toEqual([]);
    // No parenthesis is ever closed. Scanning to the end again from each of the 100,000 would read
    // about 200,000 bytes a time.
    expect(read("[<<(".repeat(100_000))).toEqual([]);
  });
  expect(time).toBeLessThan(5000);
});
