/*
 * Gathers the platform's objects and a worker for the test tasks into one global `platform`, which
 * a browser test can then use from the functions that it evaluates in this page.
 */
import { files, PdfViewerPlatform, settings, WatchedWorker } from "@paperlon/platform";
import type { TestTasks } from "./test.worker.ts";

export interface Platform {
  readonly files: typeof files;
  readonly settings: typeof settings;
  readonly worker: WatchedWorker<TestTasks>;
  readonly renderer: PdfViewerPlatform;
}

const worker = new WatchedWorker<TestTasks>(
  () => new Worker(new URL("./test.worker.ts", import.meta.url), { type: "module" }),
);

const platform: Platform = { files, settings, worker, renderer: PdfViewerPlatform.instance };

Object.assign(globalThis, { platform });
