/** How long a surplus entry stays for whatever opens next, in milliseconds. */
const patience = 500;

/** How late a busy page may hear of a press, in milliseconds. */
const lateness = 1000;

/** How long the page that takes this one's place may need to come, in milliseconds. */
const departureTime = 10_000;

/**
 * Keeps the browser's history as deep as there are things that its back button can close. A press
 * has already taken an entry away when the page hears of it, so whatever stays open gets a new one.
 */
export class BrowserHistory {
  readonly #onBack: () => void;
  #depth = 0;
  #wanted = 0;
  #isMoving = false;
  /** When the page last made an entry. */
  #growth = Number.NEGATIVE_INFINITY;
  /** When the page was last about to be left, or loaded anew. */
  #departure = Number.NEGATIVE_INFINITY;
  #trimming: ReturnType<typeof setTimeout> | undefined;

  constructor(onBack: () => void) {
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
    this.#depth = depthOf(history.state);
    this.#trim();
  }

  /** Says how many presses of the back button the page wants to hear of. */
  want(depth: number): void {
    this.#wanted = depth;
    this.#settle();
  }

  /** Takes surplus entries away at once. Completes when the history has come to rest. */
  async rest(): Promise<void> {
    while (this.#isMoving || this.#depth > this.#wanted) {
      clearTimeout(this.#trimming);
      if (!this.#isMoving) this.#trim();
      await new Promise((resolve) => addEventListener("popstate", resolve, { once: true }));
    }
  }

  readonly #onPopState = ({ state }: PopStateEvent) => {
    const depth = depthOf(state);
    const isPress = !this.#isMoving && depth < this.#depth;
    // It leads past the entry of what has opened since, which nobody wanted to close.
    const isLate = depth < this.#depth - 1 && performance.now() - this.#growth < lateness;
    this.#isMoving = false;
    this.#depth = depth;
    if (isPress && !isLate) this.#onBack();
    // What closes does so before the next task, and needs no new entry then.
    setTimeout(() => this.#settle());
  };

  #settle(): void {
    clearTimeout(this.#trimming);
    if (this.#isMoving) return;
    while (this.#depth < this.#wanted) {
      history.pushState({ depth: ++this.#depth }, "");
      this.#growth = performance.now();
    }
    if (this.#depth <= this.#wanted) return;
    // A step back would keep the next page from coming.
    const left = this.#departure + departureTime - performance.now();
    this.#trimming = setTimeout(() => this.#trim(), Math.max(patience, left));
  }

  #trim(): void {
    if (this.#depth <= this.#wanted) return;
    this.#isMoving = true;
    history.go(this.#wanted - this.#depth);
  }
}

function depthOf(state: unknown): number {
  const { depth } = (state ?? {}) as { depth?: unknown };
  return typeof depth === "number" ? depth : 0;
}
