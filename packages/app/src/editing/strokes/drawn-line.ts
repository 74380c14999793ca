import { PdfPoint } from "@paperlon/engine";
import { SmoothLine } from "./smooth-line.ts";

interface Position {
  readonly point: PdfPoint;
  readonly time: number;
}

/** One point in so many milliseconds is kept. */
const interval = 16;
/** A position that comes so much sooner or later than that, in milliseconds, is kept as it is. */
const slack = 3;

/** A line that is being drawn: positions in, a path out. */
export class DrawnLine {
  readonly #points: PdfPoint[];
  readonly #line: SmoothLine;
  /** The end of the line, as long as it isn't among the points. */
  #newest: Position | undefined;
  /** When the next point is due. */
  #due: number;

  constructor({ point, time }: Position) {
    this.#points = [point];
    this.#line = new SmoothLine(this.#points);
    this.#due = time + interval;
  }

  get points(): readonly PdfPoint[] {
    return this.#newest ? [...this.#points, this.#newest.point] : this.#points;
  }

  /** The path data, as a `SmoothLine` gives them. */
  toData(): string {
    return this.#line.toData(this.#newest?.point);
  }

  add(position: Position): void {
    const { point, time } = position;
    const [before, due] = [this.#newest, this.#due];
    // A pointer that only goes up again is where it was.
    if (!before && point.equals(this.#points.at(-1)!)) return;
    if (time < due - slack) {
      this.#newest = position;
    } else if (before && before.time < due && time > due + slack) {
      // Pointers report at any rate, and points at uneven distances would dent the line.
      this.#keep(between(before, position, due), due);
      this.#newest = position;
    } else {
      this.#keep(point, time);
      this.#newest = undefined;
    }
  }

  #keep(point: PdfPoint, time: number): void {
    this.#points.push(point);
    this.#line.add(point);
    this.#due = time + interval;
  }
}

/** Where the pointer was at a time between two positions. */
function between(from: Position, to: Position, time: number): PdfPoint {
  const part = (time - from.time) / (to.time - from.time);
  const { x, y } = from.point;
  return new PdfPoint(x + (to.point.x - x) * part, y + (to.point.y - y) * part);
}
