import type { FileInfo } from "@paperlon/platform";
import { registry } from "../../state/holders.ts";
import { PdfCubit } from "./file-cubits.ts";
import type { LockAnswer, LockMessage } from "./lock-finder.ts";

/** Has a worker find out which PDFs need a password, and marks them in their list. */
export class PdfLocks {
  #worker: Worker | undefined;

  find(files: readonly FileInfo[]): void {
    this.#send({ files });
  }

  /** Forgets the files that nobody asked about in this run: they are gone. */
  forgetOthers(): void {
    this.#send("forgetOthers");
  }

  close(): void {
    this.#worker?.terminate();
  }

  #send(message: LockMessage): void {
    this.#worker ??= this.#start();
    this.#worker.postMessage(message);
  }

  #start(): Worker {
    const worker = new Worker(new URL("./lock-finder.worker.ts", import.meta.url), {
      type: "module",
      name: "paperlon-locks",
    });
    worker.onmessage = ({ data }: MessageEvent<LockAnswer[]>) => {
      for (const { file, isLock } of data) registry.get(PdfCubit).setLock(file, isLock);
    };
    return worker;
  }
}
