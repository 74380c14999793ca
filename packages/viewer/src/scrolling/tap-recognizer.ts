import type { Pointer } from "./pointer-gestures.ts";

const maxTapTime = 500;
const doubleTapTime = 300;
const doubleTapDistance = 100;
const tapDelay = 300;

type Place = Pick<Pointer, "x" | "y">;

/** How far a pointer may stray on an axis before it drags. No hand holds a mouse or a pen still. */
const dragDistance = 5;
const fingerDragDistance = 18;

/** Whether a pointer is too far from where it came down for a tap. */
export function isDrag(from: Place, pointer: Pointer): boolean {
  return !isNear(pointer, from, pointer.type === "touch" ? fingerDragDistance : dragDistance);
}

/** Tells taps from drags, long presses and double taps. */
export class TapRecognizer {
  readonly #onTap: () => void;
  #isTapCandidate = false;
  #isDoubleTapped = false;
  /** A third quick tap begins a new pair. */
  #isPairComplete = false;
  #down: Pointer | undefined;

  /** `onTap` is called late, since a second tap may follow that makes it a double one. */
  constructor(onTap: () => void) {
    this.#onTap = onTap;
  }

  down(pointer: Pointer): void {
    const previous = this.#down;
    this.#isTapCandidate = true;
    this.#isDoubleTapped =
      previous !== undefined &&
      pointer.time - previous.time < doubleTapTime &&
      isNear(pointer, previous, doubleTapDistance);
    this.#down = pointer;
  }

  move(pointer: Pointer): void {
    if (!this.#down || isDrag(this.#down, pointer)) this.cancel();
  }

  /** Returns whether this ends a double tap. */
  up(pointer: Pointer): boolean {
    if (!this.#down || pointer.time - this.#down.time >= maxTapTime) this.cancel();
    if (!this.#isTapCandidate) return false;
    setTimeout(() => {
      if (this.#isTapCandidate && !this.#isDoubleTapped) this.#onTap();
    }, tapDelay);
    this.#isPairComplete = this.#isDoubleTapped && !this.#isPairComplete;
    return this.#isPairComplete;
  }

  /** What the pointer does is no tap. */
  cancel(): void {
    this.#isTapCandidate = false;
  }

  /** There was no pointer: the next tap is no second one. */
  forget(): void {
    this.cancel();
    this.#down = undefined;
  }
}

/** Whether two places are less than a distance apart on each axis. */
function isNear(a: Place, b: Place, distance: number): boolean {
  return Math.abs(a.x - b.x) < distance && Math.abs(a.y - b.y) < distance;
}
