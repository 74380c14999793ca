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

type Velocity = readonly [x: number, y: number];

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
  /** Where the pointers lay when they last moved the view, or came or went. */
  #centre = new PdfPoint(0, 0);
  #isDragging = false;
  #trail: { x: number; y: number; time: number }[] = [];
  /** The first of two fingers that scrolled has left: they seldom do so at the same moment. */
  #parting: { readonly velocity: Velocity; readonly time: number } | undefined;

  constructor(scrollable: PdfScrollable, listener: GestureListener) {
    this.#scrollable = scrollable;
    this.#listener = listener;
    this.#taps = new TapRecognizer(() => listener.onTap());
  }

  /** Whether the pointers move the view, and what lies below them gets no click. */
  get isDragging(): boolean {
    return this.#isDragging;
  }

  isWaitingFor(pointerId: number): boolean {
    return !this.#isDragging && this.#pointers.size === 1 && this.#pointers.has(pointerId);
  }

  /** `isNoTap`: the pointer stops what was still moving, or its tap is for something on the page. */
  down(pointer: Pointer, isNoTap: boolean): void {
    // The others are the hand that holds it.
    if (pointer.type === "pen") for (const other of this.#pointers.values()) this.cancel(other);
    this.#parting = undefined;
    this.#taps.down(pointer);
    this.#pointers.set(pointer.id, pointer);
    if (isNoTap || this.#pointers.size > 1) this.#taps.cancel();
    if (this.#pointers.size > 1) this.#isDragging = true;
    this.#takeGrip();
  }

  move(pointer: Pointer): void {
    if (!this.#pointers.has(pointer.id)) return;
    this.#pointers.set(pointer.id, pointer);
    if (this.#pointers.size === 1) this.#taps.move(pointer);
    if (!this.#isDragging) {
      if (!isDrag(this.#centre, pointer)) return;
      this.#isDragging = true;
      this.#takeGrip();
      return;
    }
    const { centre, spread } = this.#measure();
    const grip = this.#grip;
    // Only a pinch zooms: while one finger drags, the scale may change in other ways.
    const scale =
      grip.spread > 0 ? grip.scale * steady(spread / grip.spread) : this.#scrollable.scale;
    this.#scrollable.zoomAt(scale, this.#centre, centre);
    this.#centre = centre;
    this.#trail.push({ x: centre.x, y: centre.y, time: pointer.time });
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
    this.#parting = undefined;
    this.#release(pointer.time);
  }

  #release(time: number): void {
    const parting = this.#parting;
    const isTogether = parting && time - parting.time <= velocityTime;
    const velocity = isTogether ? parting.velocity : this.#velocityAt(time);
    if (this.#pointers.size > 0) {
      const hasZoomed = this.#scrollable.scale !== this.#grip.scale;
      this.#parting = hasZoomed ? undefined : { velocity, time };
      this.#takeGrip();
    } else if (this.#isDragging) {
      this.#isDragging = false;
      this.#listener.onEnd(...velocity);
    }
  }

  #takeGrip(): void {
    const { centre, spread } = this.#measure();
    this.#grip = { spread, scale: this.#scrollable.scale };
    this.#centre = centre;
    this.#trail = [];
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

  #velocityAt(time: number): Velocity {
    const last = this.#trail.at(-1);
    const first = this.#trail.find((step) => time - step.time <= velocityTime);
    if (!last || !first || last.time <= first.time || time - last.time > restTime) return [0, 0];
    const seconds = (last.time - first.time) / 1000;
    return [(last.x - first.x) / seconds, (last.y - first.y) / seconds];
  }
}

/** Fingers that only scroll never keep their distance: small changes of it count as none, and large ones in full. */
function steady(ratio: number): number {
  const change = Math.log(ratio);
  const size = Math.abs(change);
  const counted = Math.min(size, Math.max(0, 2 * (size - zoomSlack)));
  return Math.exp(Math.sign(change) * counted);
}
