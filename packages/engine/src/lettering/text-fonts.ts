import { cjkFamilies, type PdfCjkFontFamily } from "../fonts/cjk-font-metrics.ts";
import { PdfCjkStandardFont } from "../fonts/cjk-standard-font.ts";
import type { PdfFont, PdfFontStyle } from "../fonts/font.ts";
import { StandardWidthTable } from "../fonts/font-metrics.ts";
import { PdfStandardFont } from "../fonts/standard-font.ts";
import { findStandardFont, type PdfFontFamily } from "../fonts/standard-font-metrics.ts";
import { PdfTrueTypeFont } from "../fonts/truetype/true-type-font.ts";
import { windows1252Code } from "../fonts/windows-1252.ts";
import type { PdfDictionary } from "../primitives/index.ts";

/** A font, and whether it has all letters of a text. */
interface KnownFont {
  readonly font: PdfFont;
  canWrite(text: string): boolean;
}

type LetterFamily = Exclude<PdfFontFamily, "symbol" | "zapfDingbats">;

/** How a font looks, in the terms of the standard fonts. */
export interface FontLikeness {
  readonly family: LetterFamily;
  readonly multiStyle: readonly PdfFontStyle[];
}

const fallbackKey = "fallback";

/**
 * The fonts that the texts of fields and annotations are drawn with. Each is made once and gets the size of one text
 * after the other, so that thousands of fields share it in the file too.
 */
export class TextFonts {
  static readonly #known = new WeakMap<PdfDictionary, TextFonts>();
  readonly #resources: PdfDictionary | undefined;
  readonly #fonts = new Map<string, KnownFont | undefined>();
  #readFallback: (() => Uint8Array | undefined) | undefined;

  private constructor(form: PdfDictionary | undefined) {
    this.#resources = form?.getDictionary("DR")?.getDictionary("Font");
  }

  static of(form: PdfDictionary | undefined): TextFonts {
    const known = form && TextFonts.#known.get(form);
    if (known) return known;
    const fonts = new TextFonts(form);
    if (form) TextFonts.#known.set(form, fonts);
    return fonts;
  }

  /** Says where to get the TrueType font for texts that their own font can't write. */
  setFallback(readFont: () => Uint8Array | undefined): void {
    this.#readFallback = readFont;
    this.#fonts.delete(fallbackKey);
  }

  /** The font of a name, or another one that has the text's letters; undefined when none has them. */
  find(name: string, text: string): PdfFont | undefined {
    return this.findReliable(name, text) ?? this.#findCjk(name, text);
  }

  /** Leaves out the fonts that only some readers have. */
  findReliable(name: string, text: string): PdfFont | undefined {
    const source = this.#resources?.getDictionary(name);
    const baseFont = getBaseFont(name, source);
    const own = this.#get(`own ${name}`, () => source && useOwnFont(source, baseFont));
    const standard = this.#get(`like ${baseFont}`, () => createStandardFont(baseFont));
    const known = [own, standard].find((font) => font?.canWrite(text));
    if (known) return known.font;
    const fallback = this.#get(fallbackKey, () => {
      const fontData = this.#readFallback?.();
      return fontData && openTrueType(fontData);
    });
    return fallback?.canWrite(text) ? fallback.font : undefined;
  }

  #findCjk(name: string, text: string): PdfFont | undefined {
    if (!cjkText.test(text)) return undefined;
    const baseFont = getBaseFont(name, this.#resources?.getDictionary(name));
    const isOwn = (family: PdfCjkFontFamily) => baseFont.includes(cjkFamilies[family].baseName);
    const family = cjkFamilyNames.find(isOwn) ?? chooseCjkFamily(text);
    const create = () => ({ font: new PdfCjkStandardFont(family, 12), canWrite: () => true });
    return this.#get(family, create)?.font;
  }

  /** What `find` gives, or else the font most like the one of the name, which leaves out the letters that it lacks. */
  findClosest(name: string, text: string): PdfFont {
    const font = this.find(name, text);
    if (font) return font;
    const { family } = this.findLike(name);
    const create = () => ({ font: new PartialFont(family, 12), canWrite: () => true });
    return this.#get(`some of ${family}`, create)!.font;
  }

  /** The standard font with letters that is most like the one of a name. */
  findLike(name: string): FontLikeness {
    const baseFont = getBaseFont(name, this.#resources?.getDictionary(name));
    const { family, multiStyle } = findStandardFont(baseFont);
    return { family: isSymbolic(family) ? "helvetica" : family, multiStyle };
  }

  #get(key: string, create: () => KnownFont | undefined): KnownFont | undefined {
    if (!this.#fonts.has(key)) this.#fonts.set(key, create());
    return this.#fonts.get(key);
  }
}

