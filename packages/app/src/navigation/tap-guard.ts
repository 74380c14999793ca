/** The taps of a double tap lie no further apart, in pixels. */
const spread = 24;

interface Tap {
  /** The one that was on top. */
  readonly screen: unknown;
  readonly x: number;
  readonly y: number;
  readonly button: string | null | undefined;
}

interface Key {
  /** The one that was on top at the first of several presses in a row. */
  readonly screen: unknown;
  readonly name: string;
  readonly time: number;
}

/**
 * Keeps taps from a screen that were meant for the one before it: the second of a double tap, one that
 * began there, and all that were made before the new one could be seen. From then on another place can be
 * tapped at once, and so can the same button again, such as that for the way back. Who drags or scrolls
 * isn't held up either. A key that is held or pressed twice clicks nothing on a screen that has come since its
 * first press, and no key clicks what is covered by now.
 */
export class TapGuard {
  /** Nobody has looked at a new screen and aimed anew any sooner, in milliseconds. */
  reactionTime = 300;
  #screen: unknown;
  #isNew = false;
  /** Whether it was painted. On a busy page that is late. */
  #isSeen = false;
  #frame = 0;
  #ageing: ReturnType<typeof setTimeout> | undefined;
  #tap: Tap | undefined;
  /** Until its click. Keys and screen readers click without any. */
  #hasPointer = false;
  #key: Key | undefined;

  start(): void {
    addEventListener("pointerdown", this.#begin, true);
    for (const type of ["pointerup", "mousedown", "click"] as const) {
      addEventListener(type, this.#end, true);
    }
    // Ours comes before a click, and the browser's in place of one.
    addEventListener("pointercancel", this.#cancel, true);
    addEventListener("keydown", this.#press, true);
    // The browser's own dialogs are new screens, too, and a tap beside one closes it without a click.
    addEventListener("beforetoggle", this.#toggle, true);
    addEventListener("cancel", this.#keepOpen, true);
  }

  /** Says what is on top now. */
  show(screen: unknown): void {
    this.#screen = screen;
    this.#isNew = true;
    this.#isSeen = false;
    cancelAnimationFrame(this.#frame);
    clearTimeout(this.#ageing);
    this.#frame = requestAnimationFrame(() => {
      this.#isSeen = true;
      // On a busy page this comes after the taps that were made meanwhile.
      this.#ageing = setTimeout(() => {
        this.#isNew = false;
      }, this.reactionTime);
    });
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
    const isStray =
      isCovered(event) || this.#isEarly(event) || (this.#hasPointer && this.#isStray(event));
    // None follows a drag.
    if (event.type === "click" || !this.#isNear(event)) this.#hasPointer = false;
    if (!isStray) return;
    stop(event);
    // What follows pointers learns that this one is gone.
    if (event.type === "pointerup") {
      event.target?.dispatchEvent(new PointerEvent("pointercancel", event));
    }
  };

  readonly #press = (event: KeyboardEvent) => {
    const { key: name, repeat, timeStamp: time } = event;
    // It closes a dialog without one.
    if (name === "Escape") this.#hasPointer = false;
    const last = this.#key;
    const isAgain = name === last?.name && (repeat || time - last.time < this.reactionTime);
    const screen = isAgain ? last.screen : this.#screen;
    this.#key = { screen, name, time };
    if (screen !== this.#screen && (name === "Enter" || name === " ")) stop(event);
  };

  readonly #toggle = (event: Event) => {
    if (event.target instanceof HTMLDialogElement) this.show(event);
  };

  readonly #keepOpen = (event: Event) => {
    if (this.#hasPointer && this.#tap?.screen !== this.#screen) event.preventDefault();
  };

  readonly #cancel = ({ isTrusted }: PointerEvent) => {
    if (isTrusted) this.#hasPointer = false;
  };

  /** Of several taps that a busy page hears of at once, only the clicks come one after the other. */
  #isEarly({ type, pointerType }: MouseEvent & { pointerType?: string }): boolean {
    return !this.#isSeen && type === "click" && Boolean(pointerType);
  }

  #isStray(event: MouseEvent): boolean {
    return this.#isNear(event) && this.#tap?.screen !== this.#screen;
  }

  #isNear({ clientX, clientY }: MouseEvent): boolean {
    return (
      this.#tap !== undefined && Math.hypot(clientX - this.#tap.x, clientY - this.#tap.y) < spread
    );
  }
}

function stop(event: Event): void {
  event.stopImmediatePropagation();
  event.preventDefault();
}

/** What is covered keeps the focus for a moment, and a busy page hears of a second key in that. */
function isCovered({ type, target }: MouseEvent): boolean {
  return type === "click" && (target as Element).closest("[inert]") !== null;
}
