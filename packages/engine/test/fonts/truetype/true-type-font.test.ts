/*
 * Checks how a TrueType font is embedded in a PDF: which glyphs go into the saved subset, which
 * widths and characters are written for them, and how wide text is measured. The tests pass text
 * to a font made of a few simple glyphs. The save helper runs the font's finalSaveHooks before it
 * reads the widths, program and ToUnicode map from the PDF elements, and outlineLengths takes that
 * program apart again.
 */
import { expect, test } from "vitest";
import { latin1Text } from "../../../src/bytes.ts";
import { PdfTrueTypeFont } from "../../../src/fonts/truetype/true-type-font.ts";
import { type PdfArray, type PdfDictionary, PdfStream } from "../../../src/primitives/index.ts";
import { box, buildFont, composite, groupMap } from "./build-font.ts";

const codes = { space: 0x20, A: 0x41, emoji: 0x1f600 };

/** Glyphs: 0 missing, 1 space, 2 and 3 boxes, 4 made of 3, 5 of 4 and 2, 6 a box, 7 of itself. */
const glyphs = [
  box(0, 0, 500, 700),
  new Uint8Array(),
  box(0, 0, 100, 700),
  box(200, 0, 300, 700),
  composite({ glyph: 3 }),
  composite({ glyph: 4, x: 50 }, { glyph: 2 }),
  box(0, 0, 900, 900),
  composite({ glyph: 7 }),
];
/**
 * A range gives its first and last character and the glyph of the first, so A, B and C get 5, 6
 * and 7, and the emoji shares glyph 6 with B.
 */
const map = groupMap([codes.space, codes.space, 1], [0x41, 0x43, 5], [codes.emoji, codes.emoji, 6]);
const parts = { glyphs, cmaps: [{ platform: 3, encoding: 10, map }] };

function save(font: PdfTrueTypeFont) {
  for (const hook of font.element.finalSaveHooks) {
    hook();
  }
  const descendant = font.element.getArray("DescendantFonts")!.resolve(0) as PdfDictionary;
  const program = descendant.getDictionary("FontDescriptor")!.resolve("FontFile2") as PdfStream;
  const toUnicode = font.element.resolve("ToUnicode");
  return {
    widths: descendant.getArray("W") && flatten(descendant.getArray("W")!),
    program: program.dataStream.slice(),
    unicode: toUnicode instanceof PdfStream ? latin1Text(toUnicode.dataStream) : undefined,
  };
}

function flatten(array: PdfArray): unknown {
  return array.elements.map((item) =>
    "elements" in item ? flatten(item as PdfArray) : Number(item),
  );
}

/** The length of each glyph's outline in a font program. */
function outlineLengths(program: Uint8Array): number[] {
  // Reading the buffer from its start works because save hands over a slice, which has a buffer of
  // its own.
  const view = new DataView(program.buffer);
  const tables = new Map<string, DataView>();
  for (let at = 12; at < 12 + 16 * view.getUint16(4); at += 16) {
    const [offset, length] = [view.getUint32(at + 8), view.getUint32(at + 12)];
    tables.set(latin1Text(program, at, at + 4), new DataView(program.buffer, offset, length));
  }
  expect([...tables.keys()]).toEqual(["glyf", "head", "hhea", "hmtx", "loca", "maxp"]);
  const loca = tables.get("loca")!;
  // Short offsets are stored halved, hence the factor 2 below.
  const isShort = tables.get("head")!.getInt16(50) === 0;
  const offsets = Array.from({ length: loca.byteLength / (isShort ? 2 : 4) }, (_, i) =>
    isShort ? 2 * loca.getUint16(2 * i) : loca.getUint32(4 * i),
  );
  return offsets.slice(1).map((offset, glyph) => offset - offsets[glyph]);
}

test.each([true, false])(
  "a subset holds the glyphs used and all their parts (short: %s)",
  (isLocaShort) => {
    const font = new PdfTrueTypeFont(buildFont({ ...parts, isLocaShort }), 10);
    font.fontInternal.convertString("A");
    // Short offsets can only express even positions, so an outline of odd length takes a byte of
    // padding. A is glyph 5, made of 4 and 2, and 4 needs 3; the unused 6 and 7 become empty but
    // keep their numbers.
    const even = glyphs.map((glyph) => glyph.length + (glyph.length % 2));
    expect(outlineLengths(save(font).program)).toEqual([...even.slice(0, 6), 0, 0]);
  },
);

test("glyphs keep their characters, also when they stand in for others", () => {
  const font = new PdfTrueTypeFont(buildFont(parts), 10);
  expect(save(font)).toMatchObject({ widths: undefined, unicode: undefined });

  // Two bytes make one glyph number. The map lacks é, so the space's glyph 1 stands in, yet
  // ToUnicode must still read it as 0020.
  expect([...font.fontInternal.convertString("A😀é")]).toEqual([0, 5, 0, 6, 0, 1]);
  const first = save(font);
  expect(first.widths).toEqual([1, [250], 5, [600, 600]]);
  expect(first.unicode).toContain(
    "3 beginbfrange\r\n<0001><0001><0020>\n<0005><0005><0041>\n<0006><0006><D83DDE00>\nendbfrange",
  );

  expect(save(font)).toEqual(first);
  // C is glyph 7, which contains itself, so the search for parts must not go round forever. Its
  // width extends the run that starts at 5.
  font.fontInternal.convertString("C");
  expect(save(font).widths).toEqual([1, [250], 5, [600, 600, 600]]);
});

test("a text is as wide as its glyphs", () => {
  const font = new PdfTrueTypeFont(buildFont(parts), 10);
  // 600 + 600 + 250 thousandths at size 10 make 14.5.
  expect(font.getLineWidth("A😀é")).toBeCloseTo(14.5);
  expect(font.getTextWidth("AAA", 1, 2)).toBe(600);
  font.helper.setSize(20);
  expect(font.getLineWidth(" ")).toBeCloseTo(5);
});

test("the font's own style counts, and the lines that were asked for", () => {
  const font = new PdfTrueTypeFont(buildFont({ macStyle: 2 }), 10, { multiStyle: ["bold"] });
  expect(font.helper).toMatchObject({ styleBits: 2, isBold: true, isItalic: false });
  expect(font.element.getName("BaseFont")).toMatch(/^[A-Z]{6}\+Test#28Boxes#29$/);
});
