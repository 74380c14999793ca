import { type LiveWorker, WorkerDied } from "./live-worker.ts";
import type { Tasks } from "./messages.ts";
import { WatchedWorker } from "./watched-worker.ts";

/** How long work that nobody waits for any more may hold up the rest, in milliseconds. */
const patience = 1000;

export interface TurnOptions {
  readonly signal?: AbortSignal | undefined;
  /** Lets everything go first that can't wait. */
  readonly canWait?: boolean;
}

interface Turn {
  readonly work: (worker: LiveWorker<never>) => Promise<unknown>;
  readonly signal: AbortSignal | undefined;
  readonly resolve: (result: unknown) => void;
  readonly reject: (reason: unknown) => void;
}

/**
 * A worker that holds something large, such as an open document, and does one thing at a time.
 * What nobody waits for any more never reaches it.
 */
export class TaskQueue<T extends Tasks<T>> {
  readonly #worker: WatchedWorker<T>;
  readonly #waiting = { urgent: [] as Turn[], patient: [] as Turn[] };
  #current: Turn | undefined;
  #isClosed = false;

  /** Starts the worker, so that it is ready when it is needed. */
  constructor(startWorker: () => Worker) {
    this.#worker = new WatchedWorker(startWorker);
    this.restart();
  }

  /**
   * Does the work when its turn comes. It is done once more when the worker dies meanwhile, so it
   * looks first whether this worker, which may be a new one, already holds what it needs.
   */
  run<Value>(
    work: (worker: LiveWorker<T>) => Promise<Value>,
    { signal, canWait = false }: TurnOptions = {},
  ): Promise<Value> {
    return new Promise((resolve, reject) => {
      signal?.throwIfAborted();
      const turn = { work, signal, resolve, reject } as Turn;
      signal?.addEventListener("abort", () => this.#abandon(turn), { once: true });
      this.#waiting[canWait ? "patient" : "urgent"].push(turn);
      if (!this.#current) void this.#work();
    });
  }

  /** Replaces the worker by one that holds nothing yet. */
  restart(): void {
    this.#worker.end("It is replaced.");
    // A worker that doesn't start is the business of whoever needs it.
    this.#worker.get().catch(() => undefined);
  }

  /** Ends the worker for good, and fails what still waits for it. */
  close(): void {
    this.#isClosed = true;
    this.#worker.end("It is closed.");
  }

  #abandon(turn: Turn): void {
    turn.reject(turn.signal!.reason);
    if (this.#current !== turn) return;
    setTimeout(() => {
      if (this.#current === turn) this.restart();
    }, patience);
  }

  async #work(): Promise<void> {
    const { urgent, patient } = this.#waiting;
    for (;;) {
      const turn = urgent.shift() ?? patient.shift();
      if (!turn) break;
      if (turn.signal?.aborted) continue;
      this.#current = turn;
      await this.#perform(turn).then(turn.resolve, turn.reject);
    }
    this.#current = undefined;
  }

  async #perform({ work, signal }: Turn): Promise<unknown> {
    for (let isRetry = false; ; isRetry = true) {
      if (this.#isClosed) throw new WorkerDied("The worker is closed.");
      try {
        return await work((await this.#worker.get()) as LiveWorker<never>);
      } catch (error) {
        if (!(error instanceof WorkerDied) || isRetry || signal?.aborted) throw error;
      }
    }
  }
}
