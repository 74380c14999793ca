// ISO 32000-2, 9.5 to 9.8: font data structures.

import { bigEndianNumber } from "../../bytes.ts";
import type { PdfFontStyle } from "../../fonts/font.ts";
import { findStandardFont } from "../../fonts/standard-font-metrics.ts";
import { windows1252Character } from "../../fonts/windows-1252.ts";
import { maxGlyphCharacters } from "../../limits.ts";
import { onceForEach } from "../../once-for-each.ts";
import { type PdfDictionary, PdfName, PdfStream } from "../../primitives/index.ts";
import { readCidFont } from "./cid-font.ts";
import { cMaps } from "./cmap.ts";
import { readSimpleFont } from "./simple-font.ts";

/** What a font shows for one code. */
export interface FontGlyph {
  readonly text: string;
  readonly width: number;
  /** From its origin to that of the next glyph. */
  readonly advance: number;
  /** Whether the space between words is added to it. */
  readonly isSpace: boolean;
  /** How far it stands from its origin, where it doesn't begin there. */
  readonly offset?: GlyphOffset;
}

/** Along the line and across. */
export interface GlyphOffset {
  readonly along: number;
  readonly across: number;
}

/** How one kind of font reads its strings. */
export interface FontCodes {
  readonly isVertical: boolean;
  /** The size of a letter, in units of the font size: 1 except in fonts that are drawn by the file itself. */
  readonly scale: number;
  /** How far letters reach above and below the baseline, or to both sides of it in vertical writing. */
  readonly ascent: number;
  readonly descent: number;
  /** How many bytes the code that begins at a position has. */
  codeLength(data: Uint8Array, at: number): number;
  /** The text of a code that the font's /ToUnicode leaves out. */
  text(code: Uint8Array): string;
  /** In thousandths of a letter's size. */
  width(code: Uint8Array, text: string): number;
  /** How far it moves the text on, where a font may leave that out. */
  advance?(code: Uint8Array): number;
  /** How far a letter of vertical writing stands from its usual place, below and to the right. */
  offset?(code: Uint8Array): GlyphOffset;
}

/** What text extraction needs of a font. */
export class FontStructure {
  readonly fontName: string;
  readonly fontStyle: readonly PdfFontStyle[];
  readonly codes: FontCodes;
  /** Bytes of the CMaps that were read for it. */
  readonly mapSize: number;
  /** What the font's /ToUnicode says. */
  readonly #knownText: (code: number) => string | undefined = () => undefined;
  readonly #glyphs = new Map<number, FontGlyph>();

  static readonly of = onceForEach((font: PdfDictionary) => new FontStructure(font));

  private constructor(font: PdfDictionary) {
    const baseFont = PdfName.decodeName(font.getName("BaseFont") ?? "").replace(/^[^+]*\+/, "");
    this.fontName = baseFont.split(/[-,]/, 1)[0].replaceAll("MT", "");
    const { multiStyle } = findStandardFont(baseFont);
    this.fontStyle = multiStyle.length > 0 ? multiStyle : ["regular"];
    const toUnicode = font.resolve("ToUnicode");
    if (toUnicode instanceof PdfStream) {
      const { texts } = cMaps.of(toUnicode);
      this.#knownText = (code) => texts.get(code);
    } else if (toUnicode instanceof PdfName) {
      // Only the map that changes nothing has a name.
      this.#knownText = (code) => String.fromCharCode(code);
    }
    const maps = [toUnicode, font.resolve("Encoding")].filter((map) => map instanceof PdfStream);
    this.mapSize = maps.reduce((size, map) => size + cMaps.of(map).size, 0);
    const isCidFont = font.getName("Subtype") === "Type0";
    this.codes = isCidFont ? readCidFont(font) : readSimpleFont(font, baseFont);
  }

  /** The glyphs that a string shows. */
  decode(string: Uint8Array): FontGlyph[] {
    const glyphs: FontGlyph[] = [];
    for (let at = 0; at < string.length; ) {
      const end = Math.min(at + this.codes.codeLength(string, at), string.length);
      // Codes of different lengths may have the same number.
      const key = bigEndianNumber(string, at, end) * 8 + (end - at);
      let glyph = this.#glyphs.get(key);
      if (!glyph) {
        glyph = this.#makeGlyph(string.subarray(at, end));
        this.#glyphs.set(key, glyph);
      }
      glyphs.push(glyph);
      at = end;
    }
    return glyphs;
  }

  #makeGlyph(bytes: Uint8Array): FontGlyph {
    const code = bigEndianNumber(bytes);
    const known = readable(this.#knownText(code) ?? "") || readable(this.codes.text(bytes));
    const text = known.slice(0, maxGlyphCharacters);
    const width = this.codes.width(bytes, text);
    const advance = this.codes.advance?.(bytes) ?? width;
    const { along = 0, across = 0 } = this.codes.offset?.(bytes) ?? {};
    return {
      text,
      width: width / 1000,
      advance: advance / 1000,
      isSpace: bytes.length === 1 && code === 0x20,
      ...((along !== 0 || across !== 0) && {
        offset: { along: along / 1000, across: across / 1000 },
      }),
    };
  }
}

/**
 * Without what no one can read, and with the letters themselves in place of their joined forms. Some maps have codes of
 * Windows-1252 for Unicode.
 */
function readable(text: string): string {
  return text
    .replace(/\s/g, " ")
    .replace(/[\x80-\x9f]/g, (control) => windows1252Character(control.charCodeAt(0)))
    .replace(/[\p{Cc}\ufffd]/gu, "")
    .replace(/[\ufb00-\ufdfb\ufe70-\ufefc]/g, (form) => form.normalize("NFKC"));
}
