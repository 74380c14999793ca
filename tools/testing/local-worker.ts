import type {
  Failure,
  TaskCall,
  Tasks,
  WorkerMessage,
} from "../../packages/platform/src/tasks/messages.ts";

/** A worker whose tasks are done in this process. */
export class LocalWorker<T extends Tasks<T>> {
  readonly #tasks: T;
  onmessage: ((event: { data: WorkerMessage }) => void) | undefined;

  private constructor(tasks: T) {
    this.#tasks = tasks;
    queueMicrotask(() => this.#answer({ lifeLock: "" }));
  }

  /** Gives what starts such a worker. */
  static serve<T extends Tasks<T>>(tasks: T): () => Worker {
    provideLocks();
    return () => new LocalWorker(tasks) as unknown as Worker;
  }

  async postMessage({ id, name, argument }: TaskCall): Promise<void> {
    const report = (progress: unknown) => this.#answer({ id, progress });
    const task = this.#tasks[name as keyof T];
    try {
      this.#answer({ id, result: await task(argument, { report, transfer: () => undefined }) });
    } catch (error) {
      const { name, message, code } = error as Failure;
      this.#answer({ id, failure: { name, message, code } });
    }
  }

  terminate(): void {
    this.onmessage = undefined;
  }

  #answer(message: WorkerMessage): void {
    this.onmessage?.({ data: message });
  }
}

/** Gives this process the locks with which a page notices that a worker has died. None does. */
export function provideLocks(): void {
  const value = { locks: { request: () => undefined } };
  Object.defineProperty(globalThis, "navigator", { value, configurable: true });
}
