import { type FileInfo, startTaskWorker, WatchedWorker } from "@paperlon/platform";
import { logger } from "../../logger.ts";
import { registry } from "../../state/holders.ts";
import { PdfCubit } from "./file-cubits.ts";
import type { LockAnswer } from "./lock-finder.ts";
import type { documentTasks } from "./tasks.ts";

/** Has a worker find out which PDFs need a password, and marks them in their list. */
export class PdfLocks {
  readonly #worker = new WatchedWorker<typeof documentTasks>(startTaskWorker);
  /** What could not be looked into, such as files that were only in a cloud. */
  readonly #left = new Set<FileInfo>();

  find(files: readonly FileInfo[]): void {
    const rest = new Map(files.map((file) => [file.path, file]));
    const onProgress = (answers: readonly LockAnswer[]) => {
      for (const { file, isLock } of answers) {
        rest.delete(file.path);
        registry.get(PdfCubit).setLock(file, isLock);
      }
    };
    const find = () => this.#worker.call("findLocks", files, { onProgress });
    const keepRest = () => {
      for (const file of rest.values()) this.#left.add(file);
    };
    // A worker that died in the middle of it has told most, and the next one the rest. What ends that one
    // too would do so again and again.
    void find().catch(find).then(keepRest, report);
  }

  /** Tries again what could not be looked into, as far as it is still listed. */
  findRest(): void {
    const files = registry.get(PdfCubit).state.map(({ file }) => file);
    const rest = files.filter((file) => this.#left.has(file));
    this.#left.clear();
    if (rest.length > 0) this.find(rest);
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
