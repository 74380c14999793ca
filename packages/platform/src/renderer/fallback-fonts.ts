import type { WrappedPdfiumModule } from "@embedpdf/pdfium";
import type { FontLanguage } from "../fonts/messages.ts";
import { memoryOf, store } from "./memory.ts";

/** The character sets whose fonts PDFium doesn't bring along, by the numbers that it gives them. */
const languages: Readonly<Record<number, FontLanguage>> = {
  128: "jp",
  129: "kr",
  134: "sc",
  136: "tc",
};

/** Gives a font file as it stands. */
export type ReadFont = (language: FontLanguage) => Uint8Array;

/** Lends PDFium fonts for texts whose own ones are not in their file. Each is read at its first use. */
export function provideFallbackFonts(pdfium: WrappedPdfiumModule, readFont: ReadFont): void {
  const { addFunction } = pdfium.pdfium;
  const fonts = new Map<number, Uint8Array>();

  /** Returns the character set as the font's handle, or 0 where PDFium has to help itself. */
  const mapFont = (_self: number, _weight: number, _isItalic: number, characterSet: number) => {
    const language = languages[characterSet];
    if (!language) return 0;
    try {
      if (!fonts.has(characterSet)) fonts.set(characterSet, readFont(language));
      return characterSet;
    } catch {
      // The rest of the page can be shown without it.
      return 0;
    }
  };
  /** Copies the file if there is room for it, and returns its size. It has no tables of its own. */
  const getFontData = (
    _self: number,
    font: number,
    table: number,
    target: number,
    room: number,
  ): number => {
    const data = fonts.get(font);
    if (!data || table !== 0) return 0;
    if (target && room >= data.length) memoryOf(pdfium).set(data, target);
    return data.length;
  };

  const callbacks = {
    release: 0,
    listFonts: 0,
    mapFont: addFunction(mapFont, "iiiiiiii"),
    getFont: 0,
    getFontData: addFunction(getFontData, "iiiiii"),
    getFaceName: 0,
    getCharacterSet: 0,
    deleteFont: 0,
  };
  const version = 1;
  pdfium.FPDF_SetSystemFontInfo(store(pdfium, [version, ...Object.values(callbacks)]));
}
