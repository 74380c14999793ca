import {
  type LiveWorker,
  startTaskWorker,
  TaskError,
  TaskQueue,
  type TurnOptions,
} from "@paperlon/platform";
import type { ViewerTasks } from "../tasks.ts";
import type { DocumentFile } from "./held-document.ts";

/** A worker that holds an open document in the engine. It starts when it is first asked something. */
export class DocumentWorker {
  readonly #file: DocumentFile;
  #queue: TaskQueue<ViewerTasks> | undefined;
  /** The worker that has the document; another one may have taken its place. */
  #holder: LiveWorker<ViewerTasks> | undefined;
  #refusal: TaskError | undefined;

  constructor(file: DocumentFile) {
    this.#file = file;
  }

  /** Asks the worker when its turn comes: first what a hand waits for, then what can wait. */
  ask<Answer>(
    question: (worker: LiveWorker<ViewerTasks>) => Promise<Answer>,
    options?: TurnOptions,
  ): Promise<Answer> {
    this.#queue ??= new TaskQueue(startTaskWorker);
    return this.#queue.run(async (worker) => {
      await this.#hold(worker);
      return question(worker);
    }, options);
  }

  close(): void {
    this.#queue?.close();
  }

  async #hold(worker: LiveWorker<ViewerTasks>): Promise<void> {
    if (this.#refusal) throw this.#refusal;
    if (this.#holder === worker) return;
    try {
      await worker.call("holdDocument", this.#file);
      this.#holder = worker;
    } catch (error) {
      // Only the renderer can read it, now and later.
      if (error instanceof TaskError) this.#refusal = error;
      throw error;
    }
  }
}
