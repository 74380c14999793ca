/*
 * Runs decodeFilters over encoded bytes and compares both the data and the complete flag. Small
 * literal cases cover the text, run-length and LZW filters, while longer LZW data and predictor
 * rows are encoded here by independent code. The last group chains filters: the output of one is
 * the input of the next, damage keeps what was decoded, and one limit covers the whole chain.
 * Refused parameters and a passed limit throw instead of clearing the flag.
 */
import { deflateSync } from "node:zlib";
import { describe, expect, test } from "vitest";
import { latin1Bytes as bytes, latin1Text as text } from "../../src/bytes.ts";
import { decodeFilters, type FilterParams } from "../../src/compression/filters.ts";
import { PdfArgumentError } from "../../src/errors.ts";
import { randomBytes, wordyText } from "./samples.ts";

/**
 * Uint8Array.from wraps values modulo 256, so callers may pass negative differences: -247 becomes
 * 9.
 */
const flate = (data: ArrayLike<number>, params?: FilterParams) =>
  decodeFilters(deflateSync(Uint8Array.from(data)), [{ name: "FlateDecode", params }]);

// Data may end without its end marker and still be complete, as long as no group or run is left
// open. Bytes after a marker are ignored. A lone last hex digit counts as if a 0 followed, so 7
// becomes 0x70, "p". In run lengths, 0xfe repeats the next byte 257 - 254 = 3 times. The last LZW
// case fails on code 383, which is not in the table yet.
test.each([
  ["A85", '87cURD]i,"Ebo80~>', "Hello World!", true],
  ["ASCII85Decode", '87cUR D]i,\n"Ebo80', "Hello World!", true],
  ["A85", "87cURDZ~> 87cUR", "Hello", true],
  ["A85", "z!!!!!", "\0\0\0\0\0\0\0\0", true],
  ["A85", "87cUR87z", "HellH", false],
  ["A85", " \t\r\n", "", true],
  ["AHx", "48 65\n6C6c6F7>00", "Hellop", true],
  ["ASCIIHexDecode", "4865xx6C", "He", false],
  ["RL", "\x02abc\xfed\x80zz", "abcddd", true],
  ["RunLengthDecode", "\x02abc\xfed", "abcddd", true],
  ["RL", "\x02abc\x05de", "abcde", false],
  ["RL", "\x02abc\xfe", "abc", false],
  ["LZW", "\x80\x0b\x60\x50\x22\x0c\x0c\x85\x01", "-----A---B", true],
  ["LZWDecode", "\x80\x0b\x6f\xff", "-", false],
  ["Crypt", "as it is", "as it is", true],
])("%s makes of %j", (name, encoded, decoded, complete) => {
  const result = decodeFilters(bytes(encoded), [{ name }]);
  expect([text(result.data), result.complete]).toEqual([decoded, complete]);
});

test.each([0, 1])("LZW codes grow and start again, with /EarlyChange %i", (earlyChange) => {
  // Random bytes seldom repeat a pair, so nearly each one adds an entry, and 10,000 of them fill
  // the 3838 free places more than once.
  const data = Buffer.concat([wordyText(60_000), randomBytes(10_000)]);
  const params = { earlyChange };
  const result = decodeFilters(encodeLzw(data, earlyChange), [{ name: "LZWDecode", params }]);
  expect(result.complete).toBe(true);
  expect(data.equals(result.data)).toBe(true);
});

/** Writes the bits as text and clears the table whenever it is full. */
function encodeLzw(data: Uint8Array, earlyChange: number): Uint8Array {
  const bits: string[] = [];
  let codes = new Map<string, number>();
  let width = 9;
  const put = (code: number) => bits.push(code.toString(2).padStart(width, "0"));
  // An entry longer than one character is in the table by the time it is written, because the loop
  // extends it only when the longer string is found there.
  const putEntry = (entry: string) =>
    put(entry.length === 1 ? entry.charCodeAt(0) : (codes.get(entry) ?? 0));
  put(256);
  let entry = "";
  for (const character of text(data)) {
    if (entry === "" || codes.has(entry + character)) {
      entry += character;
      continue;
    }
    putEntry(entry);
    // The code just written still has the old width; the next one has the new. With earlyChange 1
    // the width becomes 10 when code 511 is added, with 0 when code 512 is.
    if (258 + codes.size + earlyChange >= 2 ** width && width < 12) width++;
    codes.set(entry + character, 258 + codes.size);
    entry = character;
    // Code 4095 is now taken. The clear code has to go out at 12 bits, before the width is reset,
    // or the decoder would misread what follows.
    if (codes.size === 4096 - 258) {
      put(256);
      codes = new Map();
      width = 9;
    }
  }
  putEntry(entry);
  put(257);
  return Uint8Array.from(bits.join("").match(/.{1,8}/g) ?? [], (byte) =>
    Number.parseInt(byte.padEnd(8, "0"), 2),
  );
}

