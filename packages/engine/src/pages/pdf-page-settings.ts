import { PdfSize } from "../geometry.ts";

/** Portrait: the width is the shorter side. Landscape: it is the longer one. */
export type PdfPageOrientation = "portrait" | "landscape";

const angles = ["rotateAngle0", "rotateAngle90", "rotateAngle180", "rotateAngle270"] as const;

export type PdfPageRotateAngle = (typeof angles)[number];

export function toDegrees(angle: PdfPageRotateAngle): number {
  return angles.indexOf(angle) * 90;
}

/** The quarter turns in a number of degrees, whole circles left out. */
export function fromDegrees(degrees: number): PdfPageRotateAngle {
  return angles[((Math.trunc(degrees / 90) % 4) + 4) % 4];
}

/** The space at the edges of a page that drawing leaves free, in points. */
export class PdfMargins {
  #left = 0;
  #top = 0;
  #right = 0;
  #bottom = 0;
  /** @internal While pages use the margins, setting them does nothing. */
  isInUse = false;

  get left(): number {
    return this.#left;
  }

  set left(value: number) {
    if (!this.isInUse) this.#left = value;
  }

  get top(): number {
    return this.#top;
  }

  set top(value: number) {
    if (!this.isInUse) this.#top = value;
  }

  get right(): number {
    return this.#right;
  }

  set right(value: number) {
    if (!this.isInUse) this.#right = value;
  }

  get bottom(): number {
    return this.#bottom;
  }

  set bottom(value: number) {
    if (!this.isInUse) this.#bottom = value;
  }

  setAll(value: number): void {
    this.left = this.top = this.right = this.bottom = value;
  }

  equals(other: PdfMargins): boolean {
    return (
      this.#left === other.left &&
      this.#top === other.top &&
      this.#right === other.right &&
      this.#bottom === other.bottom
    );
  }

  clone(): PdfMargins {
    const copy = new PdfMargins();
    copy.left = this.#left;
    copy.top = this.#top;
    copy.right = this.#right;
    copy.bottom = this.#bottom;
    return copy;
  }
}

/** Size, rotation and margins of new pages. A section's settings are fixed once it has pages. */
export class PdfPageSettings {
  #size: PdfSize;
  #orientation: PdfPageOrientation = "portrait";
  #rotate: PdfPageRotateAngle = "rotateAngle0";
  #margins = new PdfMargins();
  #isInUse = false;

  /**
   * A4 unless a size is given, and without margins. Pages are upright, however their size is given, unless the
   * orientation is "landscape".
   */
  constructor(size = new PdfSize(595, 842), orientation?: PdfPageOrientation) {
    this.#size = size;
    if (orientation) {
      this.#orientation = orientation;
      this.size = size;
    }
  }

  /** Setting it turns the size the way the orientation says. */
  get size(): PdfSize {
    return this.#size;
  }

  set size({ width, height }: PdfSize) {
    if (this.#isInUse) return;
    const [short, long] = [Math.min(width, height), Math.max(width, height)];
    this.#size =
      this.#orientation === "portrait" ? new PdfSize(short, long) : new PdfSize(long, short);
  }

  get width(): number {
    return this.#size.width;
  }

  get height(): number {
    return this.#size.height;
  }

  get orientation(): PdfPageOrientation {
    return this.#orientation;
  }

  set orientation(value: PdfPageOrientation) {
    if (this.#isInUse || value === this.#orientation) return;
    this.#orientation = value;
    this.size = this.#size;
  }

  get rotate(): PdfPageRotateAngle {
    return this.#rotate;
  }

  set rotate(value: PdfPageRotateAngle) {
    if (!this.#isInUse) this.#rotate = value;
  }

  get margins(): PdfMargins {
    return this.#margins;
  }

  set margins(value: PdfMargins) {
    if (!this.#isInUse) this.#margins = value;
  }

  setMargins(margins: number): void {
    this.#margins.setAll(margins);
  }

  /** @internal */
  setInUse(): void {
    this.#isInUse = true;
    this.#margins.isInUse = true;
  }

  /** @internal */
  clone(): PdfPageSettings {
    const copy = new PdfPageSettings(this.#size, this.#orientation);
    copy.rotate = this.#rotate;
    copy.margins = this.#margins.clone();
    return copy;
  }

  /** @internal Whether pages look the same with both. */
  hasSameLayout(other: PdfPageSettings): boolean {
    return (
      this.#size.equals(other.size) &&
      this.#orientation === other.orientation &&
      this.#rotate === other.rotate &&
      this.#margins.equals(other.margins)
    );
  }
}
