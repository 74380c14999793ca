// ISO 32000-2, 9.6.2: the standard 14 fonts.

import { PdfDictionary } from "../primitives/pdf-dictionary.ts";
import { FontStyleBits, PdfFont, type PdfFontStyle, type PdfFontStyleOptions } from "./font.ts";
import { createStandardMetrics, type PdfFontFamily } from "./standard-font-metrics.ts";
import { windows1252Bytes, windows1252Code } from "./windows-1252.ts";

/** One of the fourteen fonts that every PDF reader has. */
export class PdfStandardFont extends PdfFont {
  readonly fontFamily: PdfFontFamily;

  constructor(fontFamily: PdfFontFamily, size: number, style?: PdfFontStyleOptions) {
    super();
    this.fontFamily = fontFamily;
    this.helper.initialize(size, style);
    if (this.#isSymbolic) {
      this.helper.styleBits &= ~(FontStyleBits.bold | FontStyleBits.italic);
      this.helper.style = "regular";
    }
    const metrics = createStandardMetrics(fontFamily, this.helper.styleBits, size);
    this.helper.metrics = metrics;

    const dictionary = new PdfDictionary();
    dictionary.setName("Type", "Font");
    dictionary.setName("Subtype", "Type1");
    dictionary.setName("BaseFont", metrics.postScriptName);
    if (!this.#isSymbolic) dictionary.setName("Encoding", "WinAnsiEncoding");
    this.helper.fontInternals = dictionary;
  }

  /** A font of the same family at another size; its single style is kept unless others are given. */
  static fromPrototype(
    prototype: PdfStandardFont,
    size: number,
    multiStyle: readonly PdfFontStyle[] = [],
  ): PdfStandardFont {
    const style = multiStyle.length > 0 ? { multiStyle } : { style: prototype.helper.style };
    return new PdfStandardFont(prototype.fontFamily, size, style);
  }

  /** @internal */
  override getTextWidth(text: string, start: number, end: number): number {
    const { widthTable } = this.helper.metrics;
    let width = 0;
    for (let i = start; i < end; i++) {
      const code = windows1252Code(text.charCodeAt(i));
      // Control characters and the no-break space are as wide as a space.
      width += widthTable.at(code < 0x20 || code === 0xa0 ? 0x20 : code);
    }
    return width;
  }

  /** @internal */
  override hasCharacter(code: number): boolean {
    const isControl = code >= 0x7f && code < 0xa0;
    return !isControl && windows1252Code(code) <= (this.#isSymbolic ? 0x7e : 0xff);
  }

  /** @internal */
  override encodeText(text: string): Uint8Array {
    return windows1252Bytes(text);
  }

  get #isSymbolic(): boolean {
    return this.fontFamily === "symbol" || this.fontFamily === "zapfDingbats";
  }
}
