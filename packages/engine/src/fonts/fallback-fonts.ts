import { checkLimit } from "../compression/decoded-bytes.ts";
import { maxLetterPictures } from "../limits.ts";
import type { PdfCjkFontFamily } from "./cjk-font-metrics.ts";
import { PdfCjkStandardFont } from "./cjk-standard-font.ts";
import { drawBoxes } from "./draw-boxes.ts";
import type { PdfFont, PdfFontStyle } from "./font.ts";
import { type PdfDrawnLetters, PictureFont } from "./picture-font.ts";
import { composeLetters } from "./rtl/visual-line.ts";
import { PdfTrueTypeFont } from "./truetype/true-type-font.ts";

/** The marks on Hebrew and Arabic letters. Only the tables of their fonts tell where they stand, which nobody reads here. */
const placedMarks = /(?=[\u0590-\u08ff])\p{M}/u;

/** Signs that browsers show in colour. Fonts would write them in that of the text. */
const emoji = /\p{Emoji_Presentation}(?!\ufe0e)|\ufe0f/u;

/** What letters are to look like. */
export interface PdfLetterStyle {
  readonly isBold: boolean;
  readonly isItalic: boolean;
}

/** Where letters come from that a text's own font lacks. */
export interface PdfLetterSources {
  /** Gives the file of a TrueType font. Asked once, when there is such a letter. */
  readonly readFont?: () => Uint8Array | undefined;
  /** Draws letters that the font from `readFont` lacks too, as a browser can do with a canvas. */
  readonly drawLetters?: (letters: string, style: PdfLetterStyle) => PdfDrawnLetters;
}

/** What stands behind all other fonts of a document. Its file has each of them once. */
export class PdfFallbackFonts {
  #sources: PdfLetterSources = {};
  readonly #fonts = new Map<string, PdfFont | undefined>();
  readonly #pictures = new Map<string, PictureFont[]>();
  #pictureCount = 0;

  /** Says where letters come from. Until then those that no standard font has show as boxes. */
  use(sources: PdfLetterSources): void {
    this.#sources = sources;
    this.#fonts.clear();
    this.#pictures.clear();
  }

  /** @internal The fonts that may have what others lack of a text. */
  findFonts(text: string, style: PdfLetterStyle): PdfFont[] {
    const family = this.#sources.drawLetters ? undefined : findCjkFamily(text);
    const standard = family && this.#once(family, () => new PdfCjkStandardFont(family, 12));
    return [this.#findGiven(style), standard].filter((font) => font !== undefined);
  }

  /** @internal Whether all programs will see the letters, which not all have a standard font for. */
  canShow(letters: string, style: PdfLetterStyle): boolean {
    return !!this.#sources.drawLetters || this.#findGiven(style)?.canWrite(letters) === true;
  }

  /** @internal Whether a picture shows the letters better than any font. */
  mustDraw(letters: string): boolean {
    if (!this.#sources.drawLetters) return false;
    return emoji.test(letters) || placedMarks.test(composeLetters(letters));
  }

  /** @internal The font that shows letters which no other font has. */
  findPictures(letters: string, style: PdfLetterStyle): PictureFont {
    const key = keyOf(style);
    const fonts = this.#pictures.get(key) ?? [];
    this.#pictures.set(key, fonts);
    const known = fonts.find((font) => font.has(letters));
    if (known) return known;
    if (fonts.at(-1)?.isFull !== false) fonts.push(new PictureFont());
    const font = fonts.at(-1)!;
    checkLimit(++this.#pictureCount, maxLetterPictures);
    font.add(letters, (this.#sources.drawLetters ?? drawBoxes)(letters, style));
    return font;
  }

  #findGiven(style: PdfLetterStyle): PdfFont | undefined {
    const given = this.#once("given", () => {
      const fontData = this.#sources.readFont?.();
      return fontData && new PdfTrueTypeFont(fontData, 12);
    });
    return this.#once(`given ${keyOf(style)}`, () => {
      return given && new PdfTrueTypeFont(given, 12, { multiStyle: stylesOf(style) });
    });
  }

  #once<Font extends PdfFont>(key: string, create: () => Font | undefined): Font | undefined {
    if (!this.#fonts.has(key)) this.#fonts.set(key, create());
    return this.#fonts.get(key) as Font | undefined;
  }
}

const stylesOf = ({ isBold, isItalic }: PdfLetterStyle): PdfFontStyle[] => [
  ...(isBold ? ["bold" as const] : []),
  ...(isItalic ? ["italic" as const] : []),
];

const keyOf = (style: PdfLetterStyle) => stylesOf(style).join(" ");

function findCjkFamily(text: string): PdfCjkFontFamily | undefined {
  if (/[\u1100-\u11ff\u3130-\u318f\uac00-\ud7af]/.test(text)) return "hanyangSystemsGothicMedium";
  if (/[\u3040-\u30ff]/.test(text)) return "heiseiKakuGothicW5";
  return /[\u3000-\u9fff\uf900-\ufaff\uff00-\uffef]/.test(text) ? "sinoTypeSongLight" : undefined;
}
