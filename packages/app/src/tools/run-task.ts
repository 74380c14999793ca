import type { Tasks } from "./tasks.worker.ts";

export interface TaskRequest {
  readonly name: keyof Tasks;
  readonly values: readonly unknown[];
}

export type TaskAnswer = { readonly result: unknown } | { readonly error: unknown };

type Result<Name extends keyof Tasks> = Awaited<ReturnType<Tasks[Name]>>;

/** A worker takes a while to start, so one that is done stays for what may follow, in milliseconds. */
const idleTime = 5000;

let idle: Worker | undefined;

/** Has a tool's work done in a worker that does nothing else meanwhile. Bytes go there as copies. */
export async function runTask<Name extends keyof Tasks>(
  name: Name,
  ...values: Parameters<Tasks[Name]>
): Promise<Result<Name>> {
  const worker = idle ?? startWorker();
  idle = undefined;
  const request: TaskRequest = { name, values };
  const answer = await new Promise<TaskAnswer>((resolve) => {
    worker.onmessage = ({ data }: MessageEvent<TaskAnswer>) => {
      keep(worker);
      resolve(data);
    };
    worker.onerror = ({ message }) => {
      worker.terminate();
      resolve({ error: new Error(message) });
    };
    worker.postMessage(request);
  });
  if ("error" in answer) throw answer.error;
  return answer.result as Result<Name>;
}

function startWorker(): Worker {
  return new Worker(new URL("./tasks.worker.ts", import.meta.url), {
    type: "module",
    name: "paperlon-tool",
  });
}

function keep(worker: Worker): void {
  idle?.terminate();
  idle = worker;
  setTimeout(() => {
    if (idle !== worker) return;
    worker.terminate();
    idle = undefined;
  }, idleTime);
}
