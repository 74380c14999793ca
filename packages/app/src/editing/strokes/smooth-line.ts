import { PdfPoint } from "@paperlon/engine";

type Position = Pick<PdfPoint, "x" | "y">;

/** Browsers leave a line without any length out of a canvas. */
const dot = 0.01;

/**
 * A smooth line along points: between the middles of the lines that join them, each point bends its
 * two into a curve. As path data it is written so that SVG elements, the `Path2D` of a canvas and
 * `PdfPath.fromData` take it.
 */
export class SmoothLine {
  #data: string;
  /** Where the data end. */
  #end: Position;
  /** The point behind that, which the next one makes a curve. */
  #last: PdfPoint | undefined;

  constructor([first, ...others]: readonly PdfPoint[]) {
    this.#data = `M${write(first)}`;
    this.#end = first;
    for (const point of others) this.add(point);
  }

  add(point: PdfPoint): void {
    if (this.#last) {
      this.#data += this.#curveTo(point);
      this.#end = between(this.#last, point, 1 / 2);
    }
    this.#last = point;
  }

  /** Gives the path data, on to a point that is none of the line's yet, if there is one. */
  toData(next?: PdfPoint): string {
    const curve = next && this.#last ? this.#curveTo(next) : "";
    const end = next ?? this.#last ?? { x: this.#end.x + dot, y: this.#end.y };
    return `${this.#data}${curve}L${write(end)}`;
  }

  /** Gives the path data as far as no other point changes them. From now on the line's begin there. */
  cut(): string {
    const data = this.#data;
    this.#data = `M${write(this.#end)}`;
    return data;
  }

  #curveTo(point: PdfPoint): string {
    const last = this.#last!;
    const end = between(last, point, 1 / 2);
    const [before, after] = [this.#end, end].map((side) => between(side, last, 2 / 3));
    return `C${write(before)} ${write(after)} ${write(end)}`;
  }
}

export function between(from: Position, to: Position, part: number): PdfPoint {
  return new PdfPoint(from.x + (to.x - from.x) * part, from.y + (to.y - from.y) * part);
}

function write({ x, y }: Position): string {
  return `${Math.round(x * 100) / 100} ${Math.round(y * 100) / 100}`;
}
