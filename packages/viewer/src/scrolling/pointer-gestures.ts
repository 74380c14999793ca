import { PdfPoint } from "@paperlon/engine";
import type { PdfScrollable } from "./pdf-scrollable.ts";
import { isDrag, TapRecognizer } from "./tap-recognizer.ts";

/** A finger, pen or mouse: where it is in the viewport, and when, in milliseconds. */
export interface Pointer {
  readonly id: number;
  readonly type: string;
  readonly x: number;
  readonly y: number;
  readonly time: number;
}

export interface GestureListener {
  onTap(): void;
  onDoubleTap(position: PdfPoint): void;
  /** The view was moved or zoomed. */
  onMove(): void;
  /** The last pointer has left; the velocity is in pixels per second. */
  onEnd(velocityX: number, velocityY: number): void;
}

/** Movements older than this say nothing about the speed at the end. */
const velocityTime = 100;
const restTime = 40;

/** By what share the distance of two fingers changes at least, as a logarithm, before they zoom. */
const zoomSlack = 0.08;

/** Moves and zooms the view as the pointers on it do. */
export class PointerGestures {
  readonly #scrollable: PdfScrollable;
  readonly #listener: GestureListener;
  readonly #taps: TapRecognizer;
  readonly #pointers = new Map<number, Pointer>();
  /** How far apart the pointers lay, and the scale, when the last one came or went. */
  #grip = { spread: 0, scale: 1 };
  /** By what share that distance has changed since, as a logarithm. */
  #change = 0;
  /** How much of such a change doesn't zoom. A pinch makes up for it as it goes on. */
  #slack = zoomSlack;
  /** Where the pointers lay when they last moved the view, or came or went. */
  #centre = new PdfPoint(0, 0);
  #isDragging = false;
  /** How far each movement went. */
  #trail: { x: number; y: number; time: number }[] = [];

  constructor(scrollable: PdfScrollable, listener: GestureListener) {
    this.#scrollable = scrollable;
    this.#listener = listener;
    this.#taps = new TapRecognizer(() => listener.onTap());
  }

  /** Whether the pointers move the view, and what lies below them gets no click. */
  get isDragging(): boolean {
    return this.#isDragging;
  }

  isAlone(pointerId: number): boolean {
    return this.#pointers.size === 1 && this.#pointers.has(pointerId);
  }

  /** `isNoTap`: the pointer stops what was still moving, or its tap is for something on the page. */
  down(pointer: Pointer, isNoTap: boolean): void {
    // The others are the hand that holds it.
    if (pointer.type === "pen") for (const other of this.#pointers.values()) this.cancel(other);
    this.#trail = [];
    this.#taps.down(pointer);
    this.#pointers.set(pointer.id, pointer);
    if (isNoTap || this.#pointers.size > 1) this.#taps.cancel();
    if (this.#pointers.size > 1) this.#isDragging = true;
    this.#takeGrip();
  }

  move(pointer: Pointer): void {
    if (!this.#pointers.has(pointer.id)) return;
    // Fingers report one after the other: only what they did at the same time can be a pinch.
    if (pointer.time !== this.#trail.at(-1)?.time) this.#slack = this.#slackLeft;
    this.#pointers.set(pointer.id, pointer);
    if (this.#pointers.size === 1) this.#taps.move(pointer);
    if (!this.#isDragging) {
      if (!isDrag(this.#centre, pointer)) return;
      this.#isDragging = true;
      this.#takeGrip();
      return;
    }
    const { centre, spread } = this.#measure();
    // Only a pinch zooms: while one finger drags, the scale may change in other ways.
    const scale = this.#grip.spread > 0 ? this.#pinch(spread) : this.#scrollable.scale;
    this.#scrollable.zoomAt(scale, this.#centre, centre);
    const { x, y } = this.#centre;
    this.#trail.push({ x: centre.x - x, y: centre.y - y, time: pointer.time });
    this.#centre = centre;
    this.#listener.onMove();
  }

  up(pointer: Pointer): void {
    if (!this.#pointers.delete(pointer.id)) return;
    const isDoubleTap = this.#taps.up(pointer);
    this.#release(pointer.time);
    if (isDoubleTap) this.#listener.onDoubleTap(new PdfPoint(pointer.x, pointer.y));
  }

  /** The system or something on a page took the pointer: it ends here, and is no tap. */
  cancel(pointer: Pointer): void {
    if (!this.#pointers.delete(pointer.id)) return;
    this.#taps.forget();
    this.#trail = [];
    this.#release(pointer.time);
  }

  #release(time: number): void {
    if (this.#pointers.size > 0) {
      // Fingers seldom leave at the same moment. The pages run on after a scroll, and not after a pinch.
      if (this.#slackLeft === 0) this.#trail = [];
      this.#takeGrip();
    } else if (this.#isDragging) {
      this.#isDragging = false;
      this.#listener.onEnd(...this.#velocityAt(time));
    }
  }

  #takeGrip(): void {
    const { centre, spread } = this.#measure();
    this.#grip = { spread, scale: this.#scrollable.scale };
    this.#change = 0;
    this.#slack = zoomSlack;
    this.#centre = centre;
  }

  get #slackLeft(): number {
    return Math.min(this.#slack, Math.max(0, 2 * zoomSlack - Math.abs(this.#change)));
  }

  /** Fingers that only scroll never keep their distance. Returns the scale that is meant by it. */
  #pinch(spread: number): number {
    this.#change = Math.log(spread / this.#grip.spread);
    const counted = Math.max(0, Math.abs(this.#change) - this.#slackLeft);
    return this.#grip.scale * Math.exp(Math.sign(this.#change) * counted);
  }

  /** The pointers' centre and their mean distance from it. */
  #measure(): { readonly centre: PdfPoint; readonly spread: number } {
    const pointers = [...this.#pointers.values()];
    const mean = (of: (pointer: Pointer) => number) =>
      pointers.reduce((sum, pointer) => sum + of(pointer), 0) / pointers.length;
    const centre = new PdfPoint(
      mean(({ x }) => x),
      mean(({ y }) => y),
    );
    return { centre, spread: mean(({ x, y }) => Math.hypot(x - centre.x, y - centre.y)) };
  }

  #velocityAt(time: number): [x: number, y: number] {
    const [first, ...others] = this.#trail.filter((step) => time - step.time <= velocityTime);
    const last = others.at(-1);
    if (!last || last.time <= first.time || time - last.time > restTime) return [0, 0];
    const seconds = (last.time - first.time) / 1000;
    const distance = (axis: "x" | "y") => others.reduce((sum, step) => sum + step[axis], 0);
    return [distance("x") / seconds, distance("y") / seconds];
  }
}
