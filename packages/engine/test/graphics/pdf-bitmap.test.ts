/*
 * Feeds image files built in memory to the bitmap class and checks the PDF image object it makes
 * of them: samples, colour space, masks and filter. For PNG the expected samples come from the
 * same picture that was encoded, with alpha split off into a soft mask and 16-bit samples cut to
 * 8. JPEG files are assembled from bare segments, because their data go into the document
 * undecoded and just the headers are read. Both groups also cut or alter files and expect
 * particular messages, so the order in which the readers check things matters here.
 */
import { describe, expect, test } from "vitest";
import {
  makePicture,
  makePng,
  type Picture,
  packRows,
} from "../../../../tools/testing/make-png.ts";
import { PdfBitmap } from "../../src/graphics/images/pdf-bitmap.ts";
import { type PdfDictionary, PdfStream } from "../../src/primitives/index.ts";

function numbers(dictionary: PdfDictionary, key: string): number[] | undefined {
  return dictionary.getArray(key)?.toNumbers();
}

/** The alpha of each pixel. */
function alphaOf({ element }: PdfBitmap): number[] | undefined {
  const mask = element.resolve("SMask");
  // The result is undefined without a soft mask, so "no mask" can be told from "all opaque". The
  // mask's stream holds one plain byte a pixel.
  return mask instanceof PdfStream ? [...mask.dataStream] : undefined;
}

const palette = Array.from({ length: 768 }, (_, i) => (i * 7) & 255);

