import { PdfArgumentError } from "../errors.ts";
import { PdfArray } from "../primitives/pdf-array.ts";
import { PdfNumber } from "../primitives/pdf-number.ts";

/** Advance widths by character code, in thousandths of the font size. */
export abstract class WidthTable {
  abstract at(code: number): number;
}

/** A font's measures in thousandths of its size; the methods give them in points. */
export class PdfFontMetrics {
  ascent = 0;
  /** Below the baseline, so negative in nearly every font. */
  descent = 0;
  name = "";
  postScriptName = "";
  size = 0;
  lineGap = 0;
  widthTable: WidthTable = new StandardWidthTable([]);

  /** The same measures for a font that gets sizes of its own. */
  clone(): PdfFontMetrics {
    return Object.assign(new PdfFontMetrics(), this);
  }

  getAscent(): number {
    return this.ascent * 0.001 * this.size;
  }

  getDescent(): number {
    return this.descent * 0.001 * this.size;
  }

  getHeight(): number {
    return this.getAscent() + Math.abs(this.getDescent()) + this.lineGap * 0.001 * this.size;
  }
}

/** One width for each code from `firstCode` on. */
export class StandardWidthTable extends WidthTable {
  readonly widths: ArrayLike<number>;
  readonly firstCode: number;

  constructor(widths: ArrayLike<number>, firstCode = 0) {
    super();
    this.widths = widths;
    this.firstCode = firstCode;
  }

  at(code: number): number {
    const index = code - this.firstCode;
    const width = this.widths[index];
    if (width === undefined) {
      throw new PdfArgumentError("The character is not supported by the font.", { value: index });
    }
    return width;
  }
}

/** Widths of ranges of codes; where ranges overlap the last one wins. */
export class CjkWidthTable extends WidthTable {
  readonly width: CjkWidth[];
  readonly defaultWidth = 1000;

  constructor(width: CjkWidth[]) {
    super();
    this.width = width;
  }

  at(code: number): number {
    for (let i = this.width.length - 1; i >= 0; i--) {
      const range = this.width[i];
      if (code >= range.from && code <= range.to) return range.at(code);
    }
    return this.defaultWidth;
  }
}

export abstract class CjkWidth {
  readonly from: number;
  readonly to: number;

  constructor(from: number, to: number) {
    this.from = from;
    this.to = to;
  }

  abstract at(code: number): number;

  /** Writes the range in the form of a /W array. */
  abstract appendToArray(array: PdfArray): void;

  protected checkRange(code: number): void {
    if (code < this.from || code > this.to) {
      throw new RangeError(`${code}, Index is out of range.`);
    }
  }
}

export class CjkSameWidth extends CjkWidth {
  readonly width: number;

  constructor(from: number, to: number, width: number) {
    super(from, to);
    this.width = width;
  }

  at(code: number): number {
    this.checkRange(code);
    return this.width;
  }

  appendToArray(array: PdfArray): void {
    array.add(new PdfNumber(this.from));
    array.add(new PdfNumber(this.to));
    array.add(new PdfNumber(this.width));
  }
}

export class CjkDifferentWidth extends CjkWidth {
  readonly width: readonly number[];

  constructor(from: number, width: readonly number[]) {
    super(from, from + width.length - 1);
    this.width = width;
  }

  at(code: number): number {
    this.checkRange(code);
    return this.width[code - this.from];
  }

  appendToArray(array: PdfArray): void {
    array.add(new PdfNumber(this.from));
    array.add(new PdfArray(this.width));
  }
}
