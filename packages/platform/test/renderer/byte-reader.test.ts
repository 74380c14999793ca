/*
 * Compares copies out of a `ByteReader` with the same ranges of its source.
 */
import { expect, test } from "vitest";
import { ByteReader } from "../../src/renderer/byte-reader.ts";

test("reads the same bytes in steps of any size", () => {
  // 251 divides no power of two, so a mistaken offset shows: the byte at 65,536 is 25, not 0
  // again.
  const bytes = new Uint8Array(300_000).map((_, index) => index % 251);
  const reader = new ByteReader(bytes);
  // The second range crosses 65,536, the fourth crosses several of its multiples, and the last
  // stops exactly at the end.
  for (const [start, length] of [
    [0, 10],
    [65_530, 12],
    [65_530, 65_000],
    [1, 200_000],
    [131_072, 1],
    [299_990, 10],
  ]) {
    const target = new Uint8Array(length);
    reader.copy(start, target);
    expect(Buffer.compare(target, bytes.subarray(start, start + length))).toBe(0);
  }
});
