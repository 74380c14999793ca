import type { PdfSize } from "../geometry.ts";
import type { PdfDictionary } from "../primitives/pdf-dictionary.ts";
import type { PdfFontMetrics } from "./font-metrics.ts";
import { joinLetters, toVisualLine } from "./rtl/visual-line.ts";
import { applySpacing, type PdfStringFormat } from "./string-format.ts";
import { PdfStringLayouter } from "./string-layouter.ts";
import { StringTokenizer } from "./string-tokenizer.ts";

export type PdfFontStyle = "regular" | "bold" | "italic";

/** A single style, styles that add up, or both. */
export interface PdfFontStyleOptions {
  style?: PdfFontStyle;
  multiStyle?: readonly PdfFontStyle[];
}

/** The bits of `PdfFontHelper.styleBits`. */
export const FontStyleBits = { bold: 1, italic: 2, underline: 4, strikeOut: 8 } as const;

/** Letters from left to right that one font draws. */
export interface FontRun {
  readonly font: PdfFont;
  readonly text: string;
}

/** A font that text is measured and drawn with. */
export abstract class PdfFont {
  /** @internal */
  readonly helper = new PdfFontHelper();

  get size(): number {
    return this.helper.size;
  }

  /** The height of a line, in points. */
  get height(): number {
    return this.helper.metrics.getHeight();
  }

  /** How far below the top of a line its letters stand, in points. */
  get baseline(): number {
    return this.height - Math.abs(this.helper.metrics.getDescent());
  }

  /** @internal The font dictionary that pages refer to. */
  get element(): PdfDictionary {
    return this.helper.fontInternals;
  }

  /** The size of the text, laid out in as many lines as it has, or as it takes in a column of a given width. */
  measureString(text: string, format?: PdfStringFormat, width = 0): PdfSize {
    return new PdfStringLayouter().layout(text, this, format, { width }).size;
  }

  /** @internal The width of the text as one line, in points. */
  getLineWidth(line: string, format?: PdfStringFormat): number {
    const width = this.getTextWidth(line, 0, line.length) * 0.001 * this.size;
    return applySpacing(width, line.length, StringTokenizer.getCharacterCount(line), format);
  }

  /**
   * @internal The advance widths of the code units from `start` to before `end`, added up, in thousandths of the
   * size. It takes a range so that measuring a word needs no substring.
   */
  abstract getTextWidth(text: string, start: number, end: number): number;

  /** @internal Whether the font has a character, and it needs no more than that. */
  abstract hasCharacter(code: number): boolean;

  /** @internal Whether it has all letters of a text, in the forms that they have beside each other. */
  canWrite(text: string): boolean {
    const characters = Array.from(joinLetters(text), (character) => character.codePointAt(0)!);
    return characters.every((code) => code < 0x20 || this.hasCharacter(code));
  }

  /** The font for a whole text: one that stands for several chooses. */
  forText(_text: string): PdfFont {
    return this;
  }

  /** @internal The text in the letters that are drawn, joined where they have to be, in the order in which it is read. */
  prepareText(text: string): string {
    return joinLetters(text);
  }

  /** @internal What stands on a line, from left to right. */
  arrangeLine(line: string, isRightToLeft: boolean): readonly FontRun[] {
    return [{ font: this, text: toVisualLine(line, isRightToLeft) }];
  }

  /** @internal The text's bytes as they are shown. */
  abstract encodeText(text: string): Uint8Array;

  /** @internal Whether words are placed one by one, as readers widen the spaces of one-byte codes only. */
  get placesWords(): boolean {
    return false;
  }

  /** @internal Whether some letters may be pictures. */
  get hasPictures(): boolean {
    return false;
  }

  /** @internal The styles that were asked for and that the font lacks. */
  get imitatedStyleBits(): number {
    return 0;
  }
}

/** What every kind of font keeps; the kind builds `metrics` and `fontInternals` in its constructor. */
export class PdfFontHelper {
  size = 0;
  metrics!: PdfFontMetrics;
  fontInternals!: PdfDictionary;
  styleBits = 0;
  style: PdfFontStyle = "regular";
  isBold = false;
  isItalic = false;

  initialize(size: number, { style, multiStyle }: PdfFontStyleOptions = {}): void {
    this.setSize(size);
    this.setStyle(style, multiStyle);
  }

  setSize(size: number): void {
    if (this.metrics) {
      this.metrics.size = size;
    }
    this.size = size;
  }

  /** `style` replaces the style bits, the list adds to them. */
  setStyle(style?: PdfFontStyle, multiStyle: readonly PdfFontStyle[] = []): void {
    if (style) {
      this.style = style;
      this.styleBits = 0;
      this.#addStyle(style);
    }
    for (const each of multiStyle) {
      this.#addStyle(each);
    }
    if (!style && multiStyle.length === 0) {
      this.style = "regular";
    }
  }

  #addStyle(style: PdfFontStyle): void {
    if (style === "bold") {
      this.styleBits |= FontStyleBits.bold;
      this.isBold = true;
    } else if (style === "italic") {
      this.styleBits |= FontStyleBits.italic;
      this.isItalic = true;
    }
  }
}
