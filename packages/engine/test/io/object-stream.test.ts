/*
 * Checks the limits on how much a small file may unpack to. Each test packs members into object
 * stream 50, lists them in cross-reference stream 51 and asks for them through getObject. Too many
 * entries, too much repeated reading and too much decoded data end in the same error.
 */
import { deflateSync } from "node:zlib";
import { describe, expect, test } from "vitest";
import { latin1Bytes, latin1Text } from "../../src/bytes.ts";
import { FileText, plain, rows } from "./loaded-file.ts";

describe("a small object stream", () => {
  const tooMuch = "The file unpacks to too much.";

  /** Object 1 and those that follow it are packed; the header says where each begins. */
  const openPacked = (offsets: readonly number[], members: string) => {
    const header = offsets.map((offset, index) => `${index + 1} ${offset} `).join("");
    const data = latin1Text(deflateSync(latin1Bytes(header + members)));
    const entries = `/Type/ObjStm/N ${offsets.length}/First ${header.length}/Filter/FlateDecode`;
    const text = new FileText().stream(50, entries, data);
    text.offsets[51] = text.text.length;
    // A packed object's row holds 2, its container 50 and its place there; the last row gives the
    // offset of stream 50 itself. Members must number fewer than 50 to keep clear of those two.
    const places = rows(...offsets.flatMap((_, index) => [2, 50, index]), 1, text.offsets[50], 0);
    const index = `/Index[1 ${offsets.length} 50 1]`;
    return text.stream(51, `/Type/XRef/W[1 1 1]${index}`, places).end(text.offsets[51]).open();
  };

  test("has no room for millions of entries", () => {
    // "[1 2] " takes six characters, so the second member, with five million numbers, begins at 6.
    const file = openPacked([0, 6], `[1 2] [${"0 ".repeat(5_000_000)}]`);
    expect(plain(file.getObject(1))).toEqual([1, 2]);
    expect(() => file.getObject(2)).toThrow(tooMuch);
    // Nobody may take a part for the whole later on.
    expect(() => file.getObject(2)).toThrow(tooMuch);
  });

  test("is not read anew for each of its objects", () => {
    // All 40 members begin at offset 0 and so share the same 2,002 characters. Three readings are
    // allowed, but going on to the sixth is too much, so the limit applies to the readings taken
    // together.
    const file = openPacked(new Array(40).fill(0), `[${"0 ".repeat(1000)}]`);
    const read = (count: number) =>
      Array.from({ length: count }, (_, index) => file.getObject(index + 1));
    expect(read(3).every((object) => object)).toBe(true);
    expect(() => read(6)).toThrow(tooMuch);
  });

  test("does not decode to any size", () => {
    const members = "(a)".padEnd(40_000_000);
    expect(() => openPacked([0], members).getObject(1)).toThrow(tooMuch);
    // Half the length is still accepted, which puts the limit for this file somewhere between 20
    // and 40 million bytes.
    expect(plain(openPacked([0], members.slice(0, 20_000_000)).getObject(1))).toBe("(a)");
  });
});