describe("predictors", () => {
  const pixels = [
    { colors: 1, bitsPerComponent: 1, columns: 21 },
    { colors: 3, bitsPerComponent: 2, columns: 7 },
    { colors: 1, bitsPerComponent: 4, columns: 9 },
    { colors: 1, bitsPerComponent: 8, columns: 1 },
    { colors: 3, bitsPerComponent: 8, columns: 10 },
    { colors: 4, bitsPerComponent: 16, columns: 5 },
  ];

  test.each(pixels)("PNG rows of %o", ({ colors, bitsPerComponent, columns }) => {
    const rowLength = Math.ceil((colors * bitsPerComponent * columns) / 8);
    // Filters work on bytes, so a pixel smaller than a byte still counts as one: 3 colors of 2
    // bits give 1, while 4 of 16 bits give 8.
    const pixelLength = Math.ceil((colors * bitsPerComponent) / 8);
    // The first row has nothing above it, so each filter takes a turn there.
    for (let first = 0; first < 5; first++) {
      const plain = randomBytes(rowLength * 11);
      const filtered: number[] = [];
      for (let row = 0; row < 11; row++) {
        const filter = (first + row) % 5;
        filtered.push(filter);
        for (let k = 0; k < rowLength; k++) {
          const at = row * rowLength + k;
          const left = k >= pixelLength ? plain[at - pixelLength] : 0;
          const up = row > 0 ? plain[at - rowLength] : 0;
          const upperLeft = k >= pixelLength && row > 0 ? plain[at - rowLength - pixelLength] : 0;
          const guess = left + up - upperLeft;
          // The strict comparison settles ties in the order left, up, upper left, as PNG demands.
          // With 10, 1 and 7 the guess is 4 and the distances are 6, 3 and 3, so up wins.
          const paeth = [left, up, upperLeft].reduce((best, value) =>
            Math.abs(guess - value) < Math.abs(guess - best) ? value : best,
          );
          filtered.push(plain[at] - [0, left, up, (left + up) >> 1, paeth][filter]);
        }
      }
      const params = { predictor: 15, colors, bitsPerComponent, columns };
      expect(flate(filtered, params)).toEqual({ data: plain, complete: true });
    }
  });

  test.each(pixels)("TIFF rows of %o", ({ colors, bitsPerComponent, columns }) => {
    const toRow = (samples: number[]) => {
      const bits = samples
        .map((sample) => sample.toString(2).padStart(bitsPerComponent, "0"))
        .join("");
      return (bits.match(/.{1,8}/g) ?? []).map((byte) => Number.parseInt(byte.padEnd(8, "0"), 2));
    };
    const plain: number[] = [];
    const differences: number[] = [];
    for (let row = 0; row < 3; row++) {
      const random = randomBytes(columns * colors * 2, row + 1);
      const samples = Array.from(
        { length: columns * colors },
        (_, i) => (random[i * 2] * 256 + random[i * 2 + 1]) % 2 ** bitsPerComponent,
      );
      plain.push(...toRow(samples));
      // Differences are taken per sample of the same color, not per byte, and start again in each
      // row. With 4 bits, 3 after 9 becomes (3 - 9 + 16) % 16 = 10.
      differences.push(
        ...toRow(
          samples.map(
            (sample, i) =>
              (sample - (samples[i - colors] ?? 0) + 2 ** bitsPerComponent) % 2 ** bitsPerComponent,
          ),
        ),
      );
    }
    const params = { predictor: 2, colors, bitsPerComponent, columns };
    expect(flate(differences, params)).toEqual({ data: Uint8Array.from(plain), complete: true });
  });

  test.each([
    ["a row that is cut short", [2, 1, 2, 3, 4, 2, 1, 1], [1, 2, 3, 4]],
    ["an unknown row filter", [2, 1, 2, 3, 4, 5, 1, 1, 1, 1], [1, 2, 3, 4]],
    ["less than a row", [2, 1, 2], []],
  ])("%s ends the data", (_, filtered, decoded) => {
    // A row takes 5 bytes, the filter type and 4 samples, and only whole rows come out.
    const result = flate(filtered, { predictor: 12, columns: 4 });
    expect(result).toEqual({ data: Uint8Array.from(decoded), complete: false });
  });

  test.each([
    { predictor: 0 },
    { predictor: 16 },
    { predictor: -1 },
    { predictor: 12, columns: 0 },
  ])("%o is refused", (params) => {
    expect(() => flate([1, 2, 3], params)).toThrow(PdfArgumentError);
  });
});

