// ISO 32000-2, 9.7: composite fonts.

import { encodeBigEndian } from "../bytes.ts";
import { PdfArray } from "../primitives/pdf-array.ts";
import { PdfDictionary } from "../primitives/pdf-dictionary.ts";
import { cjkFamilies, createCjkMetrics, type PdfCjkFontFamily } from "./cjk-font-metrics.ts";
import { FontStyleBits, PdfFont, type PdfFontStyleOptions } from "./font.ts";
import { CjkWidthTable, type PdfFontMetrics } from "./font-metrics.ts";

/** One of the Chinese, Japanese and Korean fonts that PDF readers bring along. */
export class PdfCjkStandardFont extends PdfFont {
  readonly fontFamily: PdfCjkFontFamily;

  constructor(fontFamily: PdfCjkFontFamily, size: number, style?: PdfFontStyleOptions) {
    super();
    this.fontFamily = fontFamily;
    // The size and style go in first, since the style bits read next decide the PostScript name,
    // which the font dictionary, its descendant and the descriptor all repeat.
    this.helper.initialize(size, style);
    const { styleBits } = this.helper;
    const metrics = createCjkMetrics(fontFamily, styleBits, size);
    this.helper.metrics = metrics;

    const dictionary = new PdfDictionary();
    dictionary.setName("Type", "Font");
    dictionary.setName("Subtype", "Type0");
    dictionary.setName("BaseFont", metrics.postScriptName);
    // These encodings read two bytes for each character, so the choice is tied to the big-endian
    // bytes that `encodeText` returns.
    dictionary.setName("Encoding", cjkFamilies[fontFamily].encoding);
    dictionary.setArray("DescendantFonts", [createCidFont(fontFamily, styleBits, metrics)]);
    this.helper.fontInternals = dictionary;
  }

  /** @internal */
  override getTextWidth(text: string, start: number, end: number): number {
    // Counts in thousandths of the font size, with `end` left out: "A" followed by one Chinese
    // character gives 500 + 1000 = 1500. The two numbers have to agree with the half widths of the
    // family table and with `DW`, or text would be measured differently from how a reader sets it.
    let width = 0;
    for (let i = start; i < end; i++) width += isHalfWidth(text.charCodeAt(i)) ? 500 : 1000;
    return width;
  }

  /** @internal */
  override hasCharacter(code: number): boolean {
    // A code above 0xFFFF becomes two surrogates, neither of which is in the pattern, so the
    // answer is false.
    return letters.test(String.fromCodePoint(code));
  }

  /** @internal */
  override encodeText(text: string): Uint8Array {
    return encodeBigEndian(text);
  }

  /** @internal */
  override get placesWords(): boolean {
    return true;
  }
}

/** Latin letters, the signs that all of these fonts have, and the letters of their scripts. */
const letters =
  /[ -~\u2014-\u2026\u1100-\u11ff\u3000-\u9fff\uac00-\ud7af\uf900-\ufaff\uff00-\uffef]/;

/** Latin letters, and the narrow forms of Japanese and Korean ones. The width table knows them by the font's own codes. */
function isHalfWidth(unit: number): boolean {
  // Upper bounds are excluded: "~" (0x7e) is narrow and 0x7f is not. The full-width Latin letters,
  // such as 0xff21, lie below the second range and count 1000.
  return (unit >= 0x20 && unit < 0x7f) || (unit >= 0xff61 && unit < 0xffdd);
}

/**
 * Builds the descendant font, which carries the widths and the character collection that the outer
 * font lacks.
 */
function createCidFont(
  fontFamily: PdfCjkFontFamily,
  styleBits: number,
  metrics: PdfFontMetrics,
): PdfDictionary {
  const { ordering, supplement } = cjkFamilies[fontFamily];
  const widths = new PdfArray();
  // `createCjkMetrics` sets this kind of table; the check narrows the type so that `width` can be
  // read.
  if (metrics.widthTable instanceof CjkWidthTable) {
    for (const range of metrics.widthTable.width) range.appendToArray(widths);
  }
  // Together these name the character collection whose codes `W` uses, so they have to fit the
  // family's `Encoding`.
  const systemInfo = new PdfDictionary();
  systemInfo.setString("Registry", "Adobe");
  systemInfo.setString("Ordering", ordering);
  systemInfo.setNumber("Supplement", supplement);

  const font = new PdfDictionary();
  font.setName("Type", "Font");
  font.setName("Subtype", "CIDFontType2");
  font.setName("BaseFont", metrics.postScriptName);
  // The width of each code that `W` doesn't list, which is why the family table states just the
  // narrow ones.
  font.setNumber("DW", 1000);
  font.addItems("W", widths);
  font.addItems("FontDescriptor", createDescriptor(fontFamily, styleBits, metrics));
  font.addItems("CIDSystemInfo", systemInfo);
  return font;
}

function createDescriptor(
  fontFamily: PdfCjkFontFamily,
  styleBits: number,
  metrics: PdfFontMetrics,
): PdfDictionary {
  const { fontBox, flags, averageWidth, capHeight, xHeight } = cjkFamilies[fontFamily];
  // Masking both bits first makes bold italic fail the comparison, as does a style with neither.
  const isOnlyItalic =
    (styleBits & (FontStyleBits.bold | FontStyleBits.italic)) === FontStyleBits.italic;
  const isTall = fontFamily === "heiseiKakuGothicW5" && isOnlyItalic;

  const descriptor = new PdfDictionary();
  // For that one case [-92, -250, 1010, 925] becomes [-92, -250, 1010, 1682]. `slice` and the
  // spread build a new array, so the shared family table stays as it is.
  descriptor.setArray("FontBBox", isTall ? [...fontBox.slice(0, 3), 1682] : fontBox);
  descriptor.setName("FontName", metrics.postScriptName);
  descriptor.setName("Type", "FontDescriptor");
  descriptor.setNumber("ItalicAngle", 0);
  descriptor.setNumber("MissingWidth", 1000);
  // Ascent and descent go in as the family states them, in thousandths and not multiplied by the
  // font size.
  descriptor.setNumber("Ascent", metrics.ascent);
  descriptor.setNumber("Descent", metrics.descent);
  descriptor.setNumber("Flags", flags);
  descriptor.setNumber("StemV", 93);
  descriptor.setNumber("StemH", 93);
  descriptor.setNumber("AvgWidth", averageWidth);
  descriptor.setNumber("MaxWidth", 1000);
  descriptor.setNumber("CapHeight", capHeight);
  descriptor.setNumber("XHeight", xHeight);
  descriptor.setNumber("Leading", 250);
  return descriptor;
}
