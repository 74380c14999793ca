import { PdfPoint, PdfRectangle } from "@paperlon/engine";
import { keepTouches, movementsOf, trackpad } from "@paperlon/platform";
import { PointerClaim, type PointerOwner } from "./pointer-claim.ts";
import type { Pointer } from "./scrolling/pointer-gestures.ts";
import type { ViewMotion } from "./scrolling/view-motion.ts";

/** How far a wheel scrolls when it counts in lines. */
const lineHeight = 40;

/** What takes the focus also takes the taps on it. */
export const takers = "a[href], button, input, select, textarea, [tabindex]";

/** Gives every pointer on the pages one owner: the view, unless something on a page claims it. */
export class Hands {
  readonly #motion: ViewMotion;
  #element: HTMLElement | undefined;
  #claim: PointerClaim | undefined;
  /** The pointer that went down last only stopped what was still moving. */
  #isStop = false;
  #isDown = false;

  constructor(motion: ViewMotion) {
    this.#motion = motion;
  }

  /**
   * Takes a pointer from the view: when it goes down, when it first moves, or after a long press.
   * Returns whether it was still to be had: alone, unclaimed and not moving the view.
   */
  claim(event: PointerEvent, owner: PointerOwner): boolean {
    if (this.#claim || !this.#motion.isWaitingFor(event.pointerId)) return false;
    this.#motion.pointerCancel(this.#read(event));
    this.#claim = new PointerClaim(owner, event, (next) => this.#read(next));
    return true;
  }

  /** Whether a pointer is pressing something on the pages, which would lose its click by moving away. */
  get isDown(): boolean {
    return this.#isDown;
  }

  /** Gives the claimed pointer up, as when its page is gone. */
  release(): void {
    const claim = this.#claim;
    this.#claim = undefined;
    claim?.owner.cancel?.();
  }

  /** Whether something on the page has the focus or a pointer, and would lose it with its element. */
  areOn(pageNumber: number): boolean {
    const page = this.#element?.querySelector(`[data-page="${pageNumber}"]`);
    if (!page) return false;
    return page.contains(document.activeElement) || page.contains(this.#claim?.target ?? null);
  }

  /** Where in the viewport an event happened. */
  locate({ clientX, clientY }: MouseEvent): PdfPoint {
    const { left, top } = this.#element!.getBoundingClientRect();
    return new PdfPoint(clientX - left, clientY - top);
  }

  /** Where in the browser's window a place of the viewport is. */
  toWindow({ x, y, width, height }: PdfRectangle): PdfRectangle {
    const { left, top } = this.#element!.getBoundingClientRect();
    return new PdfRectangle(left + x, top + y, width, height);
  }

  /** Follows the element's touches, clicks, wheel and keys; returns how to stop that. */
  follow(element: HTMLElement): () => void {
    this.#element = element;
    const listeners = new AbortController();
    const { signal } = listeners;
    const early = { signal, capture: true };
    // Before anything on a page can claim the pointer.
    element.addEventListener("pointerdown", (event) => this.#down(event), early);
    // After everything on a page: what drags by itself may claim the pointer with its first movement.
    addEventListener("pointermove", (event) => this.#move(event), { signal });
    // Until it drags, a pointer may leave the element and end elsewhere.
    addEventListener("pointerup", (event) => this.#end(event, "up"), early);
    addEventListener("pointercancel", (event) => this.#end(event, "cancel"), early);
    // What only stops the pages presses nothing, and takes the focus from nothing.
    const ignoreStop = (event: MouseEvent) => {
      if (!this.#isStop || event.detail === 0) return;
      event.preventDefault();
      event.stopPropagation();
    };
    element.addEventListener("mousedown", ignoreStop, early);
    element.addEventListener("mousedown", () => this.#press(), early);
    element.addEventListener("click", ignoreStop, early);
    element.addEventListener("wheel", (event) => this.#wheel(event), { signal, passive: false });
    element.addEventListener("keydown", (event) => this.#key(event), { signal });
    signal.addEventListener("abort", keepTouches(element, isLongText));
    return () => listeners.abort();
  }

  #down(event: PointerEvent): void {
    if (event.button !== 0) return;
    this.#isDown = true;
    const element = this.#element!;
    const isTaken = (event.target as Element).closest(takers) !== element;
    // A field keeps the focus while the pages are dragged. Only a tap beside it takes that away.
    if (!isTaken && !element.contains(document.activeElement)) {
      // A hand needs no frame, also where it comes from a field.
      element.focus({ preventScroll: true, focusVisible: false });
    }
    const claim = this.#claim;
    if (claim?.join(event)) return;
    if (claim) {
      this.release();
      // Below a pen it was only the hand that holds it.
      if (event.pointerType !== "pen") this.#motion.pointerDown(this.#read(claim.last));
    }
    this.#isStop = this.#motion.wasRunningAt(event.timeStamp);
    // Nothing below gets the focus from that either.
    if (this.#isStop) event.preventDefault();
    this.#motion.pointerDown(this.#read(event), isTaken);
  }

  #move(event: PointerEvent): void {
    if (!event.buttons) {
      // Its button went up where nobody told us, such as on the list that a field opens.
      if (this.#isDown) this.#end(event, "cancel");
      return;
    }
    const claim = this.#claim?.has(event) ? this.#claim : undefined;
    if (!claim) {
      // Two fingers tell of theirs one after the other: there only the places count where both are now.
      const movements = this.#motion.isAlone(event.pointerId) ? movementsOf(event) : [event];
      for (const each of movements) this.#motion.pointerMove(this.#read(each));
    }
    const isDragging = claim ? claim.move(event) : this.#motion.isDragging;
    // Only from here on: a captured pointer would take the clicks from what lies on the pages.
    if (isDragging) this.#element!.setPointerCapture(event.pointerId);
  }

  /** A finger presses what lay below it once it has left, and all at once. */
  #press(): void {
    if (this.#isDown) return;
    this.#isDown = true;
    this.#letGo();
  }

  #letGo(): void {
    // After the click.
    setTimeout(() => {
      this.#isDown = false;
    });
  }

  #end(event: PointerEvent, how: "up" | "cancel"): void {
    this.#letGo();
    const claim = this.#claim;
    if (claim?.has(event)) {
      const isOneLeft = claim.leave(event);
      if (how === "up" && isOneLeft) return;
      this.#claim = undefined;
      claim.owner[how]?.(event);
    } else if (how === "up") {
      this.#motion.pointerUp(this.#read(event));
    } else {
      this.#motion.pointerCancel(this.#read(event));
    }
  }

  #wheel(event: WheelEvent): void {
    if (trackpad.isForWindow(event)) return;
    if (!event.ctrlKey && isLongText(event.target as Element)) return;
    event.preventDefault();
    const unit = [1, lineHeight, this.#element!.clientHeight][event.deltaMode];
    if (event.ctrlKey) this.#motion.wheelZoom(event.deltaY * unit, this.locate(event));
    else this.#motion.wheel(event.deltaX * unit, event.deltaY * unit);
  }

  #key(event: KeyboardEvent): void {
    if (event.target !== this.#element || event.altKey) return;
    const hasControl = event.ctrlKey || event.metaKey;
    if (this.#motion.key(event.key, hasControl, event.shiftKey)) event.preventDefault();
  }

  #read(event: PointerEvent): Pointer {
    const { x, y } = this.locate(event);
    return { id: event.pointerId, type: event.pointerType, x, y, time: event.timeStamp };
  }
}

/** Whether something is a text that is just written in, and that has more lines than room for them. */
function isLongText(element: Element): boolean {
  return element.matches("textarea:focus") && element.scrollHeight > element.clientHeight;
}
