import { type CallOptions, LiveWorker } from "./live-worker.ts";
import type { Argument, Progress, Result, Tasks } from "./messages.ts";

/** A worker that is there whenever it is needed: one that has died is replaced. */
export class WatchedWorker<T extends Tasks<T>> {
  readonly #startWorker: () => Worker;
  #current: Promise<LiveWorker<T>> | undefined;

  constructor(startWorker: () => Worker) {
    this.#startWorker = startWorker;
  }

  /** The running worker; the first use starts it. A start that fails is tried once more. */
  get(): Promise<LiveWorker<T>> {
    if (this.#current) return this.#current;
    const forget = () => {
      if (this.#current === current) this.#current = undefined;
    };
    const start = () => LiveWorker.start<T>(this.#startWorker(), forget);
    const current = start().catch(start);
    current.catch(forget);
    this.#current = current;
    return current;
  }

  async call<Name extends keyof T>(
    name: Name,
    argument: Argument<T, Name>,
    options?: CallOptions<Progress<T, Name>>,
  ): Promise<Result<T, Name>> {
    return (await this.get()).call(name, argument, options);
  }

  /** Ends the worker and what it is doing. The next use starts a new one. */
  end(reason: string): void {
    this.#current?.then(
      (worker) => worker.end(reason),
      () => undefined,
    );
    this.#current = undefined;
  }
}
