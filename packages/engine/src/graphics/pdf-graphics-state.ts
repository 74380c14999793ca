import type { PdfFont } from "../fonts/font.ts";
import type { PdfTransparencyOptions } from "./pdf-transparency.ts";

const opaque: PdfTransparencyOptions = { mode: "normal", stroke: 1, fill: 1 };

/** What a drawing surface has selected, or had when it was saved. */
export class PdfGraphicsState {
  /** @internal The surface. */
  readonly owner: object;
  /** @internal The operator that selected the brush. The brush itself may get another colour. */
  fill = "";
  /** @internal The opacities that were set for everything, and those selected now: a colour may have its own. */
  transparency = opaque;
  /** @internal */
  selectedTransparency = opaque;
  /** @internal */
  font: PdfFont | undefined;
  /** @internal The size that the font was selected with. */
  fontSize = 0;
  /** @internal Text settings begin with values that no text has, so that the first text writes them all. */
  characterSpacing = -1;
  /** @internal */
  wordSpacing = -1;
  /** @internal In percent. */
  textScaling = -100;
  /** @internal */
  textRenderingMode = -1;

  /** @internal */
  constructor(owner: object) {
    this.owner = owner;
  }

  /** @internal */
  clone(): PdfGraphicsState {
    return Object.assign(new PdfGraphicsState(this.owner), this);
  }
}
