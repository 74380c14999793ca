import { isShown } from "../annotations/annotation-flags.ts";
import type { PdfFont } from "../fonts/font.ts";
import { PdfRectangle } from "../geometry.ts";
import type { FontLikeness } from "../lettering/text-fonts.ts";
import type { PdfPage } from "../pages/pdf-page.ts";
import { type PdfDictionary, PdfName } from "../primitives/index.ts";
import { hasAppearance } from "./field-appearance.ts";
import { type PdfFieldStyle, readCaption, readFieldStyle } from "./field-style.ts";
import type { PdfField } from "./pdf-field.ts";

/** One of the places where a field shows. */
export class PdfFieldItem {
  readonly field: PdfField;
  /** @internal */
  readonly dictionary: PdfDictionary;

  /** @internal */
  constructor(field: PdfField, dictionary: PdfDictionary) {
    this.field = field;
    this.dictionary = dictionary;
  }

  /** Undefined for a place that no page shows. */
  get page(): PdfPage | undefined {
    return this.field.form.placeOf(this.dictionary)?.page;
  }

  /** The position in the page's list of annotations; -1 without a page. */
  get annotationIndex(): number {
    return this.field.form.placeOf(this.dictionary)?.index ?? -1;
  }

  /** Whether people are to see it on the screen. */
  get isVisible(): boolean {
    return isShown(this.dictionary);
  }

  /** Whether the file has a picture of it that is up to date. */
  get isDrawn(): boolean {
    return hasAppearance(this.dictionary) && !this.field.form.isOutdated;
  }

  /** On the page as it lies before its rotation. */
  get bounds(): PdfRectangle {
    const bounds = this.dictionary.getRectangle("Rect") ?? new PdfRectangle(0, 0, 0, 0);
    return this.page?.helper.fromNative.transformBounds(bounds) ?? bounds;
  }

  /** What the field's font looks like, for those who can't show it itself. */
  get fontLikeness(): FontLikeness {
    return this.field.form.fonts.findLike(this.style.fontName);
  }

  get style(): PdfFieldStyle {
    return readFieldStyle(this.dictionary, this.field.form.dictionary);
  }

  /** The font of the field's text, at its size; at 12 points where that is left to fit. */
  get font(): PdfFont {
    const { fontName, fontSize } = this.style;
    return this.field.form.fonts.get(fontName, fontSize || 12);
  }

  /** What stands on a button; "" when there is nothing. */
  get caption(): string {
    return readCaption(this.dictionary);
  }

  /** The name of what a button looks like at present; undefined for other fields. */
  get appearanceState(): string | undefined {
    const state = this.dictionary.getName("AS");
    return state && PdfName.decodeName(state);
  }
}
