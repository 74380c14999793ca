/*
 * Runs a countdown on the given clock and remembers the time used up across pauses.
 */
import type { Clock } from "@paperlon/ads";

/** A countdown that can be held, in milliseconds. At its end it begins anew. */
export class ReloadTimerUtil {
  readonly #clock: Clock;
  readonly #interval: number;
  readonly #onReset: () => void;
  #elapsed = 0;
  #startedAt = 0;
  #cancel: (() => void) | undefined;

  constructor(clock: Clock, interval: number, onReset: () => void) {
    this.#clock = clock;
    this.#interval = interval;
    this.#onReset = onReset;
  }

  start(): void {
    if (this.#cancel || this.#interval <= 0) return;
    this.#startedAt = this.#clock.now();
    // With an interval of 25,000 and a pause after 10,000, the next start waits the remaining
    // 15,000.
    this.#cancel = this.#clock.after(this.#interval - this.#elapsed, () => {
      // `#cancel` is still set here, so `reset` starts the next round. It comes first so that
      // `#onReset` can pause that round.
      this.reset();
      this.#onReset();
    });
  }

  pause(): void {
    if (!this.#cancel) return;
    this.#cancel();
    this.#cancel = undefined;
    this.#elapsed += this.#clock.now() - this.#startedAt;
  }

  reset(): void {
    const isRunning = this.#cancel !== undefined;
    this.pause();
    this.#elapsed = 0;
    if (isRunning) this.start();
  }
}
