// ISO 32000-2, 9.7 and 9.9: composite fonts and embedded font programs.

import { PdfArray } from "../../primitives/pdf-array.ts";
import { PdfDictionary } from "../../primitives/pdf-dictionary.ts";
import { PdfNumber } from "../../primitives/pdf-number.ts";
import { PdfReferenceHolder } from "../../primitives/pdf-reference-holder.ts";
import { PdfStream } from "../../primitives/pdf-stream.ts";
import { FontDictionary } from "../font-dictionary.ts";
import { PdfFontMetrics, StandardWidthTable } from "../font-metrics.ts";
import { createToUnicodeMap } from "../to-unicode-map.ts";
import { createSubsetFontProgram } from "./subset-font-program.ts";
import { TtfReader } from "./ttf-reader.ts";

const space = 0x20;

/** A TrueType font's objects in the file. What depends on the text drawn with it is made at each save. */
export class UnicodeTrueTypeFont {
  readonly reader: TtfReader;
  /** For fonts of any size, which copy them. */
  readonly metrics = new PdfFontMetrics();
  /** The font dictionary that pages refer to. */
  readonly fontDictionary: PdfDictionary = new FontDictionary();
  readonly #descendantFont = new PdfDictionary();
  /**
   * This stream and the next are referred to from the start or from the first save with glyphs on,
   * and filled again at each save.
   */
  readonly #fontProgram = new PdfStream();
  readonly #toUnicodeStream = new PdfStream();
  /** The glyphs drawn so far, each with the character it stands for. */
  readonly #usedGlyphs = new Map<number, number>();

