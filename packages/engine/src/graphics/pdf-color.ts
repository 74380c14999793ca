// ISO 32000-2, 8.6: colour spaces.

import { PdfArray } from "../primitives/index.ts";

export type PdfColorSpace = "rgb" | "cmyk" | "grayScale" | "indexed";

/** A colour to draw with; its channels run from 0 to 255. An alpha of 0 paints nothing. */
export class PdfColor {
  #red: number;
  #green: number;
  #blue: number;
  #alpha: number;
  #filled: boolean;
  #cyan = 0;
  #magenta = 0;
  #yellow = 0;
  #black = 0;
  #gray = 0;
  /** The operands of the present channels, kept because a pen writes its colour at each use. */
  #operands: string | undefined;

  constructor(red: number, green: number, blue: number, alpha = 255) {
    this.#red = red;
    this.#green = green;
    this.#blue = blue;
    this.#alpha = alpha;
    this.#filled = alpha !== 0;
    this.#assignCMYK();
  }

  /** The values run from 0 to 1. */
  static fromCMYK(cyan: number, magenta: number, yellow: number, black: number): PdfColor {
    const channel = (value: number) =>
      Math.trunc(Math.max(0, Math.min(255, 255 * (1 - value) * (1 - black))));
    const color = new PdfColor(channel(cyan), channel(magenta), channel(yellow));
    color.#cyan = cyan;
    color.#magenta = magenta;
    color.#yellow = yellow;
    color.#black = black;
    return color;
  }

  /** From 0, black, to 1, white. */
  static fromGray(gray: number): PdfColor {
    const value = Math.max(0, Math.min(1, gray));
    const channel = Math.round(value * 255);
    const color = new PdfColor(channel, channel, channel);
    color.#cyan = value;
    color.#magenta = value;
    color.#yellow = value;
    color.#black = value;
    color.#gray = value;
    return color;
  }

  /** @internal A grey, red-green-blue or CMYK colour as files have it; undefined for any other count of numbers. */
  static fromComponents(components: readonly number[]): PdfColor | undefined {
    const [a, b, c, d] = components.map((value) => Math.min(1, Math.max(0, value)));
    if (components.length === 1) return PdfColor.fromGray(a);
    if (components.length === 3) {
      return new PdfColor(Math.round(255 * a), Math.round(255 * b), Math.round(255 * c));
    }
    return components.length === 4 ? PdfColor.fromCMYK(a, b, c, d) : undefined;
  }

  /** A colour that paints nothing. */
  static empty(): PdfColor {
    const color = new PdfColor(0, 0, 0, 0);
    color.#black = 0;
    return color;
  }

  /** Whether the colour paints nothing. */
  get isEmpty(): boolean {
    return !this.#filled;
  }

  get alpha(): number {
    return this.#alpha;
  }

  /** @internal From 0 to 1, for a colour that lets something through; undefined for any other. */
  get opacity(): number | undefined {
    return this.#alpha > 0 && this.#alpha < 255 ? this.#alpha / 255 : undefined;
  }

  get r(): number {
    return this.#red;
  }

  set r(value: number) {
    this.#red = value;
    this.#channelChanged();
  }

  get g(): number {
    return this.#green;
  }

  set g(value: number) {
    this.#green = value;
    this.#channelChanged();
  }

  get b(): number {
    return this.#blue;
  }

  set b(value: number) {
    this.#blue = value;
    this.#channelChanged();
  }

  equals(other: PdfColor): boolean {
    return (
      this.#red === other.#red &&
      this.#green === other.#green &&
      this.#blue === other.#blue &&
      this.#alpha === other.#alpha &&
      this.#filled === other.#filled &&
      this.#cyan === other.#cyan &&
      this.#magenta === other.#magenta &&
      this.#yellow === other.#yellow &&
      this.#black === other.#black &&
      this.#gray === other.#gray
    );
  }

  /** @internal The colour as annotations store it: red, green and blue from 0 to 1. */
  toArray(): PdfArray {
    return new PdfArray([this.#red / 255, this.#green / 255, this.#blue / 255]);
  }

  /** @internal The operator that selects the colour; no text for an empty one. */
  getString(forStroking: boolean): string {
    if (this.isEmpty) return "";
    this.#operands ??= `${this.#red / 255} ${this.#green / 255} ${this.#blue / 255}`;
    return `${this.#operands} ${forStroking ? "RG" : "rg"}`;
  }

  #channelChanged(): void {
    this.#operands = undefined;
    this.#filled = true;
    this.#assignCMYK();
  }

  #assignCMYK(): void {
    const cyan = 1 - this.#red / 255;
    const magenta = 1 - this.#green / 255;
    const yellow = 1 - this.#blue / 255;
    const black = Math.min(cyan, magenta, yellow);
    const share = (value: number) => (black === 1 ? 0 : (value - black) / (1 - black));
    this.#cyan = share(cyan);
    this.#magenta = share(magenta);
    this.#yellow = share(yellow);
    this.#black = black;
  }
}
