import { FontStyleBits, PdfFont, type PdfFontStyle } from "../font.ts";
import { UnicodeTrueTypeFont } from "./unicode-true-type-font.ts";

/** A TrueType font given as bytes. The file gets the glyphs that were drawn. */
export class PdfTrueTypeFont extends PdfFont {
  /** @internal */
  readonly fontInternal: UnicodeTrueTypeFont;

  constructor(
    fontData: Uint8Array,
    size: number,
    { multiStyle }: { multiStyle?: readonly PdfFontStyle[] } = {},
  ) {
    super();
    this.helper.initialize(size, { multiStyle });
    this.fontInternal = new UnicodeTrueTypeFont(fontData, size);
    // Bold and italic are the font's own here; drawing imitates those that were asked for and that it lacks.
    const lines = FontStyleBits.underline | FontStyleBits.strikeOut;
    this.helper.styleBits =
      this.fontInternal.reader.metrics.macStyle | (this.helper.styleBits & lines);
    this.helper.metrics = this.fontInternal.metrics;
    this.helper.fontInternals = this.fontInternal.fontDictionary;
  }

  /** @internal */
  override getTextWidth(text: string, start: number, end: number): number {
    const { reader } = this.fontInternal;
    let width = 0;
    for (let i = start; i < end; i++) {
      const code = text.codePointAt(i)!;
      if (code > 0xffff) {
        i++;
      }
      width += reader.getCharWidth(code);
    }
    return width;
  }

  /** @internal */
  override encodeText(text: string): Uint8Array {
    return this.fontInternal.convertString(text);
  }

  /** @internal */
  override get placesWords(): boolean {
    return true;
  }

  /** @internal */
  override get imitatedStyleBits(): number {
    const { isBold, isItalic, styleBits } = this.helper;
    const wanted = (isBold ? FontStyleBits.bold : 0) | (isItalic ? FontStyleBits.italic : 0);
    return wanted & ~styleBits;
  }
}
