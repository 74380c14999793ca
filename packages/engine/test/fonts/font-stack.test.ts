/*
 * Checks which letters PdfFontStack writes with its first font, which with a fallback font and
 * which as pictures, and in what order a TrueType font writes right-to-left text. The made sources
 * are handed to document.fallbackFonts, which the stack is built with, and their set of drawn
 * letters tells what no font wrote. The results are read from the saved file, by rendering it or
 * by searching its bytes. The last tests read letters back from pixels, by the height of their
 * boxes.
 */
import { expect, test } from "vitest";
import { findFaults } from "../../../../tools/testing/qpdf.ts";
import { type Picture, RenderedFile } from "../../../../tools/testing/renderer.ts";
import {
  PdfColor,
  PdfDocument,
  PdfFontStack,
  type PdfLetterSources,
  PdfRectangle,
  PdfSolidBrush,
  PdfStandardFont,
  PdfTrueTypeFont,
} from "../../src/index.ts";
import { box, buildFont, segmentMap } from "./truetype/build-font.ts";

/** A font with a box for each of some characters. */
function makeFont(characters: string, shape = (_: number) => box(0, 0, 500, 700)): Uint8Array {
  // Glyph 0 stands for missing characters, so the first character gets glyph 1. Only characters of
  // a single UTF-16 unit work here.
  const codes = Array.from(characters, (character, index) => [character.charCodeAt(0), index + 1]);
  const map = segmentMap(Object.fromEntries(codes));
  // There is one glyph more than there are characters, and shape gets -1 for glyph 0.
  const glyphs = Array.from({ length: codes.length + 1 }, (_, index) => shape(index - 1));
  return buildFont({ glyphs, widths: [600], cmaps: [{ platform: 3, encoding: 1, map }] });
}

/** Draws a square for any letters, and notes them. */
function makeSources(fontData: Uint8Array | undefined, color = [0, 0, 0]) {
  // A set keeps the order of first use and drops repeats, so "日本" written twice leaves two
  // entries.
  const drawn = new Set<string>();
  const sources: PdfLetterSources = {
    readFont: () => fontData,
    drawLetters(letters) {
      const data = Array.from({ length: 100 }, () => [...color, 255]).flat();
      const picture = {
        pixels: { width: 10, height: 10, data },
        bounds: { x: 0, y: -1, width: 1, height: 1 },
      };
      // Letters are noted when they are painted, not when they are only measured. Set.add returns
      // the set, which is truthy, so the expression gives the picture.
      return { width: 1, paint: () => drawn.add(letters) && picture };
    },
  };
  return { drawn, sources };
}

test.each([
  ["one letter that no font has", "Thanks 👍🏽", ["👍🏽"]],
  ["emoji in colour that a font has too", "Ж ☕ ❤ ❤\ufe0f", ["☕", "❤\ufe0f"]],
  ["letters of two fonts", "Caf\u00e9 Ж", []],
  ["marks that stay with their letter", "e\u0301 x\u0301 Ж\u0301", ["x\u0301", "Ж\u0301"]],
  ["words whose letters are joined", "Köln: नमस्ते दुनिया", ["नमस्ते", "दुनिया"]],
  ["the same letters again and again", "日本 – 日本", ["日", "本"]],
  ["as many letters as need several fonts", ...manyLetters()],
] as const)("writes %s", (_, text, expected) => {
  const document = new PdfDocument();
  const { drawn, sources } = makeSources(makeFont(" Ж☕❤"));
  document.fallbackFonts.use(sources);
  const font = new PdfFontStack(new PdfStandardFont("helvetica", 4), document.fallbackFonts);
  const { graphics } = document.pages.add();
  graphics.drawString(text, font, { bounds: new PdfRectangle(0, 0, 500, 700) });
  const file = document.saveSync();
  expect(findFaults(file)).toBe("");
  // Drawn letters must be readable as text too. Line ends come from wrapping, and NFC is needed
  // because e and its accent are written as one letter.
  expect(new RenderedFile(file).text(0).replaceAll("\r\n", "")).toBe(text.normalize("NFC"));
  expect([...drawn]).toEqual(expected);
});

// The font made below has the vowels of the first two rows, so it isn't for want of a glyph that
// these are drawn. In Hebrew only the letter with the vowel is drawn, in Arabic the whole word.
test.each([
  ["Hebrew letters", "\u05d0\u05d1 \u05d0\u05b8\u05d1", ["\u05d0\u05b8"]],
  ["Arabic words", "\u062f\u0631 \u062f\u064e\u0631", ["\u062f\u064e\u0631"]],
  ["Arabic letters that are drawn out", "\u0631 \u0631\u0653", ["\u0631\u0653"]],
])("%s with vowels are drawn, as fonts would put these elsewhere", (_, text, expected) => {
  const document = new PdfDocument();
  const { drawn, sources } = makeSources(
    makeFont(" \u05d0\u05d1\u05b8\u062f\u0631\ufea9\ufeaa\ufead\ufeae\u064e"),
  );
  document.fallbackFonts.use(sources);
  const font = new PdfFontStack(new PdfStandardFont("helvetica", 9), document.fallbackFonts);
  document.pages.add().graphics.drawString(text, font);
  expect([...drawn]).toEqual(expected);
});

