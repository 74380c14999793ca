import { PdfPoint } from "@paperlon/engine";
import { Fling } from "./fling.ts";
import type { PdfScrollable } from "./pdf-scrollable.ts";
import { type Pointer, PointerGestures } from "./pointer-gestures.ts";
import { findKeyMove } from "./view-keys.ts";

export interface MotionListener {
  /** The view has moved; called once a frame. */
  onMove(): void;
  /** Hands have let go of the view, which may have another scale now. */
  onRest(): void;
  onTap(): void;
}

/** A wheel says when it zooms, but not when it is done. */
const wheelRestTime = 150;

/** A notch of a mouse wheel would zoom too far, a trackpad's steps stay below this. */
const maxWheelZoom = 30;

/** How long the zoom of a double tap takes, in milliseconds. */
const zoomTime = 250;

/** A zoom on its way: the layout point `point` stays at `place` in the viewport. */
interface RunningZoom {
  readonly point: PdfPoint;
  readonly place: PdfPoint;
  readonly from: number;
  readonly to: number;
  readonly start: number;
}

/** Turns what hands do into movements of the view. */
export class ViewMotion {
  enableDoubleTapZooming = true;
  readonly #scrollable: PdfScrollable;
  readonly #listener: MotionListener;
  readonly #gestures: PointerGestures;
  #frame: number | undefined;
  #fling: { readonly motion: Fling; readonly done: PdfPoint } | undefined;
  #zoom: RunningZoom | undefined;
  #wheelTimer: ReturnType<typeof setTimeout> | undefined;

  constructor(scrollable: PdfScrollable, listener: MotionListener) {
    this.#scrollable = scrollable;
    this.#listener = listener;
    this.#gestures = new PointerGestures(scrollable, {
      onTap: () => listener.onTap(),
      onDoubleTap: (position) => this.#toggleZoom(position),
      onMove: () => this.moved(),
      onEnd: (velocityX, velocityY) => this.#letGo(velocityX, velocityY),
    });
  }

  /** Whether pointers move the view right now. */
  get isDragging(): boolean {
    return this.#gestures.isDragging;
  }

  /** Whether the view moved by itself at a time: a busy page hears late of whoever taps after that. */
  wasRunningAt(time: number): boolean {
    return this.#fling !== undefined && !this.#fling.motion.isOverAt(time);
  }

  /** Whether the pointer is the only one. */
  isAlone(pointerId: number): boolean {
    return this.#gestures.isAlone(pointerId);
  }

  /** Whether the pointer is the only one, and hasn't moved the view yet. */
  isWaitingFor(pointerId: number): boolean {
    return this.isAlone(pointerId) && !this.isDragging;
  }

  /** `isTaken`: the tap, should it be one, is for something on the page. */
  pointerDown(pointer: Pointer, isTaken = false): void {
    const isStop = this.wasRunningAt(pointer.time);
    this.halt();
    this.#gestures.down(pointer, isTaken || isStop);
  }

  pointerMove(pointer: Pointer): void {
    this.#gestures.move(pointer);
  }

  pointerUp(pointer: Pointer): void {
    this.#gestures.up(pointer);
  }

  pointerCancel(pointer: Pointer): void {
    this.#gestures.cancel(pointer);
  }

  /** Scrolls by a distance on the screen. */
  wheel(deltaX: number, deltaY: number): void {
    this.halt();
    this.#scrollable.moveBy(-deltaX, -deltaY);
    this.moved();
  }

  /** Zooms as a trackpad pinch or the wheel with Ctrl asks for. */
  wheelZoom(delta: number, position: PdfPoint): void {
    this.halt();
    const steps = Math.min(Math.max(delta, -maxWheelZoom), maxWheelZoom);
    this.#scrollable.zoomAt(this.#scrollable.scale * Math.exp(-steps / 100), position);
    this.moved();
    clearTimeout(this.#wheelTimer);
    this.#wheelTimer = setTimeout(() => this.#listener.onRest(), wheelRestTime);
  }

  /** Returns whether the key does something here. */
  key(key: string, hasControl: boolean, hasShift: boolean): boolean {
    this.halt();
    const move = findKeyMove(key, hasControl);
    if (!move) return false;
    move(this.#scrollable, hasShift);
    if (hasControl) this.#listener.onRest();
    this.moved();
    return true;
  }

  /** Reports a movement with the next frame. */
  moved(): void {
    this.#frame ??= requestAnimationFrame((time) => this.#runFrame(time));
  }

  /** Ends what moves by itself: a flick where it is, a zoom where it was to go. */
  halt(): void {
    this.#fling = undefined;
    if (this.#zoom) this.#followZoom(Number.POSITIVE_INFINITY);
  }

  /** Forgets every movement that has not ended. */
  stop(): void {
    this.#fling = undefined;
    this.#zoom = undefined;
    clearTimeout(this.#wheelTimer);
    if (this.#frame !== undefined) cancelAnimationFrame(this.#frame);
    this.#frame = undefined;
  }

  #runFrame(time: number): void {
    this.#frame = undefined;
    this.#followFling(time);
    this.#followZoom(time);
    this.#listener.onMove();
  }

  #followFling(time: number): void {
    if (!this.#fling) return;
    const { motion, done } = this.#fling;
    const distance = motion.distanceAt(time);
    const before = this.#scrollable.currentOffset;
    this.#scrollable.moveBy(distance.x - done.x, distance.y - done.y);
    const isAtEnd = !distance.equals(done) && this.#scrollable.currentOffset.equals(before);
    const isOver = motion.isOverAt(time) || isAtEnd;
    this.#fling = isOver ? undefined : { motion, done: distance };
    if (this.#fling) this.moved();
  }

  #letGo(velocityX: number, velocityY: number): void {
    this.#listener.onRest();
    const now = performance.now();
    const motion = new Fling(velocityX, velocityY, now);
    if (motion.isOverAt(now)) return;
    this.#fling = { motion, done: new PdfPoint(0, 0) };
    this.moved();
  }

  #toggleZoom(position: PdfPoint): void {
    if (!this.enableDoubleTapZooming) return;
    const { scale } = this.#scrollable;
    this.#zoom = {
      point: this.#scrollable.pointAt(position),
      place: position,
      from: scale,
      to: scale <= 1 ? 2 : 1,
      start: performance.now(),
    };
    if (matchMedia("(prefers-reduced-motion: reduce)").matches) this.halt();
    this.moved();
  }

  #followZoom(time: number): void {
    if (!this.#zoom) return;
    const { point, place, from, to, start } = this.#zoom;
    const share = Math.min(Math.max(0, time - start) / zoomTime, 1);
    const eased = share * share * (3 - 2 * share);
    this.#scrollable.show(point, place, from * (to / from) ** eased);
    this.moved();
    if (share < 1) return;
    this.#zoom = undefined;
    this.#listener.onRest();
  }
}
