import { checkPdf } from "./check-pdf.ts";
import { mergePdf } from "./merge-pdf/merge-pdf.ts";
import type { TaskAnswer, TaskRequest } from "./run-task.ts";

/** What tools have done apart from the page. Values and results are plain data. */
const tasks = { checkPdf, mergePdf };

export type Tasks = typeof tasks;

addEventListener("message", async ({ data }: MessageEvent<TaskRequest>) => {
  const task = tasks[data.name] as (...values: readonly unknown[]) => Promise<unknown>;
  const answer: TaskAnswer = await task(...data.values).then(
    (result) => ({ result }),
    (error) => ({ error }),
  );
  postMessage(answer);
});