describe("PNG", () => {
  // These are the bit depths that PNG allows for each colour type: 15 pairs, each tested with and
  // without interlacing.
  const cases = Object.entries({
    0: [1, 2, 4, 8, 16],
    2: [8, 16],
    3: [1, 2, 4, 8],
    4: [8, 16],
    6: [8, 16],
  })
    .flatMap(([type, bitDepths]) => bitDepths.map((bitDepth) => ({ type: Number(type), bitDepth })))
    .flatMap((kind) => [false, true].map((interlaced) => ({ ...kind, interlaced })));

  test.each(cases)("colour type $type, $bitDepth bits, interlaced: $interlaced", (kind) => {
    const picture = makePicture(kind.type, kind.bitDepth, kind.interlaced);
    // A palette has three bytes for each entry that the bit depth can address: 3 << 1 = 6 bytes
    // for one bit, 3 << 8 = 768 for eight.
    if (kind.type === 3) picture.chunks = [["PLTE", palette.slice(0, 3 << kind.bitDepth)]];
    const bitmap = new PdfBitmap(makePng(picture));

    const depth = Math.min(kind.bitDepth, 8);
    // Samples of 16 bits keep their upper byte, so 513 becomes 2. For smaller depths the shift is
    // 0.
    const samples = picture.samples.map((sample) => sample >> (kind.bitDepth - depth));
    const samplesPerPixel = samples.length / (picture.width * picture.height);
    // Types 4 and 6 store alpha as the last sample of a pixel: with four samples, at indexes 3, 7,
    // 11 and so on.
    const isAlpha = (index: number) =>
      kind.type >= 4 && index % samplesPerPixel === samplesPerPixel - 1;
    const colors = samples.filter((_, index) => !isAlpha(index));
    const { element } = bitmap;
    // Decompressing first makes the check the same for data that were taken over and data that
    // were decoded and stored again.
    expect(Buffer.from(element.getDecompressedData())).toEqual(
      Buffer.concat(packRows(colors, picture.height, depth)),
    );
    expect(element.getInt("BitsPerComponent")).toBe(depth);
    expect(alphaOf(bitmap)).toEqual(
      kind.type >= 4 ? samples.filter((_, index) => isAlpha(index)) : undefined,
    );
  });

  test("chunks of any length", () => {
    const [width, height] = [250, 250];
    const samples = Array.from({ length: 3 * width * height }, (_, index) => {
      // Scrambled values hardly compress, so the file stays above 131,072 bytes and a chunk's
      // length no longer fits 16 bits.
      return Math.imul(index ^ (index >>> 3), 0x9e3779b1) >>> 24;
    });
    const file = makePng({ ...makePicture(2, 8), width, height, samples });
    // Two of them have the data.
    expect(file.length).toBeGreaterThan(2 * 0x1_0000);
    const { element } = new PdfBitmap(file);
    expect(Buffer.from(element.getDecompressedData()).equals(Buffer.from(samples))).toBe(true);
  });

  test("data that a document can hold are not coded anew", () => {
    const file = makePng(makePicture(2, 8));
    const { element } = new PdfBitmap(file);
    expect(element.compress).toBe(false);
    expect(element.getName("Filter")).toBe("FlateDecode");
    expect(element.getDictionary("DecodeParms")?.getInt("Colors")).toBe(3);
    expect(numbers(element, "Decode")).toEqual([0, 1, 0, 1, 0, 1]);
    // The file has the same data in two chunks.
    const data = Buffer.from(element.dataStream);
    // The chunks are joined into one stream, which is not found in the file as a whole, since a
    // checksum and a chunk header lie in between. Each half is, which shows that the compressed
    // bytes were not touched.
    const middle = data.length >> 1;
    expect(Buffer.from(file).includes(data.subarray(0, middle))).toBe(true);
    expect(Buffer.from(file).includes(data.subarray(middle))).toBe(true);
  });

  test.each([false, true])("transparent palette entries, interlaced: %s", (interlaced) => {
    const picture = makePicture(3, 4, interlaced);
    const alphaOfEntry = [0, 255, 0];
    picture.chunks = [
      ["PLTE", palette.slice(0, 48)],
      ["tRNS", alphaOfEntry],
    ];
    // The tRNS chunk may be shorter than the palette. Entry 1 has its 255, entries 0 and 2 are
    // transparent, and entry 3 onwards counts as opaque.
    expect(alphaOf(new PdfBitmap(makePng(picture)))).toEqual(
      picture.samples.map((entry) => alphaOfEntry[entry] ?? 255),
    );
  });

  test("an opaque palette needs no mask", () => {
    const chunks: Picture["chunks"] = [
      ["PLTE", palette.slice(0, 48)],
      ["tRNS", [255, 255]],
    ];
    const { element } = new PdfBitmap(makePng({ ...makePicture(3, 4), chunks }));
    // The chunk is present but holds nothing below 255, so the extra image is left out.
    expect(element.containsKey("SMask")).toBe(false);
  });

  test("a transparent colour", () => {
    const rgb: Picture = { ...makePicture(2, 8), chunks: [["tRNS", [0, 1, 0, 2, 0, 255]]] };
    // The chunk holds one 16-bit value a channel, here 1, 2 and 255. The Mask entry wants a lowest
    // and a highest value for each, so every number appears twice.
    expect(numbers(new PdfBitmap(makePng(rgb)).element, "Mask")).toEqual([1, 1, 2, 2, 255, 255]);

    // Colours that differ in their lower bits only are told apart, though these bits are dropped.
    const gray: Picture = {
      width: 3,
      height: 1,
      colorType: 0,
      bitDepth: 16,
      samples: [513, 512, 513],
    };
    // The bytes 2 and 1 mean 2 * 256 + 1 = 513. Cut to 8 bits, 513 and 512 are both 2, and a
    // colour mask would hide the middle pixel as well; the comparison has to come before the cut
    // and gives a soft mask.
    gray.chunks = [["tRNS", [2, 1]]];
    expect(alphaOf(new PdfBitmap(makePng(gray)))).toEqual([0, 255, 0]);
  });

  test("a palette keeps its colours as they are, with a colour profile chunk too", () => {
    const chunks: Picture["chunks"] = [
      ["sRGB", [0]],
      ["PLTE", palette],
    ];
    const { element } = new PdfBitmap(makePng({ ...makePicture(3, 8), chunks }));
    // An indexed colour space lists its base, then the highest index: 255 for 256 entries. The
    // sRGB chunk must not replace the plain base.
    const [, base, highest] = element.getArray("ColorSpace")!.elements;
    expect(base).toMatchObject({ value: "DeviceRGB" });
    expect(highest).toMatchObject({ value: 255 });
  });

  describe("damaged files", () => {
    const file = Buffer.from(makePng(makePicture(2, 8)));
    const withHeader = (at: number, ...bytes: number[]) => {
      const copy = Buffer.from(file);
      // The header's fields start at byte 16, after the signature (8), the chunk's length (4) and
      // its type (4). Width is at 0, height at 4, bit depth at 8 and colour type at 9. The chunk's
      // checksum stays as it was, so these cases need a reader that does not stop at it.
      copy.set(bytes, 16 + at);
      return copy;
    };
    const dataStart = file.indexOf("IDAT") + 4;

    // The cut between chunks falls before the second chunk's length field, so everything left is
    // complete and just the amount is short. The header bytes 0, 0, 1, 0 ask for 256 rows, and
    // 127, 255, 255, 255 for 2,147,483,647.
    test.each([
      ["cut in the header", file.subarray(0, 20), "Insufficient data"],
      ["cut before the data", file.subarray(0, dataStart), "Insufficient data"],
      ["cut in the data", file.subarray(0, dataStart + 200), "Insufficient data"],
      [
        "cut between two chunks of data",
        file.subarray(0, file.lastIndexOf("IDAT") - 4),
        "Insufficient data",
      ],
      ["more rows than there are data", withHeader(4, 0, 0, 1, 0), "Insufficient data"],
      [
        "an absurd size",
        withHeader(0, 127, 255, 255, 255, 127, 255, 255, 255),
        "The decoded data are too large.",
      ],
      ["no width", withHeader(0, 0, 0, 0, 0), "Invalid/Unsupported image stream"],
      ["no bits", withHeader(8, 0), "Invalid/Unsupported image stream"],
      ["a palette type without a palette", withHeader(8, 8, 3), "Invalid/Unsupported image stream"],
    ])("%s", (_, data, message) => {
      expect(() => new PdfBitmap(data)).toThrow(message);
    });

    test("pixels that share bytes, each with an alpha of its own", () => {
      const chunks: Picture["chunks"] = [
        ["PLTE", palette.slice(0, 6)],
        ["tRNS", [0]],
      ];
      const small = Buffer.from(makePng({ ...makePicture(3, 1), chunks }));
      // At one bit a pixel, 40,000 by 40,000 pixels take 5,000 bytes a row, 200 million in all.
      // The alpha needs a byte for each pixel, 1.6 billion, so the limit has to count the mask
      // too.
      small.writeUInt32BE(40_000, 16);
      small.writeUInt32BE(40_000, 20);
      expect(() => new PdfBitmap(small)).toThrow("The decoded data are too large.");
    });

    test("a file that lacks only its end is whole", () => {
      // The end chunk is 12 bytes long: length, type and checksum, without data. Its absence does
      // no harm once the rows are complete.
      expect(new PdfBitmap(file.subarray(0, -12)).width).toBe(13);
    });

    test("data behind the last row are left alone", () => {
      const picture = { ...makePicture(6, 8), height: 11 };
      const taller = Buffer.from(makePng(picture));
      // The header now promises 5 rows while the data hold more. The result is 13 pixels * 5 rows
      // * 3 colour bytes, with the alpha kept apart.
      taller.writeUInt32BE(5, 20);
      expect(new PdfBitmap(taller).element.dataStream.length).toBe(13 * 5 * 3);
    });
  });
});

