/*
 * Makes a watched worker a global of the page, for code evaluated there.
 */
import { WatchedWorker } from "@paperlon/platform";
import type { TestTasks } from "./test.worker.ts";

const worker = new WatchedWorker<TestTasks>(
  () => new Worker(new URL("./test.worker.ts", import.meta.url), { type: "module" }),
);

export type TestWorker = typeof worker;

Object.assign(globalThis, { worker });
