/** Positions and sizes in points; unless said otherwise the origin is the top left, y growing down. */
export class PdfPoint {
  readonly x: number;
  readonly y: number;

  constructor(x: number, y: number) {
    this.x = x;
    this.y = y;
  }

  equals(other: PdfPoint): boolean {
    return this.x === other.x && this.y === other.y;
  }
}

export class PdfSize {
  readonly width: number;
  readonly height: number;

  constructor(width: number, height: number) {
    this.width = width;
    this.height = height;
  }

  equals(other: PdfSize): boolean {
    return this.width === other.width && this.height === other.height;
  }
}

export class PdfRectangle {
  readonly x: number;
  readonly y: number;
  readonly width: number;
  readonly height: number;

  constructor(x: number, y: number, width: number, height: number) {
    this.x = x;
    this.y = y;
    this.width = width;
    this.height = height;
  }

  get right(): number {
    return this.x + this.width;
  }

  get bottom(): number {
    return this.y + this.height;
  }

  get size(): PdfSize {
    return new PdfSize(this.width, this.height);
  }

  get location(): PdfPoint {
    return new PdfPoint(this.x, this.y);
  }

  equals(other: PdfRectangle): boolean {
    return (
      this.x === other.x &&
      this.y === other.y &&
      this.width === other.width &&
      this.height === other.height
    );
  }
}
