import { PdfRectangle } from "../geometry.ts";
import type { PdfPage } from "../pages/pdf-page.ts";
import type { PdfDictionary } from "../primitives/index.ts";
import { type PdfFieldStyle, readFieldStyle } from "./field-style.ts";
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
    return this.field.form.pageOf(this.dictionary);
  }

  /** On the page as it lies before its rotation. */
  get bounds(): PdfRectangle {
    const bounds = this.dictionary.getRectangle("Rect") ?? new PdfRectangle(0, 0, 0, 0);
    return this.page?.helper.fromNative.transformBounds(bounds) ?? bounds;
  }

  get style(): PdfFieldStyle {
    return readFieldStyle(this.dictionary, this.field.form.dictionary);
  }
}
