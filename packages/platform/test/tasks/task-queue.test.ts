/*
 * Checks in which order a queue hands calls to its one worker, and what closing does to calls made
 * before and after it. `look` turns a failure into its message, so that answers and failures
 * compare as plain strings.
 */
import { beforeEach, expect, test } from "vitest";
import { TaskQueue } from "../../src/tasks/task-queue.ts";
import { FakeWorker, settle } from "./fake-worker.ts";

let queue: TaskQueue<{ look: (page: string) => string }>;

beforeEach(() => {
  FakeWorker.reset();
  queue = new TaskQueue(FakeWorker.start);
});

const look = (page: string, canWait = false) =>
  queue.run((worker) => worker.call("look", page), { canWait }).catch((error) => error.message);

test("does what can't wait first, and one thing at a time", async () => {
  const [worker] = FakeWorker.all;
  // "1" is sent first, then "tap" and "save" overtake "2" and "3". Answers follow that order while
  // results keep the order of asking: "2" runs fourth and gets "d".
  const results = [look("1", true), look("2", true), look("tap"), look("3", true), look("save")];
  for (const name of ["a", "b", "c", "d", "e"]) {
    await settle();
    await worker.answer(name);
  }
  expect(worker.received.map(({ argument }) => argument)).toEqual(["1", "tap", "save", "2", "3"]);
  expect(await Promise.all(results)).toEqual(["a", "d", "b", "e", "c"]);
});

test("fails everything when it is closed", async () => {
  const results = [look("1"), look("2")];
  await settle();
  queue.close();
  results.push(look("3"));
  expect(await Promise.all(results)).toEqual(Array(3).fill("The worker is closed."));
  expect(FakeWorker.all.map(({ isTerminated }) => isTerminated)).toEqual([true]);
});
