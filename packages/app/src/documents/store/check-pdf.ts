import { TaskRunner } from "@paperlon/platform";
import type { PdfCondition } from "./pdf-condition.ts";
import type { documentTasks } from "./tasks.ts";

const tasks = new TaskRunner<typeof documentTasks>();

/** Finds out whether a PDF opens, without holding up the page. */
export function checkPdf(file: Blob, password?: string): Promise<PdfCondition> {
  return tasks.run("findCondition", { file, password });
}
