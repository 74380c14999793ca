/*
 * Stands in for a real worker in tests: it keeps the calls posted to it and replies only when
 * `answer` is called, so the test decides when a task ends. Instances gather in the static list
 * `all`, which outlives a test, so `reset` has to run before each one.
 */
import { provideLocks } from "../../../../tools/testing/local-worker.ts";
import type { TaskCall, WorkerMessage } from "../../src/tasks/messages.ts";

export const settle = () => new Promise((resolve) => setImmediate(resolve));

/** Answers only when the test says so. */
export class FakeWorker {
  static readonly all: FakeWorker[] = [];
  readonly received: TaskCall[] = [];
  isTerminated = false;
  onmessage: ((event: { data: WorkerMessage }) => void) | undefined;
  onerror: ((event: { message: string }) => void) | undefined;

  constructor() {
    FakeWorker.all.push(this);
    // Put off to a microtask because `onmessage` can be set only once the constructor has
    // returned.
    queueMicrotask(() => this.onmessage!({ data: { lifeLock: "" } }));
  }

  static reset(): void {
    FakeWorker.all.length = 0;
    provideLocks();
  }

  static readonly start = () => new FakeWorker() as unknown as Worker;

  postMessage(message: TaskCall): void {
    this.received.push(message);
  }

  terminate(): void {
    this.isTerminated = true;
  }

  get tasks(): PropertyKey[] {
    return this.received.map(({ name }) => name);
  }

  /** Answers the latest call. */
  async answer(result: unknown): Promise<void> {
    this.onmessage!({ data: { id: this.received.at(-1)!.id, result } });
    await settle();
  }
}