  constructor(fontData: Uint8Array) {
    this.reader = new TtfReader(fontData);
    const { ascent, descent, familyName, postScriptName, lineGap, widthTable } =
      this.reader.metrics;
    this.metrics.ascent = ascent;
    this.metrics.descent = descent;
    this.metrics.name = familyName;
    this.metrics.postScriptName = postScriptName;
    this.metrics.lineGap = lineGap;
    this.metrics.widthTable = new StandardWidthTable(widthTable);

    // One name serves both font dictionaries and the descriptor. It is made once, so it stays the
    // same from save to save.
    const subsetName = `${createSubsetTag()}+${postScriptName}`;
    this.#fillDescendantFont(subsetName);
    this.fontDictionary.setName("Type", "Font");
    this.fontDictionary.setName("BaseFont", subsetName);
    this.fontDictionary.setName("Subtype", "Type0");
    // Codes of two bytes are taken as they are, and CIDToGIDMap below does the same for glyphs. So
    // the codes in a page are the font's own glyph numbers, which the subset must not change.
    this.fontDictionary.setName("Encoding", "Identity-H");
    this.fontDictionary.setArray("DescendantFonts", [new PdfReferenceHolder(this.#descendantFont)]);
    // The hook reads the used glyphs only when it runs, so text drawn after the construction is
    // included.
    this.fontDictionary.finalSaveHooks.push(() => this.#updateUsedGlyphs());
  }

  /** The text as it is shown, two bytes for each glyph. Its characters go into the file with the font. */
  convertString(text: string): Uint8Array {
    // This is the most that can be needed: a UTF-16 unit gives at most one glyph, and a surrogate
    // pair gives one for two units. The unused rest is cut off at the end.
    const codes = new Uint8Array(2 * text.length);
    let length = 0;
    for (let i = 0; i < text.length; i++) {
      const code = text.codePointAt(i)!;
      if (code > 0xffff) {
        i++;
      }
      const glyph = this.reader.getGlyph(code);
      // A character is left out when the font has neither it nor a space. The reader's
      // getCharWidth counts it as 0, so measured and shown text agree.
      if (glyph !== 0) {
        // The high byte comes first: glyph 0x0123 is written as 01 23. The array keeps only the
        // low eight bits of the second value.
        codes[length++] = glyph >> 8;
        codes[length++] = glyph;
        // A character that the font lacks is drawn as a space and is recorded as one, so that the
        // space's glyph doesn't get the meaning of the missing character.
        this.#setSymbol(glyph, this.reader.hasCharacter(code) ? code : space);
      }
    }
    return codes.subarray(0, length);
  }

  #setSymbol(glyph: number, character: number): void {
    const known = this.#usedGlyphs.get(glyph);
    // Of characters with the same glyph the lowest is the common one: the space, not the no-break space.
    if (known === undefined || character < known) {
      // If a glyph was first drawn for U+00A0 and then for U+0020, it ends with U+0020; the other
      // order changes nothing the second time.
      this.#usedGlyphs.set(glyph, character);
      this.fontDictionary.modify();
    }
  }

  #fillDescendantFont(subsetName: string): void {
    const systemInfo = new PdfDictionary();
    systemInfo.setString("Registry", "Adobe");
    systemInfo.setString("Ordering", "Identity");
    systemInfo.setNumber("Supplement", 0);
    const font = this.#descendantFont;
    font.setName("Type", "Font");
    font.setName("Subtype", "CIDFontType2");
    font.setName("BaseFont", subsetName);
    font.setName("CIDToGIDMap", "Identity");
    // This is the width of glyphs that "W" doesn't list. Those that were drawn are all listed
    // there at the save.
    font.setNumber("DW", 1000);
    font.addItems("FontDescriptor", new PdfReferenceHolder(this.#createDescriptor(subsetName)));
    font.addItems("CIDSystemInfo", systemInfo);
  }

  #createDescriptor(subsetName: string): PdfDictionary {
    const metrics = this.reader.metrics;
    const spaceWidth = metrics.widthTable[space];
    const top = Math.ceil(metrics.ascent + metrics.lineGap);
    const descriptor = new PdfDictionary();
    descriptor.setName("Type", "FontDescriptor");
    descriptor.setName("FontName", subsetName);
    descriptor.setNumber("Flags", this.#getDescriptorFlags());
    descriptor.setArray("FontBBox", [metrics.xMin, metrics.descent, metrics.xMax, top]);
    descriptor.setNumber("MissingWidth", spaceWidth);
    descriptor.setNumber("StemV", metrics.stemV);
    descriptor.setNumber("ItalicAngle", metrics.italicAngle);
    descriptor.setNumber("CapHeight", metrics.capHeight);
    // Readers get the values from "OS/2" here, while the font's metrics for layout have those from
    // "hhea".
    descriptor.setNumber("Ascent", metrics.winAscent);
    descriptor.setNumber("Descent", metrics.winDescent);
    descriptor.setNumber("Leading", metrics.leading);
    descriptor.setNumber("AvgWidth", spaceWidth);
    descriptor.addItems("FontFile2", new PdfReferenceHolder(this.#fontProgram));
    descriptor.setNumber("MaxWidth", spaceWidth);
    descriptor.setNumber("XHeight", 0);
    descriptor.setNumber("StemH", 0);
    return descriptor;
  }

  /**
   * Exactly one of 4, symbolic, and 32, not symbolic, is set. A bold italic font for ordinary text
   * gets 32 + 64 + 0x40000 = 262240.
   */
  #getDescriptorFlags(): number {
    const { isFixedPitch, isSymbol, macStyle } = this.reader.metrics;
    const fixedPitch = isFixedPitch ? 1 : 0;
    const symbolic = isSymbol ? 4 : 32;
    const italic = macStyle & 2 ? 64 : 0;
    const forceBold = macStyle & 1 ? 0x40000 : 0;
    return fixedPitch | symbolic | italic | forceBold;
  }

  #updateUsedGlyphs(): void {
    // The map has the glyphs in the order in which they were first drawn, but the runs of widths
    // need them ascending. Without the comparison they would be sorted as text, 10 before 9.
    const glyphs = [...this.#usedGlyphs.keys()].sort((a, b) => a - b);
    // The program is made anew from all glyphs drawn so far, so what an earlier save wrote has to
    // go first.
    this.#fontProgram.clearStream();
    this.#fontProgram.write(createSubsetFontProgram(this.reader, glyphs));
    // Even then the program has been written, with glyph 0 alone, as the descriptor refers to it.
    // Widths and text would have nothing to list.
    if (glyphs.length === 0) {
      return;
    }
    this.#descendantFont.addItems("W", this.#createWidthArray(glyphs));
    this.#toUnicodeStream.clearStream();
    this.#toUnicodeStream.write(
      createToUnicodeMap(
        glyphs.map((glyph) => [glyph, String.fromCodePoint(this.#usedGlyphs.get(glyph)!)]),
      ),
    );
    // The stream remains the same object at later saves, so one reference is enough.
    if (!this.fontDictionary.containsKey("ToUnicode")) {
      this.fontDictionary.addItems("ToUnicode", new PdfReferenceHolder(this.#toUnicodeStream));
    }
  }

  /** Each run of neighbouring glyphs: its first glyph, then the list of its widths. */
  #createWidthArray(glyphs: readonly number[]): PdfArray {
    const array = new PdfArray();
    let run = new PdfArray();
    glyphs.forEach((glyph, index) => {
      // The glyphs 3, 4 and 7 with widths of 250, 333 and 500 give 3 [250 333] 7 [500]. A repeated
      // or unsorted glyph would start a run of its own.
      if (index === 0 || glyph !== glyphs[index - 1] + 1) {
        run = new PdfArray();
        array.add(new PdfNumber(glyph));
        array.add(run);
      }
      run.add(new PdfNumber(this.reader.getGlyphWidth(glyph)));
    });
    return array;
  }
}

/** Six letters that tell subsets of the same font apart. */
function createSubsetTag(): string {
  // 65 is the letter A, and the random part goes from 0 to 25, up to Z. The same font loaded twice
  // therefore nearly always gets two different names.
  const letters = Array.from({ length: 6 }, () => 65 + Math.floor(26 * Math.random()));
  return String.fromCharCode(...letters);
}
