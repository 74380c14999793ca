import { files, PdfViewerPlatform, WatchedWorker } from "@paperlon/platform";
import type { TestTasks } from "./test.worker.ts";

const worker = new WatchedWorker<TestTasks>(
  () => new Worker(new URL("./test.worker.ts", import.meta.url), { type: "module" }),
);

const platform = { files, worker, renderer: PdfViewerPlatform.instance };

export type Platform = typeof platform;

Object.assign(globalThis, { platform });
