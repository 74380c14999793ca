import type { PdfPoint } from "@paperlon/engine";
import { between, SmoothLine } from "./smooth-line.ts";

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
  readonly #step: number;
  /** When the next point is due. */
  #due: number;

  /** @param step how far apart points are at least, so that a slow mouse draws no stairs */
  constructor({ point, time }: Position, step = 0) {
    this.#step = step;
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

  /** Leaves to others what is done of the path, as that of a `SmoothLine` does. */
  cut(): string {
    return this.#line.cut();
  }

  add(position: Position): void {
    const [before, due] = [this.#newest, this.#due];
    // Pointers report at any rate, and points at uneven distances would dent the line.
    const isLate = before && before.time < due && position.time > due + slack;
    const next = isLate ? positionAt(due, before, position) : position;
    if (next.time >= due - slack && this.#distanceTo(next) > this.#step) this.#keep(next);
    this.#newest = this.#distanceTo(position) > 0 ? position : undefined;
  }

  #distanceTo({ point }: Position): number {
    const { x, y } = this.#points.at(-1)!;
    return Math.hypot(point.x - x, point.y - y);
  }

  #keep({ point, time }: Position): void {
    this.#points.push(point);
    this.#line.add(point);
    this.#due = time + interval;
  }
}

/** Where the pointer was at a time between two positions. */
function positionAt(time: number, from: Position, to: Position): Position {
  const part = (time - from.time) / (to.time - from.time);
  return { point: between(from.point, to.point, part), time };
}
