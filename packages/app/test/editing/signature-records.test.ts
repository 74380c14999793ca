/*
 * Holds the stored form of signatures to three promises: what is written reads back equal, bytes
 * already kept keep their meaning, and broken records throw.
 */
import { PdfPoint } from "@paperlon/engine";
import { expect, test } from "vitest";
import { readSignature, writeSignature } from "../../src/editing/signatures/signature-records.ts";

const fromHex = (hex: string) => new Uint8Array(Buffer.from(hex.replaceAll(/\s/g, ""), "hex"));

test("a signature is read as it was written", async () => {
  // The colour 0x80000000 shows that the top bit survives: taken as a signed number it would come
  // back as -2147483648.
  const signature = {
    strokes: [
      { points: [new PdfPoint(0, 12.5), new PdfPoint(200, 80)], color: 0xffe62238, width: 7.4 },
      { points: [new PdfPoint(30, 0)], color: 0x80000000, width: 0 },
    ],
    width: 200,
    height: 80,
  };
  const written = await writeSignature(signature).arrayBuffer();
  expect(readSignature(new Uint8Array(written))).toEqual(signature);
});

// Bytes that are on people's disks. No later version may read them in another way.
test("what another version left out has its default, and what it added is passed over", () => {
  const kept = fromHex(`
    04 00 02
      00 03 00000001
        04 01 02
          00 03 00000001
            04 02 02  00 02 4029000000000000  01 01 00000005
          03 00
      01 02 4054000000000000
  `);
  // Colour, line width and height have their defaults here, 0xff000000, 0.33 and 0; changing one
  // changes how kept signatures are read.
  expect(readSignature(kept)).toEqual({
    strokes: [{ points: [new PdfPoint(12.5, 5)], color: 0xff000000, width: 0.33 }],
    width: 80,
    height: 0,
  });
});

test.each([
  ["ends too early", "04 00 02 00 03 00000001"],
  ["has a point without a place", "04 00 01 00 03 00000001 04 01 01 00 03 00000001 04 02 00"],
  ["is a stroke", "04 01 00"],
  ["is empty", ""],
])("a record that %s is refused", (_, hex) => {
  // The call sits in a function so that expect can catch the error.
  expect(() => readSignature(fromHex(hex))).toThrow();
});