describe("JPEG", () => {
  // A JPEG segment's length is big-endian and counts its own two bytes, hence the + 2.
  const segment = (marker: number, ...data: number[]) => [
    0xff,
    marker,
    (data.length + 2) >> 8,
    (data.length + 2) & 255,
    ...data,
  ];
  const start = [0xff, 0xd8];
  // The height comes before the width, so these bytes describe an image 40 wide and 30 high.
  const frame = (marker: number, components = 3) =>
    segment(marker, 8, 0, 30, 0, 40, components, ...new Array(components * 3).fill(1));
  const scan = [...segment(0xda, 1, 1, 0, 0, 63, 0), 1, 2, 3, 0xff, 0xd9];
  const fileInfo = segment(0xe0, 74, 70, 73, 70, 0, 1, 1, 0, 0, 1, 0, 1, 0, 0);

  function exif(orientation: number, littleEndian: boolean): number[] {
    // One byte carries the value and the others are zero, so these helpers serve for values below
    // 256 only.
    const short = (value: number) => (littleEndian ? [value, 0] : [0, value]);
    const long = (value: number) => (littleEndian ? [value, 0, 0, 0] : [0, 0, 0, value]);
    const order = littleEndian ? 0x49 : 0x4d;
    const tag = littleEndian ? [18, 1] : [1, 18];
    // The directory starts at offset 8 and has one entry, the orientation. Its two-byte value sits
    // at the front of a four-byte field, hence the padding zeros, and the closing long says that
    // no directory follows.
    return segment(
      0xe1,
      ...Buffer.from("Exif\0\0"),
      ...[order, order, ...short(42), ...long(8), ...short(1)],
      ...[...tag, ...short(3), ...long(1), ...short(orientation), 0, 0],
      ...long(0),
    );
  }

  // Orientations 5 to 8 lay the image on its side, so width and height are reported swapped: 30 by
  // 40.
  test.each([
    { orientation: 1, rotation: 0, size: [40, 30] },
    { orientation: 2, rotation: 0, size: [40, 30], isMirrored: true },
    { orientation: 3, rotation: 180, size: [40, 30] },
    { orientation: 4, rotation: 180, size: [40, 30], isMirrored: true },
    { orientation: 5, rotation: 270, size: [30, 40], isMirrored: true },
    { orientation: 6, rotation: 90, size: [30, 40] },
    { orientation: 7, rotation: 90, size: [30, 40], isMirrored: true },
    { orientation: 8, rotation: 270, size: [30, 40] },
  ])("orientation $orientation", ({ orientation, rotation, size, isMirrored = false }) => {
    for (const littleEndian of [false, true]) {
      const head = [...start, ...fileInfo, ...exif(orientation, littleEndian)];
      const bitmap = new PdfBitmap(Uint8Array.from([...head, ...frame(0xc0), ...scan]));
      expect(bitmap).toMatchObject({ rotation, isMirrored });
      expect([bitmap.width, bitmap.height]).toEqual(size);
    }
  });

  test("damaged orientation data mean no rotation", () => {
    const whole = exif(6, false);
    // The marker and length take the first 4 bytes and are made anew to fit each cut. The last 6
    // bytes are padding and the closing offset; stopping before them means that even the longest
    // cut lacks part of the orientation value, which would otherwise give 90.
    for (let length = 4; length < whole.length - 6; length++) {
      const cut = segment(0xe1, ...whole.slice(4, length));
      const bitmap = new PdfBitmap(Uint8Array.from([...start, ...cut, ...frame(0xc0), ...scan]));
      expect(bitmap.rotation, `${length} bytes`).toBe(0);
    }
  });

  test.each([
    { components: 1, colorSpace: "DeviceGray", decode: [0, 1] },
    { components: 3, colorSpace: "DeviceRGB", decode: [0, 1, 0, 1, 0, 1] },
    { components: 4, colorSpace: "DeviceCMYK", decode: [1, 0, 1, 0, 1, 0, 1, 0] },
  ])("$colorSpace, progressive, goes in as it is", ({ components, colorSpace, decode }) => {
    // The stray bytes between two segments must be skipped in the search for the next marker, yet
    // they stay in the stored data. Marker 0xc2 stands for a progressive frame.
    const file = Uint8Array.from([
      ...start,
      ...fileInfo,
      ...[7, 0xff, 0, 0xff],
      ...frame(0xc2, components),
      ...scan,
    ]);
    const expected = file.slice();
    const { element } = new PdfBitmap(file);
    // Wiping the input after the bitmap is made proves that the bitmap has bytes of its own.
    file.fill(0);
    expect(element.dataStream).toEqual(expected);
    expect(element.compress).toBe(false);
    expect(element.getName("Filter")).toBe("DCTDecode");
    expect(element.getName("ColorSpace")).toBe(colorSpace);
    expect(numbers(element, "Decode")).toEqual(decode);
    expect([element.getInt("Width"), element.getInt("Height")]).toEqual([40, 30]);
  });

  // The file segment that is cut announces 16 bytes but has 7 of them left. The last case claims a
  // length of 1, less than the two bytes of the length itself.
  test.each([
    ["no JPEG", [0xff], "Invalid/Unsupported image stream"],
    ["only a start", start, "invalid offset"],
    ["cut in a segment", [...start, ...fileInfo.slice(0, 9)], "invalid offset"],
    [
      "a segment without room for its length",
      [...start, 0xff, 0xe0, 0, 1],
      "Error decoding JPEG image",
    ],
  ])("%s", (_, bytes, message) => {
    expect(() => new PdfBitmap(Uint8Array.from(bytes))).toThrow(message);
  });
});