/** What a font is called in its file, without the mark of one that holds a few letters alone. */
function getBaseFont(name: string, source: PdfDictionary | undefined): string {
  return (source?.getName("BaseFont") ?? name).replace(/^[A-Z]{6}\+/, "");
}

/** Passes over letters that it lacks. */
class PartialFont extends PdfStandardFont {
  override getTextWidth(text: string, start: number, end: number): number {
    const known = knownPart(text.slice(start, end));
    return super.getTextWidth(known, 0, known.length);
  }

  override encodeText(text: string): Uint8Array {
    return super.encodeText(knownPart(text));
  }
}

function knownPart(text: string): string {
  return Array.from(text, (letter) => (codesOf(letter).every((c) => c <= 0xff) ? letter : "")).join(
    "",
  );
}

/** The form's own font, if its codes are known. Those that hold a few letters alone have codes of their own. */
function useOwnFont(source: PdfDictionary, baseFont: string): KnownFont | undefined {
  const widths = source.getName("BaseFont") === baseFont ? readWidths(source) : undefined;
  if (!widths) return undefined;
  const { font } = createStandardFont(baseFont);
  font.helper.fontInternals = source;
  font.helper.metrics.widthTable = new StandardWidthTable(widths);
  return { font, canWrite: (text) => codesOf(text).every((code) => widths[code] > 0) };
}

/** The widths of all codes, if they are those of Windows-1252 and the font has its letters. */
function readWidths(font: PdfDictionary): number[] | undefined {
  const given = font.getArray("Widths")?.toNumbers() ?? [];
  const first = font.getInt("FirstChar");
  const hasLetters = first <= 0x20 && first + given.length > 0x7e;
  if (!hasLetters || font.getName("Encoding") !== "WinAnsiEncoding") return undefined;
  return Array.from({ length: 256 }, (_, code) => given[code - first] ?? 0);
}

/** The text's Windows-1252 codes without line breaks and tabs. Characters that have none keep their own. */
function codesOf(text: string): number[] {
  const codes: number[] = [];
  for (let i = 0; i < text.length; i++) {
    const unit = text.charCodeAt(i);
    const isUnused = unit >= 0x7f && unit < 0xa0;
    if (unit >= 0x20) codes.push(isUnused ? Infinity : windows1252Code(unit));
  }
  return codes;
}

function createStandardFont(baseFont: string): KnownFont {
  const { family, multiStyle } = findStandardFont(baseFont);
  const lastCode = isSymbolic(family) ? 0x7e : 0xff;
  return {
    font: new PdfStandardFont(family, 12, { multiStyle }),
    canWrite: (text) => codesOf(text).every((code) => code <= lastCode),
  };
}

const isSymbolic = (family: PdfFontFamily): family is Exclude<PdfFontFamily, LetterFamily> =>
  family === "symbol" || family === "zapfDingbats";

/** Scripts whose letters change with their neighbours in ways that the engine doesn't know. */
const unshaped =
  /[\u0700-\u074f\u0780-\u08ff\u0900-\u0dff\u0f00-\u109f\u1780-\u18af\u1900-\u1cff\ua800-\uabff]/;

function openTrueType(fontData: Uint8Array): KnownFont {
  const font = new PdfTrueTypeFont(fontData, 12);
  const { reader } = font.fontInternal;
  const canWrite = (text: string) =>
    !unshaped.test(text) &&
    Array.from(text).every((character) => {
      return /[\p{Cc}\p{Cf}]/u.test(character) || reader.hasCharacter(character.codePointAt(0)!);
    });
  return { font, canWrite };
}

const cjkFamilyNames = Object.keys(cjkFamilies) as PdfCjkFontFamily[];

function chooseCjkFamily(text: string): PdfCjkFontFamily {
  if (/[\u1100-\u11ff\u3130-\u318f\uac00-\ud7af]/.test(text)) return "hanyangSystemsGothicMedium";
  if (/[\u3040-\u30ff]/.test(text)) return "heiseiKakuGothicW5";
  return "sinoTypeSongLight";
}

/** Latin letters, the signs that all of these fonts have, and the letters of their scripts. */
const cjkText =
  /^[\s -~\u2014-\u2026\u1100-\u11ff\u3000-\u9fff\uac00-\ud7af\uf900-\ufaff\uff00-\uffef]*$/;
