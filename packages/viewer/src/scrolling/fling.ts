import { PdfPoint } from "@paperlon/engine";

/** How sharply a flick slows down, and the speed (in pixels per second) that gives its measure. */
const deceleration = Math.log(0.78) / Math.log(0.9);
const referenceSpeed = 2224;
const inflexion = 0.35;

const minSpeed = 50;
const maxSpeed = 8000;

/** How a page moves on after the finger has left it: fast at first, then ever more slowly. */
export class Fling {
  readonly #distance: PdfPoint;
  readonly #duration: number;
  readonly #start: number;

  /** The velocity is in pixels per second, the time in milliseconds. */
  constructor(velocityX: number, velocityY: number, start: number) {
    const speed = Math.hypot(velocityX, velocityY);
    const limited = speed < minSpeed ? 0 : Math.min(speed, maxSpeed);
    const seconds =
      deceleration * inflexion * (limited / referenceSpeed) ** (1 / (deceleration - 1));
    const reach = speed > 0 ? ((limited / speed) * seconds) / deceleration : 0;
    this.#distance = new PdfPoint(velocityX * reach, velocityY * reach);
    this.#duration = seconds * 1000;
    this.#start = start;
  }

  /** How far it has come since the start. */
  distanceAt(time: number): PdfPoint {
    const left = this.isOverAt(time) ? 0 : 1 - Math.max(0, time - this.#start) / this.#duration;
    const share = 1 - left ** deceleration;
    return new PdfPoint(this.#distance.x * share, this.#distance.y * share);
  }

  isOverAt(time: number): boolean {
    return time - this.#start >= this.#duration;
  }
}
