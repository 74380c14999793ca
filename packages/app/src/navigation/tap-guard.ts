/** The taps of a double tap lie no further apart, in pixels. */
const spread = 24;

interface Tap {
  /** The one that was on top. */
  readonly screen: unknown;
  readonly x: number;
  readonly y: number;
  readonly button: string | null | undefined;
}

/**
 * Keeps taps from a screen that were meant for the one before it: the second of a double tap, and one
 * that began there. Another place can be tapped at once, and so can the same button again, such as that
 * for the way back. Who drags or scrolls isn't held up either.
 */
export class TapGuard {
  /** Nobody has looked at a new screen and aimed anew any sooner, in milliseconds. */
  reactionTime = 300;
  #screen: unknown;
  #isNew = false;
  #ageing: ReturnType<typeof setTimeout> | undefined;
  #tap: Tap | undefined;
  /** Until its click. Keys and screen readers click without any. */
  #hasPointer = false;

  start(): void {
    addEventListener("pointerdown", this.#begin, true);
    for (const type of ["pointerup", "mousedown", "click"] as const) {
      addEventListener(type, this.#end, true);
    }
  }

  /** Says what is on top now. */
  show(screen: unknown): void {
    this.#screen = screen;
    this.#isNew = true;
    clearTimeout(this.#ageing);
    // On a busy page it comes after the taps that were made meanwhile.
    this.#ageing = setTimeout(() => {
      this.#isNew = false;
    }, this.reactionTime);
  }

  readonly #begin = (event: PointerEvent) => {
    if (!event.isPrimary) return;
    this.#hasPointer = true;
    const button = (event.target as Element).closest("button")?.ariaLabel;
    const isAgain = button && button === this.#tap?.button;
    if (this.#isNew && this.#isStray(event) && !isAgain) return;
    this.#tap = { screen: this.#screen, x: event.clientX, y: event.clientY, button };
  };

  readonly #end = (event: MouseEvent) => {
    const isStray = this.#hasPointer && this.#isStray(event);
    if (event.type === "click") this.#hasPointer = false;
    if (!isStray) return;
    event.stopImmediatePropagation();
    event.preventDefault();
    // What follows pointers learns that this one is gone.
    if (event.type === "pointerup") {
      event.target?.dispatchEvent(new PointerEvent("pointercancel", event));
    }
  };

  #isStray({ clientX, clientY }: MouseEvent): boolean {
    if (!this.#tap) return false;
    const { screen, x, y } = this.#tap;
    return screen !== this.#screen && Math.hypot(clientX - x, clientY - y) < spread;
  }
}