describe("several filters", () => {
  const plain = bytes("abcabcabc");
  const hex = bytes(deflateSync(plain).toString("hex"));

  test("run in order, each with its own parameters", () => {
    // Filter type 2 adds the row above, so 1 2 is followed by 1 + 1 and 2 + 1. The parameters
    // belong to the second filter; applied to the first, they would spoil the stream inside.
    const twice = deflateSync(deflateSync(Uint8Array.of(2, 1, 2, 2, 1, 1)));
    const params = { predictor: 12, columns: 2 };
    expect(decodeFilters(twice, [{ name: "Fl" }, { name: "Fl", params }])).toEqual({
      data: Uint8Array.of(1, 2, 2, 3),
      complete: true,
    });
    expect(decodeFilters(hex, [{ name: "AHx" }, { name: "FlateDecode" }])).toEqual({
      data: plain,
      complete: true,
    });
  });

  test.each(["DCTDecode", "JPXDecode", "CCITTFaxDecode", "JBIG2Decode", "Unknown"])(
    "end before %s",
    (name) => {
      const filters = [
        { name: "ASCIIHexDecode" },
        { name: "FlateDecode" },
        { name },
        { name: "A85" },
      ];
      // The A85 entry must not run on data that the filter before it could not decode.
      expect(decodeFilters(hex, filters)).toEqual({ data: plain, complete: false });
    },
  );

  test("pass on what was decoded before the damage", () => {
    // The 14 digits are 7 bytes: the checksum, whose absence alone would not count as damage, and
    // 3 bytes of deflated data.
    const cut = hex.subarray(0, hex.length - 14);
    const result = decodeFilters(cut, [{ name: "AHx" }, { name: "Fl" }, { name: "Crypt" }]);
    expect(result.complete).toBe(false);
    expect(text(plain)).toContain(text(result.data));
    expect(result.data.length).toBeGreaterThan(2);
  });

  test("leave plain data that only claim to be deflated", () => {
    const params = { predictor: 12, columns: 5 };
    const result = decodeFilters(plain, [{ name: "FlateDecode", params }]);
    // The predictor is skipped as well, or it would take the first byte for a filter type.
    expect(result).toEqual({ data: plain, complete: false });
  });

  test("share one limit", () => {
    const bomb = deflateSync(deflateSync(new Uint8Array(3_000_000)));
    const filters = [{ name: "Fl" }, { name: "Fl" }];
    // The output of the first filter counts too: the inner stream takes some 3 KB, so 3,000,000 is
    // too little and 3,010,000 enough.
    expect(() => decodeFilters(bomb, filters, 3_000_000)).toThrow(PdfArgumentError);
    expect(decodeFilters(bomb, filters, 3_010_000).complete).toBe(true);
    expect(() => decodeFilters(bytes("zzz"), [{ name: "A85" }], 11)).toThrow(PdfArgumentError);
  });

  test("unpack no more together than one of them could", () => {
    const deflated = deflateSync(new Uint8Array(20_000_000));
    const [once, twice] = [[{ name: "Fl" }], [{ name: "Fl" }, { name: "Fl" }]];
    expect(decodeFilters(deflated, once).data.length).toBe(20_000_000);
    // With no limit given, the same 20,000,000 bytes that one filter may unpack are refused when
    // they sit behind two.
    expect(() => decodeFilters(deflateSync(deflated), twice)).toThrow(PdfArgumentError);
  });
});
