import { readText } from "../lettering/read-text.ts";
import { PdfString } from "../primitives/index.ts";
import { numberOf } from "./field-entries.ts";
import { isComb } from "./field-flags.ts";
import { PdfField } from "./pdf-field.ts";
import type { PdfFieldItem } from "./pdf-field-item.ts";

export class PdfTextBoxField extends PdfField {
  get items(): readonly PdfFieldItem[] {
    return this.widgets;
  }

  /**
   * Takes a text of any length: `limitText` cuts it to `maxLength`. Letters that no standard font has need the
   * document's `fallbackFonts`.
   */
  get text(): string {
    return readText(this.getValue("V"));
  }

  set text(value: string) {
    if (!this.readOnly) this.setValue("V", new PdfString(value));
  }

  /** 0 when there is no limit. */
  get maxLength(): number {
    return Math.max(0, numberOf(this.getValue("MaxLen")));
  }

  get multiline(): boolean {
    return this.hasFlag("multiline");
  }

  get isPassword(): boolean {
    return this.hasFlag("password");
  }

  /** Whether the text stands in `maxLength` cells of equal width. */
  get insertSpaces(): boolean {
    return isComb(this.flags);
  }
}
