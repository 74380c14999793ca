import { PdfCjkStandardFont } from "./cjk-standard-font.ts";
import type { PdfFallbackFonts } from "./fallback-fonts.ts";
import { type FontRun, PdfFont } from "./font.ts";
import { PictureFont } from "./picture-font.ts";
import { arrangeParts, hasRightToLeft } from "./rtl/visual-line.ts";
import { splitLetters } from "./split-letters.ts";

const latinLetters = /\p{Script=Latin}\p{M}*/gu;

/**
 * A font with others behind it, so that any text can be measured and drawn with it: its own letters where it has them,
 * else those of the document's `fallbackFonts`.
 */
export class PdfFontStack extends PdfFont {
  readonly #fonts: readonly PdfFont[];
  readonly #fallbacks: PdfFallbackFonts;

  /** The first of several fonts that has a letter draws it. */
  constructor(fonts: PdfFont | readonly [PdfFont, ...PdfFont[]], fallbacks: PdfFallbackFonts) {
    super();
    this.#fonts = [fonts].flat();
    this.#fallbacks = fallbacks;
    takeLook(this, this.#fonts[0]);
  }

  /**
   * @internal One font that has all letters looks better than several that take turns, and where no font has some, one
   * that has all the others. But Latin words beside those of other writings keep the font that they have on the screen.
   */
  override forText(text: string): PdfFont {
    const [own] = this.#fonts;
    const hasPictures = this.#fallbacks.mustDraw(text);
    if (own.canWrite(text) && !hasPictures) {
      own.helper.setSize(this.size);
      return own;
    }
    const fonts = [...this.#fonts, ...this.#fallbacks.findFonts(text, this.helper)];
    const latin = text.match(latinLetters)?.join("");
    const first = latin && own.canWrite(latin) ? [own] : [];
    const whole = !hasPictures && fonts.find((font) => font.canWrite(text));
    if (whole) return new MixedFont(this, [...first, whole]);
    const letters = [...new Set(splitLetters(text))];
    const known = letters.filter((each) => fonts.some((font) => font.canWrite(each)));
    const main = fonts.find((font) => known.every((each) => font.canWrite(each)));
    return new MixedFont(this, [...first, ...(main ? [main] : []), ...fonts], this.#fallbacks);
  }

  /** @internal Whether all programs will see all letters. */
  canShow(text: string): boolean {
    const fonts = this.#fonts.filter((font) => !(font instanceof PdfCjkStandardFont));
    const isKnown = (letters: string) => fonts.some((font) => font.canWrite(letters));
    return (
      isKnown(text) ||
      splitLetters(text).every(
        (letters) => isKnown(letters) || this.#fallbacks.canShow(letters, this.helper),
      )
    );
  }

  /** @internal */
  override hasCharacter(code: number): boolean {
    return this.#fonts.some((font) => font.hasCharacter(code));
  }

  /** @internal */
  override getTextWidth(text: string, start: number, end: number): number {
    return this.forText(text).getTextWidth(text, start, end);
  }

  /** @internal */
  override encodeText(text: string): Uint8Array {
    return this.forText(text).encodeText(text);
  }
}

/** The fonts that take turns in one text, in the lines of the one that it is meant for. */
class MixedFont extends PdfFont {
  readonly #fonts: readonly PdfFont[];
  readonly #pictures: PdfFallbackFonts | undefined;
  readonly #choices = new Map<string, PdfFont>();

  /** Without pictures, the last font has all letters. */
  constructor(look: PdfFont, fonts: readonly PdfFont[], pictures?: PdfFallbackFonts) {
    super();
    this.#fonts = fonts;
    this.#pictures = pictures;
    takeLook(this, look);
  }

  override hasCharacter(): boolean {
    return true;
  }

  override get hasPictures(): boolean {
    return this.#pictures !== undefined;
  }

  override prepareText(text: string): string {
    return this.#split(text)
      .map((run) => run.font.prepareText(run.text))
      .join("");
  }

  override getTextWidth(text: string, start: number, end: number): number {
    return this.#split(text.slice(start, end)).reduce(
      (width, run) => width + run.font.getTextWidth(run.text, 0, run.text.length),
      0,
    );
  }

  override arrangeLine(line: string, isRightToLeft: boolean): readonly FontRun[] {
    const runs = this.#split(line);
    if (!isRightToLeft && !hasRightToLeft(line)) return runs;
    const parts = runs.flatMap((run) => {
      const isWhole = run.font instanceof PictureFont;
      const texts = isWhole ? splitLetters(run.text) : [run.text];
      return texts.map((text) => ({ font: run.font, text, isWhole }));
    });
    return arrangeParts(parts, isRightToLeft);
  }

  /** Its fonts do that, each for its own letters. */
  override encodeText(): Uint8Array {
    return new Uint8Array();
  }

  #split(text: string): FontRun[] {
    if (!this.#pictures && this.#fonts.length === 1) return [{ font: this.#fonts[0], text }];
    const runs: { font: PdfFont; text: string }[] = [];
    for (const letters of splitLetters(text)) {
      const font = this.#choose(letters);
      const last = runs.at(-1);
      if (last?.font === font) last.text += letters;
      else runs.push({ font, text: letters });
    }
    return runs;
  }

  #choose(letters: string): PdfFont {
    const known = this.#choices.get(letters);
    if (known) return known;
    const written = this.#pictures?.mustDraw(letters)
      ? undefined
      : this.#fonts.find((each) => each.canWrite(letters));
    const font = written ?? this.#pictures!.findPictures(letters, this.helper);
    this.#choices.set(letters, font);
    return font;
  }
}

/** Gives a font the measures and the style of another one, and a size of its own. */
function takeLook({ helper }: PdfFont, font: PdfFont): void {
  Object.assign(helper, font.helper, { metrics: font.helper.metrics.clone() });
}
