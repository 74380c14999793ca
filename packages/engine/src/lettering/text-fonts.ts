import type { PdfDocument } from "../document/pdf-document.ts";
import { cjkFamilies, type PdfCjkFontFamily } from "../fonts/cjk-font-metrics.ts";
import { PdfCjkStandardFont } from "../fonts/cjk-standard-font.ts";
import { PdfFallbackFonts } from "../fonts/fallback-fonts.ts";
import type { PdfFont, PdfFontStyle } from "../fonts/font.ts";
import { StandardWidthTable } from "../fonts/font-metrics.ts";
import { PdfFontStack } from "../fonts/font-stack.ts";
import { PdfStandardFont } from "../fonts/standard-font.ts";
import { findStandardFont, type PdfFontFamily } from "../fonts/standard-font-metrics.ts";
import { windows1252Code } from "../fonts/windows-1252.ts";
import { onceForEach } from "../once-for-each.ts";
import type { PdfDictionary } from "../primitives/index.ts";

type LetterFamily = Exclude<PdfFontFamily, "symbol" | "zapfDingbats">;

/** How a font looks, in the terms of the standard fonts. */
export interface FontLikeness {
  readonly family: LetterFamily;
  readonly multiStyle: readonly PdfFontStyle[];
  /** How far a line reaches above and below its baseline, in sizes of the font. */
  readonly ascent: number;
  readonly descent: number;
}

/**
 * The fonts that the texts of a document's fields and annotations are drawn with, by the names that they have for them.
 * Each is made once and gets the size of one text after the other, so that thousands of fields share it in the file too.
 */
export class TextFonts {
  /** Those of a document, or new ones for what belongs to none. */
  static of(document: PdfDocument | undefined): TextFonts {
    return document ? fontsOf(document) : new TextFonts(undefined, new PdfFallbackFonts());
  }

  readonly #resources: PdfDictionary | undefined;
  readonly #fallbacks: PdfFallbackFonts;
  readonly #fonts = new Map<string, readonly [PdfFont, ...PdfFont[]]>();

  constructor(resources: PdfDictionary | undefined, fallbacks: PdfFallbackFonts) {
    this.#resources = resources;
    this.#fallbacks = fallbacks;
  }

  /** The font of a name, with others behind it for the letters that it lacks. */
  get(name: string, size = 12): PdfFontStack {
    const fonts = this.#fonts.get(name) ?? this.#find(name);
    this.#fonts.set(name, fonts);
    const stack = new PdfFontStack(fonts, this.#fallbacks);
    stack.helper.setSize(size);
    return stack;
  }

  /** The standard font with letters that is most like the one of a name. */
  findLike(name: string): FontLikeness {
    const { family, multiStyle } = findStandardFont(this.#getBaseFont(name));
    const { ascent, descent } = this.get(name).helper.metrics;
    return {
      family: isSymbolic(family) ? "helvetica" : family,
      multiStyle,
      ascent: ascent / 1000,
      descent: -descent / 1000,
    };
  }

  #find(name: string): readonly [PdfFont, ...PdfFont[]] {
    const source = this.#resources?.getDictionary(name);
    const baseFont = this.#getBaseFont(name);
    const { family, multiStyle } = findStandardFont(baseFont);
    const standard = new PdfStandardFont(family, 12, { multiStyle });
    const own = source && useOwnFont(source, baseFont);
    const cjk = cjkFamilyNames.find((each) => baseFont.includes(cjkFamilies[each].baseName));
    const others = cjk ? [new PdfCjkStandardFont(cjk, 12)] : [];
    return own ? [own, standard, ...others] : [standard, ...others];
  }

  /** What a font is called in its file, without the mark of one that holds a few letters alone. */
  #getBaseFont(name: string): string {
    const baseFont = this.#resources?.getDictionary(name)?.getName("BaseFont");
    return (baseFont ?? name).replace(/^[A-Z]{6}\+/, "");
  }
}

const fontsOf = onceForEach((document: PdfDocument) => {
  const form = document.helper.catalog.getDictionary("AcroForm");
  const resources = form?.getDictionary("DR")?.getDictionary("Font");
  return new TextFonts(resources, document.fallbackFonts);
});

const cjkFamilyNames = Object.keys(cjkFamilies) as PdfCjkFontFamily[];

/** A font that the form brings along, of which it says which letters it has. */
class OwnFont extends PdfStandardFont {
  readonly #widths: readonly number[];

  constructor(source: PdfDictionary, baseFont: string, widths: readonly number[]) {
    const { family, multiStyle } = findStandardFont(baseFont);
    super(family, 12, { multiStyle });
    this.#widths = widths;
    this.helper.fontInternals = source;
    this.helper.metrics.widthTable = new StandardWidthTable(widths);
  }

  override hasCharacter(code: number): boolean {
    return super.hasCharacter(code) && this.#widths[windows1252Code(code)] > 0;
  }
}

/** The form's own font, if its codes are known. Those that hold a few letters alone have codes of their own. */
function useOwnFont(source: PdfDictionary, baseFont: string): PdfFont | undefined {
  const widths = source.getName("BaseFont") === baseFont ? readWidths(source) : undefined;
  return widths && new OwnFont(source, baseFont, widths);
}

/** The widths of all codes, if they are those of Windows-1252 and the font has its letters. */
function readWidths(font: PdfDictionary): number[] | undefined {
  const given = font.getArray("Widths")?.toNumbers() ?? [];
  const first = font.getInt("FirstChar");
  const hasLetters = first <= 0x20 && first + given.length > 0x7e;
  if (!hasLetters || font.getName("Encoding") !== "WinAnsiEncoding") return undefined;
  return Array.from({ length: 256 }, (_, code) => given[code - first] ?? 0);
}

const isSymbolic = (family: PdfFontFamily): family is Exclude<PdfFontFamily, LetterFamily> =>
  family === "symbol" || family === "zapfDingbats";
