import type { Pointer } from "./scrolling/pointer-gestures.ts";
import { isDrag } from "./scrolling/tap-recognizer.ts";

/** Follows a pointer in place of the view. */
export interface PointerOwner {
  /** Without it the browser does with the pointer what it always does: a mouse selects a field's text. */
  readonly move?: (event: PointerEvent) => void;
  /** It also takes taps: it moves no sooner than the view would. */
  readonly isTapped?: boolean;
  readonly up?: (event: PointerEvent) => void;
  /**
   * Follows two fingers, from when the second one comes until one of them leaves: then the other does nothing
   * any more. Who has this keeps both of them from the view.
   */
  readonly pinch?: (first: PointerEvent, second: PointerEvent) => void;
  /** Whether another finger that comes down is a stray one, which does nothing. */
  readonly isSure?: (event: PointerEvent) => boolean;
  /** The pointer is gone: the system took it, or another finger came and both move the view now. */
  readonly cancel?: () => void;
}

/** What an owner has of the pointers on the pages: one, or two that pinch. */
export class PointerClaim {
  readonly owner: PointerOwner;
  readonly target: Element;
  readonly #read: (event: PointerEvent) => Pointer;
  /** What its pointers did last. */
  readonly #events: PointerEvent[];
  #hasPinched = false;
  /** Where a pointer came down that may still be a tap. */
  #tap: Pointer | undefined;

  /** `read` says where in the viewport a pointer is. */
  constructor(owner: PointerOwner, event: PointerEvent, read: (event: PointerEvent) => Pointer) {
    this.owner = owner;
    this.target = event.target as Element;
    this.#read = read;
    this.#events = [event];
    this.#tap = owner.isTapped ? read(event) : undefined;
  }

  /** What its pointer did last, or the first of two. */
  get last(): PointerEvent {
    return this.#events[0];
  }

  has(event: PointerEvent): boolean {
    return this.#placeOf(event) >= 0;
  }

  /** Returns whether another pointer is kept from the view: it pinches, or is nobody's. */
  join(event: PointerEvent): boolean {
    // The hand that holds a pen often lies on the screen before that does.
    if (event.pointerType !== "pen" && this.owner.isSure?.(event)) return true;
    if (!this.owner.pinch) return false;
    if (this.#hasPinched) return true;
    this.#hasPinched = true;
    this.#tap = undefined;
    this.#events.push(event);
    this.owner.pinch(this.#events[0], event);
    return true;
  }

  /** Returns whether the owner drags with it. */
  move(event: PointerEvent): boolean {
    if (this.#tap && !isDrag(this.#tap, this.#read(event))) return false;
    this.#tap = undefined;
    this.#events[this.#placeOf(event)] = event;
    const [first, second] = this.#events;
    if (second) this.owner.pinch?.(first, second);
    else if (!this.#hasPinched) this.owner.move?.(event);
    return this.owner.move !== undefined;
  }

  /** Returns whether another one is left. */
  leave(event: PointerEvent): boolean {
    this.#events.splice(this.#placeOf(event), 1);
    return this.#events.length > 0;
  }

  #placeOf({ pointerId }: PointerEvent): number {
    return this.#events.findIndex((event) => event.pointerId === pointerId);
  }
}
