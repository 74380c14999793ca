/** How long a surplus entry stays for whatever opens next, in milliseconds. */
const patience = 500;

/** How late a busy page may hear of a press, in milliseconds. */
const lateness = 1000;

/** How long the page that takes this one's place may need to come, in milliseconds. */
const departureTime = 10_000;

/**
 * Keeps the browser's history as deep as there are things that its back button can close. A press has
 * already left an entry when the page hears of it, so it goes there again for whatever stays open. Had it
 * made a new one that no touch asked for, the next press would lead past all of its entries.
 */
export class BrowserHistory {
  readonly #onBack: () => unknown;
  /** Where the page stands, or will stand after its own latest step. */
  #depth = 0;
  #wanted = 0;
  /** The entry that the latest press has left, until the page is touched and can make new ones. */
  #left = 0;
  /** When the page last made an entry. */
  #growth = Number.NEGATIVE_INFINITY;
  /** When the page was last about to be left, or loaded anew. */
  #departure = Number.NEGATIVE_INFINITY;
  #settling: ReturnType<typeof setTimeout> | undefined;

  /** @param onBack gives what completes once it has closed something, or that stays open */
  constructor(onBack: () => unknown) {
    this.#onBack = onBack;
  }

  /** Takes the entries of an earlier run away: the application starts at its beginning. */
  start(): void {
    history.scrollRestoration = "manual";
    addEventListener("popstate", this.#onPopState);
    addEventListener("beforeunload", () => {
      this.#departure = performance.now();
      this.#settle();
    });
    // While this page is away, another may take the place of the entries ahead.
    for (const type of ["click", "pagehide"]) addEventListener(type, () => (this.#left = 0), true);
    // A page that is loaded anew while it takes a step ahead gets the state from there, but stands here.
    const here = globalThis.navigation?.currentEntry;
    const same = here ? navigation.entries().filter(({ key }) => key === here.key) : [];
    this.#depth = Math.min(depthOf(history.state), same[0]?.index ?? Number.POSITIVE_INFINITY);
    history.replaceState({ depth: this.#depth }, "");
    if (same.length > 1) {
      // Chromium then takes both for the same entry, and back does nothing until one of them has gone and the
      // page is loaded once more.
      history.pushState({ depth: ++this.#depth }, "");
      location.reload();
    } else this.#trim();
  }

  /** Says how many presses of the back button the page wants to hear of. */
  want(depth: number): void {
    this.#wanted = depth;
    this.#settle();
  }

  /** Takes surplus entries away at once. Completes when the history has come to rest. */
  async rest(): Promise<void> {
    for (;;) {
      this.#settle();
      this.#trim();
      if (!this.#isMoving) return;
      await new Promise((resolve) => {
        addEventListener("popstate", resolve, { once: true });
        // Nobody tells of a step that a press has taken back.
        setTimeout(resolve, patience);
      });
    }
  }

  get #isMoving(): boolean {
    return this.#depth !== depthOf(history.state);
  }

  readonly #onPopState = async ({ state }: PopStateEvent) => {
    const depth = depthOf(state);
    const isPress = depth < this.#depth;
    // It leads past the entry of what has opened since, which nobody wanted to close.
    const isLate = depth < this.#depth - 1 && performance.now() - this.#growth < lateness;
    if (isPress) this.#left = this.#depth;
    this.#depth = depth;
    // What closes does so before the next task, and needs no entry then.
    setTimeout(() => this.#settle());
    if (!isPress || isLate) return;
    await this.#onBack();
    // The browser may know of another press by now, and would leave the page in the next task.
    this.#settle();
  };

  #settle(): void {
    if (this.#isMoving) return;
    clearTimeout(this.#settling);
    if (this.#depth < Math.min(this.#wanted, this.#left)) {
      this.#move(1);
      // A press in that moment takes the step back, and nobody tells.
      this.#settling = setTimeout(() => {
        this.#depth = depthOf(history.state);
        this.#settle();
      }, patience);
      return;
    }
    while (this.#depth < this.#wanted && this.#left === 0) {
      history.pushState({ depth: ++this.#depth }, "");
      this.#growth = performance.now();
    }
    if (this.#depth <= this.#wanted) return;
    // A step back would keep the next page from coming.
    const left = this.#departure + departureTime - performance.now();
    this.#settling = setTimeout(() => this.#trim(), Math.max(patience, left));
  }

  #trim(): void {
    if (this.#isMoving || this.#depth <= this.#wanted) return;
    clearTimeout(this.#settling);
    this.#move(this.#wanted - this.#depth);
  }

  #move(steps: number): void {
    this.#depth += steps;
    history.go(steps);
  }
}

function depthOf(state: unknown): number {
  const { depth } = (state ?? {}) as { depth?: unknown };
  return typeof depth === "number" ? depth : 0;
}
