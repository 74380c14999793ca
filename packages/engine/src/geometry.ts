/** A position in points; unless said otherwise it counts from the top left, y growing down. */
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

/** In points unless said otherwise. */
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

/** An area in points; unless said otherwise it counts from the top left, y growing down. */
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

  /** The smallest rectangle that holds all the points. */
  static around(points: readonly PdfPoint[]): PdfRectangle {
    let [left, top, right, bottom] = [Infinity, Infinity, -Infinity, -Infinity];
    for (const { x, y } of points) {
      left = Math.min(left, x);
      top = Math.min(top, y);
      right = Math.max(right, x);
      bottom = Math.max(bottom, y);
    }
    return new PdfRectangle(left, top, right - left, bottom - top);
  }

  get right(): number {
    return this.x + this.width;
  }

  get bottom(): number {
    return this.y + this.height;
  }

  /** The upper edge where y grows up, as it does in a file's own coordinates. */
  get maxY(): number {
    return this.y + this.height;
  }

  get size(): PdfSize {
    return new PdfSize(this.width, this.height);
  }

  get location(): PdfPoint {
    return new PdfPoint(this.x, this.y);
  }

  /** The smallest rectangle that holds both. */
  union(other: PdfRectangle): PdfRectangle {
    const [x, y] = [Math.min(this.x, other.x), Math.min(this.y, other.y)];
    const [right, end] = [Math.max(this.right, other.right), Math.max(this.maxY, other.maxY)];
    return new PdfRectangle(x, y, right - x, end - y);
  }

  /** What both cover; undefined when that is no area. */
  intersection(other: PdfRectangle): PdfRectangle | undefined {
    const [x, y] = [Math.max(this.x, other.x), Math.max(this.y, other.y)];
    const [right, end] = [Math.min(this.right, other.right), Math.min(this.maxY, other.maxY)];
    return right > x && end > y ? new PdfRectangle(x, y, right - x, end - y) : undefined;
  }

  /** The rectangle that leaves so much free inside of this one, on the left and right and above and below. */
  inset(sides: number, ends = sides): PdfRectangle {
    const { x, y, width, height } = this;
    return new PdfRectangle(x + sides, y + ends, width - 2 * sides, height - 2 * ends);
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

const radians = (degrees: number) => (degrees * Math.PI) / 180;

/** Maps (x, y) to (a x + c y + e, b x + d y + f). */
export class PdfTransformationMatrix {
  static readonly identity = new PdfTransformationMatrix(1, 0, 0, 1, 0, 0);

  readonly a: number;
  readonly b: number;
  readonly c: number;
  readonly d: number;
  readonly e: number;
  readonly f: number;

  constructor(a: number, b: number, c: number, d: number, e: number, f: number) {
    this.a = a;
    this.b = b;
    this.c = c;
    this.d = d;
    this.e = e;
    this.f = f;
  }

  /** Scales, then moves. */
  static placing(x: number, y: number, scaleX = 1, scaleY = 1): PdfTransformationMatrix {
    return new PdfTransformationMatrix(scaleX, 0, 0, scaleY, x, y);
  }

  /** Turns from the x axis toward the y axis, in degrees. */
  static rotation(angle: number): PdfTransformationMatrix {
    const turn = Number(radians(angle).toExponential(9));
    const [cos, sin] = [Math.cos(turn), Math.sin(turn)];
    return new PdfTransformationMatrix(cos, sin, -sin, cos, 0, 0);
  }

  /** A rotation by a multiple of 90 degrees, without a trace of rounding. */
  static quarterTurn(angle: number): PdfTransformationMatrix {
    const [a, b, c, d] = PdfTransformationMatrix.rotation(angle).elements.map(Math.round);
    return new PdfTransformationMatrix(a, b, c, d, 0, 0);
  }

  /** Slants both axes, in degrees. */
  static skew(angleX: number, angleY: number): PdfTransformationMatrix {
    const [b, c] = [Math.tan(radians(angleX)), Math.tan(radians(angleY))];
    return new PdfTransformationMatrix(1, b, c, 1, 0, 0);
  }

  /** Six numbers as a file has them; undefined for anything else. */
  static fromNumbers(numbers: readonly number[] | undefined): PdfTransformationMatrix | undefined {
    if (numbers?.length !== 6) return undefined;
    const [a, b, c, d, e, f] = numbers;
    return new PdfTransformationMatrix(a, b, c, d, e, f);
  }

  get elements(): [a: number, b: number, c: number, d: number, e: number, f: number] {
    return [this.a, this.b, this.c, this.d, this.e, this.f];
  }

  /** Does what this matrix does, and then what `next` does. */
  multiply(next: PdfTransformationMatrix): PdfTransformationMatrix {
    const { a, b, c, d, e, f } = next;
    return new PdfTransformationMatrix(
      this.a * a + this.b * c,
      this.a * b + this.b * d,
      this.c * a + this.d * c,
      this.c * b + this.d * d,
      this.e * a + this.f * c + e,
      this.e * b + this.f * d + f,
    );
  }

  /** Undoes what this matrix does, unless that left no area. */
  get inverse(): PdfTransformationMatrix {
    const { a, b, c, d, e, f } = this;
    const area = a * d - b * c;
    const elements = [d, -b, -c, a, c * f - d * e, b * e - a * f].map((value) => value / area);
    return PdfTransformationMatrix.fromNumbers(elements)!;
  }

  transform({ x, y }: PdfPoint): PdfPoint {
    return new PdfPoint(this.a * x + this.c * y + this.e, this.b * x + this.d * y + this.f);
  }

  /** The upright box around a transformed rectangle. */
  transformBounds({ x, y, right, maxY }: PdfRectangle): PdfRectangle {
    const corners = [
      new PdfPoint(x, y),
      new PdfPoint(right, y),
      new PdfPoint(x, maxY),
      new PdfPoint(right, maxY),
    ];
    return PdfRectangle.around(corners.map((corner) => this.transform(corner)));
  }
}

/**
 * What a box looks like once it is turned by a multiple of 90 degrees, from the x axis toward the y axis: its size, and
 * the matrix that leads there from where it lies. Then its lowest x and y are 0.
 */
export function turnBox(
  box: PdfRectangle,
  angle: number,
): { readonly size: PdfSize; readonly matrix: PdfTransformationMatrix } {
  const turn = PdfTransformationMatrix.quarterTurn(angle);
  const { x, y } = turn.transformBounds(box);
  return {
    size: turn.a === 0 ? new PdfSize(box.height, box.width) : box.size,
    matrix: turn.multiply(PdfTransformationMatrix.placing(-x, -y)),
  };
}
