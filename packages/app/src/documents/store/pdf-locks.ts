import { type FileInfo, startTaskWorker, WatchedWorker } from "@paperlon/platform";
import { logger } from "../../logger.ts";
import { registry } from "../../state/holders.ts";
import { PdfCubit } from "./file-cubits.ts";
import type { LockAnswer } from "./lock-finder.ts";
import type { documentTasks } from "./tasks.ts";

/** Has a worker find out which PDFs need a password, and marks them in their list. */
export class PdfLocks {
  readonly #worker = new WatchedWorker<typeof documentTasks>(startTaskWorker);

  find(files: readonly FileInfo[]): void {
    const onProgress = (answers: readonly LockAnswer[]) => {
      for (const { file, isLock } of answers) registry.get(PdfCubit).setLock(file, isLock);
    };
    const find = () => this.#worker.call("findLocks", files, { onProgress });
    // A worker that died in the middle of it has told most, and the next one the rest.
    find().catch(find).catch(report);
  }

  /** Forgets the files that nobody asked about in this run: they are gone. */
  forgetOthers(): void {
    this.#worker.call("forgetOtherLocks", undefined).catch(report);
  }

  close(): void {
    this.#worker.end("The lists are closed.");
  }
}

function report(error: unknown): void {
  logger.error("The search for locked documents failed", error);
}
