import type {
  Argument,
  Failure,
  Progress,
  Result,
  TaskCall,
  Tasks,
  WorkerMessage,
} from "./messages.ts";

/** What a task failed with. `name` and `code` are those of the error in the worker. */
export class TaskError extends Error {
  readonly code: string | undefined;

  constructor({ name, message, code }: Failure) {
    super(message);
    this.name = name;
    this.code = code;
  }
}

/** The worker is gone, and with it all that it held. */
export class WorkerDied extends Error {
  override readonly name = "WorkerDied";
  readonly code: "unreachable" | undefined;

  /** @param isUnreachable what serves its script did not answer */
  constructor(message: string, isUnreachable = false) {
    super(message);
    this.code = isUnreachable ? "unreachable" : undefined;
  }
}

export interface CallOptions<Progress> {
  /** What the worker gets for itself instead of a copy. */
  readonly transfer?: readonly Transferable[];
  readonly onProgress?: ((progress: Progress) => void) | undefined;
}

/** How long a worker may take to start before it counts as dead, in milliseconds. */
const longestStart = 20_000;

interface Call {
  readonly resolve: (result: unknown) => void;
  readonly reject: (reason: unknown) => void;
  readonly onProgress: ((progress: never) => void) | undefined;
}

/** A worker from its start to its end, however that comes. It never comes back. */
export class LiveWorker<T extends Tasks<T>> {
  readonly #worker: Worker;
  readonly #onDeath: () => void;
  readonly #calls = new Map<number, Call>();
  #lastID = 0;
  #death: WorkerDied | undefined;

  private constructor(worker: Worker, onDeath: () => void) {
    this.#worker = worker;
    this.#onDeath = onDeath;
  }

  /** Resolves once the worker is ready for calls. `onDeath` is told of the end of one that was. */
  static start<T extends Tasks<T>>(worker: Worker, onDeath: () => void): Promise<LiveWorker<T>> {
    return new Promise((resolve, reject) => {
      // The system may take its memory before it can say anything.
      const waiting = setTimeout(() => end("It gave no sign of life."), longestStart);
      let end = (reason?: string) => {
        clearTimeout(waiting);
        worker.terminate();
        // Only a script that never came gives no reason.
        reject(new WorkerDied(`A worker did not start: ${reason}`, reason === undefined));
      };
      let live: LiveWorker<T> | undefined;
      worker.onmessage = ({ data }: MessageEvent<WorkerMessage>) => {
        if ("lastWords" in data) return end(data.lastWords);
        if (!("lifeLock" in data)) return live!.#take(data);
        clearTimeout(waiting);
        const started = new LiveWorker<T>(worker, onDeath);
        live = started;
        end = (reason = "It failed.") => started.end(reason);
        // Some workers die without a word, as when the system needs their memory.
        void navigator.locks.request(data.lifeLock, () => end("It died."));
        resolve(started);
      };
      worker.onerror = ({ message }) => end(message);
      worker.onmessageerror = () => end("Its answer could not be read.");
    });
  }

  /** Has a task done. Several calls run side by side as far as their tasks wait for something. */
  call<Name extends keyof T>(
    name: Name,
    argument: Argument<T, Name>,
    { transfer = [], onProgress }: CallOptions<Progress<T, Name>> = {},
  ): Promise<Result<T, Name>> {
    return new Promise((resolve, reject) => {
      if (this.#death) throw this.#death;
      const id = ++this.#lastID;
      const message: TaskCall = { id, name, argument };
      this.#worker.postMessage(message, [...transfer]);
      this.#calls.set(id, { resolve, reject, onProgress } as Call);
    });
  }

  /** Ends the worker at once, in the middle of whatever it does. */
  end(reason: string): void {
    if (this.#death) return;
    this.#death = new WorkerDied(`A worker stopped: ${reason}`);
    this.#worker.terminate();
    this.#onDeath();
    for (const { reject } of this.#calls.values()) reject(this.#death);
    this.#calls.clear();
  }

  #take(message: Extract<WorkerMessage, { id: number }>): void {
    const call = this.#calls.get(message.id);
    if (!call) return;
    if ("progress" in message) {
      call.onProgress?.(message.progress as never);
      return;
    }
    this.#calls.delete(message.id);
    if ("failure" in message) call.reject(new TaskError(message.failure));
    else call.resolve(message.result);
  }
}
