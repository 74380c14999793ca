// ISO 32000-2, 11.3.5: blend modes.

import { PdfArgumentError } from "../errors.ts";
import { type IPdfWrapper, PdfDictionary } from "../primitives/index.ts";

/** How what is drawn mixes with what lies below. */
export type PdfBlendMode = "normal" | "multiply";

const blendModeNames: Record<PdfBlendMode, string> = { normal: "Normal", multiply: "Multiply" };

/** Opacities run from 0 to 1. */
export interface PdfTransparencyOptions {
  readonly mode: PdfBlendMode;
  readonly stroke: number;
  readonly fill: number;
}

/** A graphics state that sets opacity and blend mode. */
export class PdfTransparency implements IPdfWrapper {
  readonly element = new PdfDictionary();

  constructor({ stroke, fill, mode }: PdfTransparencyOptions) {
    for (const [name, value] of Object.entries({ stroke, fill })) {
      if (value < 0) {
        throw new PdfArgumentError("The value cannot be less then zero.", { name, value });
      }
    }
    this.element.setNumber("CA", stroke);
    this.element.setNumber("ca", fill);
    this.element.setName("BM", blendModeNames[mode]);
  }
}
