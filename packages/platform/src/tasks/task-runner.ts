import type { CallOptions } from "./live-worker.ts";
import type { Argument, Progress, Result, Tasks } from "./messages.ts";
import { WatchedWorker } from "./watched-worker.ts";

/** A worker takes a while to start, so one that is done stays for what may follow, in milliseconds. */
const idleTime = 5000;

let start: (() => Worker) | undefined;
let idle: WatchedWorker<never> | undefined;

/**
 * The application has one script for all tasks, those of the packages that it uses included: what
 * they share is read and kept once.
 */
export function setTaskScript(startWorker: () => Worker): void {
  start = startWorker;
}

/** Starts a worker with the application's script, for tasks that need one of their own. */
export function startTaskWorker(): Worker {
  if (!start) throw new Error("The application has no script for tasks.");
  return start();
}

/** Has single tasks of the application's script done, each in a worker that does nothing else meanwhile. */
export class TaskRunner<T extends Tasks<T>> {
  /** Completes with what the task returns. The signal ends it at once. */
  async run<Name extends keyof T>(
    name: Name,
    argument: Argument<T, Name>,
    { signal, ...options }: CallOptions<Progress<T, Name>> & { readonly signal?: AbortSignal } = {},
  ): Promise<Result<T, Name>> {
    signal?.throwIfAborted();
    const worker: WatchedWorker<T> = idle ?? new WatchedWorker(startTaskWorker);
    idle = undefined;
    const end = () => worker.end("Nobody waits for it.");
    signal?.addEventListener("abort", end);
    try {
      return await worker.call(name, argument, options);
    } catch (error) {
      signal?.throwIfAborted();
      throw error;
    } finally {
      signal?.removeEventListener("abort", end);
      keep(worker);
    }
  }
}

function keep(worker: WatchedWorker<never>): void {
  idle?.end("Another one is ready.");
  idle = worker;
  setTimeout(() => {
    if (idle !== worker) return;
    worker.end("It has nothing to do.");
    idle = undefined;
  }, idleTime);
}
