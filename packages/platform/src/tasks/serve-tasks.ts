/*
 * Waits for the worker's tasks, listens for calls, and only then reports that it is ready. Answers
 * carry the id of their call, since calls may overlap while they wait.
 */
import type { Failure, TaskCall, Tasks, WorkerMessage } from "./messages.ts";

/**
 * Makes this worker do what `LiveWorker` asks of it. `isFatal` tells which errors leave it unable
 * to go on: it is then replaced.
 */
export async function serveTasks<T extends Tasks<T>>(
  tasks: T | Promise<T>,
  isFatal: (error: unknown) => boolean = () => false,
): Promise<void> {
  let served: T;
  try {
    served = await tasks;
  } catch (error) {
    answer({ lastWords: describe(error).message });
    return;
  }
  addEventListener("message", async ({ data }: MessageEvent<TaskCall>) => {
    const { id, name, argument } = data;
    const transferred: Transferable[] = [];
    try {
      const result = await served[name as keyof T](argument, {
        report: (progress) => answer({ id, progress }),
        transfer: (...more) => transferred.push(...more),
      });
      // Nobody needs a bitmap on both sides.
      if (result instanceof ImageBitmap) transferred.push(result);
      answer({ id, result }, transferred);
    } catch (error) {
      const failure = describe(error);
      // Last words carry no id: `LiveWorker` ends the worker on them and rejects every open call,
      // not just this one.
      answer(isFatal(error) ? { lastWords: failure.message } : { id, failure });
    }
  });
  const lifeLock = crypto.randomUUID();
  // The name goes out only once the lock is held, and the promise never settles. Otherwise
  // `LiveWorker` would get the lock at once and take this worker for dead.
  await navigator.locks.request(lifeLock, () => {
    answer({ lifeLock });
    return new Promise(() => undefined);
  });
}

function describe(error: unknown): Failure {
  if (!(error instanceof Error)) return { name: "Error", message: String(error), code: undefined };
  // Numeric codes, such as that of a `DOMException`, are dropped.
  const code = "code" in error && typeof error.code === "string" ? error.code : undefined;
  return { name: error.name, message: error.message, code };
}

function answer(message: WorkerMessage, transfer: Transferable[] = []): void {
  postMessage(message, { transfer });
}
