/*
 * Serves the page a few tasks that end in different ways: with a report and a result, an error, a
 * result that can't be sent, or no answer at all.
 */
import { FileError, files, serveTasks, type TaskContext } from "@paperlon/platform";

const tasks = {
  async double(numbers: Uint8Array<ArrayBuffer>, context: TaskContext<number>) {
    context.report(numbers.length);
    context.transfer(numbers.buffer);
    return numbers.map((number) => 2 * number);
  },
  measure: async (path: string) => (await files.read(path)).length,
  async fail(): Promise<void> {
    throw new FileError("missing");
  },
  giveWhatCannotTravel: () => () => undefined,
  /** Ends the worker without a word to the page. */
  vanish: () => {
    close();
    // `close` lets the running task go on, so a promise that never settles is what keeps an answer
    // from being sent.
    return new Promise<void>(() => undefined);
  },
};

export type TestTasks = typeof tasks;

void serveTasks(tasks);