test("keeps Latin words in their own font beside other writings, and all of them in one", () => {
  const findFonts = (text: string) => {
    const document = new PdfDocument();
    document.fallbackFonts.use(makeSources(makeFont(" abсč")).sources);
    const font = new PdfFontStack(new PdfStandardFont("helvetica", 9), document.fallbackFonts);
    document.pages.add().graphics.drawString(text, font);
    const file = new TextDecoder("latin1").decode(document.saveSync());
    // FontFile2 is the key of an embedded TrueType font, so the pair tells whether Helvetica and
    // the fallback font were used.
    return ["Helvetica", "FontFile2"].map((name) => new RegExp(`/${name}\\b`).test(file));
  };
  // Helvetica has no č, so in the third text "ab" moves to the fallback font with it. The Cyrillic
  // с of the second text is no reason to move.
  expect(["ab", "ab с", "ab č", "с"].map(findFonts)).toEqual([
    [true, false],
    [true, true],
    [false, true],
    [false, true],
  ]);
});

/**
 * Has to be a function declaration, as these are hoisted and the table above calls it while the
 * module loads. One-byte codes tell at most 256 letters apart, so 500 need more than one font.
 */
function manyLetters(): [text: string, letters: string[]] {
  const letters = Array.from({ length: 500 }, (_, index) => String.fromCharCode(0x4e00 + index));
  return [letters.join(""), letters];
}

// Half opacity over white paper gives (value + 255) / 2: 0 becomes 127 and 200 becomes 227.
test.each([
  ["black letters the colour of the text", [0, 0, 0], 1, [255, 0, 0]],
  ["others their own", [0, 200, 0], 1, [0, 200, 0]],
  ["black letters the text's opacity", [0, 0, 0], 0.5, [255, 127, 127]],
  ["others that too", [0, 200, 0], 0.5, [127, 227, 127]],
])("gives %s", (_, color, opacity, expected) => {
  const document = new PdfDocument();
  document.pageSettings.setMargins(0);
  document.fallbackFonts.use(makeSources(undefined, color).sources);
  const font = new PdfFontStack(new PdfStandardFont("helvetica", 50), document.fallbackFonts);
  const { graphics } = document.pages.add();
  graphics.setTransparency(opacity);
  graphics.drawString("日", font, { brush: new PdfSolidBrush(new PdfColor(255, 0, 0)) });
  const { width, pixels } = new RenderedFile(document.saveSync()).render(0);
  // The pixel at (25, 25), inside the square that a letter of size 50 fills, with four bytes to a
  // pixel.
  const at = 4 * (25 * width + 25);
  for (const [part, value] of expected.entries()) {
    // The renderer puts blue first, so red is at offset 2 and blue at 0.
    expect(Math.abs(pixels[at + 2 - part] - value)).toBeLessThan(3);
  }
});

/**
 * A letter's index is its height in points: at size 20, 50 units are 50 * 20 / 1000 = 1 point. The
 * blank comes first and has height 0. The last three are joined forms, which is how joined Arabic
 * arrives in the font.
 */
const letters = " abאבגד12()\ufeb3\ufefc\ufee1";

/** A font in which each of those letters is a box of its own height. */
const staircase = new PdfTrueTypeFont(
  makeFont(letters, (index) => box(0, 0, 500, 50 * index)),
  20,
);

/** The letters that stand side by side on the lines of a page, each 12 points wide. */
function readLetters({ width, pixels }: Picture, lineCount: number): string[] {
  const isDark = (x: number, y: number) => pixels[4 * (y * width + x)] < 128;
  return Array.from({ length: lineCount }, (_, line) => {
    const baseline = Math.round(line * staircase.height + staircase.baseline);
    const found = Array.from({ length: 12 }, (_, index) => {
      // Counts dark pixels upwards from the baseline in the middle of a box, which is 10 points
      // wide in a step of 12.
      let height = 0;
      while (isDark(12 * index + 5, baseline - 1 - height)) height++;
      return letters[height];
    });
    return found.join("").trimEnd();
  });
}

test.each([
  ["Hebrew", "אב (12) גד", ["דג (12) בא"]],
  ["Hebrew in a Latin line", "ab אב גד", ["ab דג בא"]],
  ["joined Arabic", "سلام", ["\ufee1\ufefc\ufeb3"]],
  ["a paragraph's lines in its own direction", "אב גד גד (ab) 12", ["דג דג בא", "12 (ab)"]],
])("a font writes %s from its first letter to its last", (_, text, expected) => {
  const document = new PdfDocument();
  document.pageSettings.setMargins(0);
  // Ten letters of 12 points fit. The last text therefore breaks before "(ab)", and its second
  // line still runs to the left although it begins in Latin letters.
  const bounds = new PdfRectangle(0, 0, 125, 0);
  document.pages.add().graphics.drawString(text, staircase, { bounds });
  const picture = new RenderedFile(document.saveSync()).render(0);
  expect(readLetters(picture, expected.length)).toEqual(expected);
});
