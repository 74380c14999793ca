import { FontStyleBits, PdfFont, type PdfFontStyle } from "../font.ts";
import { changingLetters } from "../split-letters.ts";
import { UnicodeTrueTypeFont } from "./unicode-true-type-font.ts";

/** Characters that stand for Arabic letters beside others. */
const joinedForms = /[\ufb50-\ufdff\ufe70-\ufefc]/g;

/** A TrueType font given as bytes. The file gets the glyphs that were drawn. */
export class PdfTrueTypeFont extends PdfFont {
  /** @internal */
  readonly fontInternal: UnicodeTrueTypeFont;

  /** A font whose program another one has already shares it in the file. */
  constructor(
    fontData: Uint8Array | PdfTrueTypeFont,
    size: number,
    { multiStyle }: { multiStyle?: readonly PdfFontStyle[] } = {},
  ) {
    super();
    this.helper.initialize(size, { multiStyle });
    this.fontInternal =
      fontData instanceof PdfTrueTypeFont
        ? fontData.fontInternal
        : new UnicodeTrueTypeFont(fontData);
    // Bold and italic are the font's own here; drawing imitates those that were asked for and that it lacks.
    const lines = FontStyleBits.underline | FontStyleBits.strikeOut;
    this.helper.styleBits =
      this.fontInternal.reader.metrics.macStyle | (this.helper.styleBits & lines);
    this.helper.metrics = this.fontInternal.metrics.clone();
    this.helper.setSize(size);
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
  override hasCharacter(code: number): boolean {
    const { reader } = this.fontInternal;
    return reader.hasCharacter(code) && !changingLetters.test(String.fromCodePoint(code));
  }

  /** @internal Letters that the font has unjoined are better than none. */
  override prepareText(text: string): string {
    return super
      .prepareText(text)
      .replace(joinedForms, (form) =>
        this.hasCharacter(form.charCodeAt(0)) ? form : form.normalize("NFKC"),
      );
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
