/*
 * Checks the engine's deflate and inflate against Node's zlib, so a mistake shared by both of its
 * sides can't cancel itself out. Prefixes of four byte sources are packed by one library and
 * unpacked by the other, in both directions. Further tests cover headers, growth, damage, limits
 * and prefixes. Damage shows as a false complete beside the data decoded so far, while passing the
 * limit throws.
 */
import { constants, deflateRawSync, deflateSync, inflateSync } from "node:zlib";
import { describe, expect, test } from "vitest";
import { deflate } from "../../src/compression/deflate.ts";
import { inflate, inflatePrefix, inflateZlib } from "../../src/compression/inflate.ts";
import type { PdfCompressionLevel } from "../../src/compression/pdf-compression-level.ts";
import { PdfArgumentError } from "../../src/errors.ts";
import { fadingBytes, randomBytes, wordyText } from "./samples.ts";

/**
 * Node's deflater gets these numbers. The order of the keys matters too, since the expected
 * headers of the empty stream follow it.
 */
const levels: Record<PdfCompressionLevel, number> = {
  none: 0,
  bestSpeed: 1,
  belowNormal: 3,
  normal: 5,
  aboveNormal: 7,
  best: 9,
};
const levelNames = Object.keys(levels) as PdfCompressionLevel[];

// Around the shortest and longest match, a full block, the window and the longest stored block.
const lengths = [
  0, 1, 2, 3, 4, 257, 258, 259, 262, 16383, 16384, 16385, 32506, 32768, 32769, 65535, 65536, 65537,
  300_000,
];
const sources: Record<string, Uint8Array> = {
  "random bytes": randomBytes(300_000),
  text: wordyText(300_000),
  "one repeated byte": new Uint8Array(300_000).fill(97),
  "bytes so rare that their codes would be too long": fadingBytes(300_000),
};

describe.each(Object.keys(sources))("%s", (name) => {
  const cases = lengths.map((length) => sources[name].subarray(0, length));

  test.each(levelNames)("comes back from another inflater at level %s", (level) => {
    for (const data of cases) {
      expect(inflateSync(deflate(data, level)).equals(data), `${data.length} bytes`).toBe(true);
    }
  });

  test("comes back from another deflater", () => {
    // Z_FIXED rules out dynamic codes, Z_HUFFMAN_ONLY writes no matches, and memLevel 1 keeps
    // blocks short, so many follow one another.
    const settings = [
      ...Object.values(levels).map((level) => ({ level })),
      { strategy: constants.Z_FIXED },
      { strategy: constants.Z_HUFFMAN_ONLY },
      { memLevel: 1 },
    ];
    for (const data of cases) {
      for (const setting of settings) {
        const decoded = inflateZlib(deflateSync(data, setting));
        expect(decoded.complete).toBe(true);
        expect(Buffer.from(decoded.data).equals(data), `${data.length} bytes`).toBe(true);
      }
    }
  });
});

test("an empty stream has the header of its level, one empty block and the checksum", () => {
  const headers = levelNames.map((level) =>
    Buffer.from(deflate(new Uint8Array(0), level)).toString("hex"),
  );
  // The bytes 03 00 hold the final bit, the fixed block type and the seven zero bits of the end
  // code; 00000001 is the Adler-32 of nothing. The second byte has the level in its top two bits
  // and makes the header a multiple of 31: 0x785e is 31 * 994.
  expect(headers).toEqual([
    "7801030000000001",
    "7801030000000001",
    "7801030000000001",
    "785e030000000001",
    "785e030000000001",
    "789c030000000001",
  ]);
});

test("random bytes grow by no more than the headers of stored blocks", () => {
  const data = randomBytes(300_000);
  expect(deflate(data, "normal").length).toBeLessThan(data.length + 200);
});

describe("damaged data", () => {
  const text = Buffer.from(wordyText(50_000));
  const packed = deflateSync(text);

  test("cut anywhere, give the beginning", () => {
    let longest = 0;
    // The bound leaves out the checksum, so even the last cut lacks part of the deflated data,
    // though at most 97 bytes.
    for (let end = 0; end < packed.length - 4; end += 97) {
      const { data, complete } = inflateZlib(packed.subarray(0, end));
      expect(complete).toBe(false);
      expect(text.subarray(0, data.length).equals(data)).toBe(true);
      expect(data.length).toBeGreaterThanOrEqual(longest);
      longest = data.length;
    }
    expect(longest).toBeGreaterThan(text.length * 0.98);
  });

  test("a missing or wrong checksum and bytes after it do not matter", () => {
    const body = packed.subarray(0, -4);
    for (const trailer of [[], [1, 2], [0, 0, 0, 0], [...packed.subarray(-4), 13, 10]]) {
      const { data, complete } = inflateZlib(Buffer.concat([body, Uint8Array.from(trailer)]));
      expect(complete).toBe(true);
      expect(text.equals(data)).toBe(true);
    }
  });

  test("with flipped bits never pass a limit or hang", () => {
    for (let i = 2; i < 2000; i++) {
      const broken = Uint8Array.from(packed);
      broken[i] ^= 1 << (i & 7);
      // A match gives up to 258 bytes for no less than 2 bits, so one packed byte yields at most 4
      // * 258 = 1032.
      expect(inflateZlib(broken).data.length).toBeLessThan(packed.length * 1032);
    }
  });

  // Headers after the first are multiples of 31, so the header check can't be what fails them: 136
  // * 256 + 28 is 31 * 1124, but its window would be 64 KB.
  test.each([
    ["a wrong header checksum", [120, 157, 3, 0]],
    ["a preset dictionary", [120, 187, 3, 0]],
    ["too large a window", [136, 28, 3, 0]],
    ["a reserved block type", [120, 156, 7, 0]],
    ["a stored block whose length is not confirmed", [120, 156, 1, 1, 0, 1, 0, 65]],
    ["a distance before the beginning", [120, 156, 0x4b, 0x04, 0x12, 0x00]],
    ["a block without any code", [120, 156, 5, 0, 0, 0, 0, 0, 0, 0, 0, 0]],
  ])("%s is told", (_, bytes) => {
    expect(inflateZlib(Uint8Array.from(bytes)).complete).toBe(false);
  });
});

test("a bomb fails before it takes the memory", () => {
  const bomb = deflateRawSync(new Uint8Array(20_000_000));
  expect(() => inflate(bomb, 1_000_000)).toThrow(PdfArgumentError);
  // A limit equal to the decoded length is still enough.
  expect(inflate(bomb, 20_000_000).data.length).toBe(20_000_000);
});

test("a prefix is decoded without the rest", () => {
  const text = Buffer.from(wordyText(100_000));
  for (const level of [0, 6]) {
    const packed = deflateRawSync(text, { level });
    for (const length of [0, 1, 40_000, 65_536, 100_000]) {
      expect(text.subarray(0, length).equals(inflatePrefix(packed, length))).toBe(true);
    }
    // Asking for more than there is gives what there is, without padding or an error.
    expect(inflatePrefix(packed, 100_001).length).toBe(100_000);
  }
});
