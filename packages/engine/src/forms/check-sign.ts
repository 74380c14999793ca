// ISO 32000-2, 12.5.6.19: the captions of widget annotations.

import type { PdfDictionary } from "../primitives/index.ts";
import { readCaption } from "./field-style.ts";
import { getWidgetType } from "./field-tree.ts";

/** The signs of check boxes and radio buttons that are on, by the characters that ZapfDingbats has for them. */
const signs = {
  check: "4",
  circle: "l",
  cross: "8",
  diamond: "u",
  square: "n",
  star: "H",
} as const;

export type PdfCheckBoxStyle = keyof typeof signs;

/** The character that a check box or radio button names in its caption. */
export function readSign(widget: PdfDictionary): string {
  const isRadio = getWidgetType(widget) === "radioButton";
  const usual = isRadio ? signs.circle : signs.check;
  return /^[!-~¡-þ]/.exec(readCaption(widget))?.[0] ?? usual;
}

/** The style that a character stands for; a check where it has no name. */
export function nameSign(sign: string): PdfCheckBoxStyle {
  const styles = Object.keys(signs) as PdfCheckBoxStyle[];
  return styles.find((style) => signs[style].toLowerCase() === sign.toLowerCase()) ?? "check";
}
