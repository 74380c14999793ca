import type { Tasks } from "./tasks.worker.ts";

export interface TaskRequest {
  readonly name: keyof Tasks;
  readonly values: readonly unknown[];
}

export type TaskAnswer = { readonly result: unknown } | { readonly error: unknown };

type Result<Name extends keyof Tasks> = Awaited<ReturnType<Tasks[Name]>>;

/** Has a tool's work done in a worker of its own, which ends with it. Bytes go there as copies. */
export async function runTask<Name extends keyof Tasks>(
  name: Name,
  ...values: Parameters<Tasks[Name]>
): Promise<Result<Name>> {
  const worker = new Worker(new URL("./tasks.worker.ts", import.meta.url), {
    type: "module",
    name: "paperlon-tool",
  });
  try {
    return await new Promise<Result<Name>>((resolve, reject) => {
      worker.onmessage = ({ data }: MessageEvent<TaskAnswer>) => {
        if ("error" in data) reject(data.error);
        else resolve(data.result as Result<Name>);
      };
      worker.onerror = ({ message }) => reject(new Error(message));
      const request: TaskRequest = { name, values };
      worker.postMessage(request);
    });
  } finally {
    worker.terminate();
  }
}
