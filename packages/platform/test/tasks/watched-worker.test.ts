/*
 * Checks with fake timers that a worker silent for 20 seconds after its start is terminated and
 * replaced, and that the replacement is still running after a minute without work.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { WatchedWorker } from "../../src/tasks/watched-worker.ts";
import { FakeWorker } from "./fake-worker.ts";

beforeEach(() => {
  FakeWorker.reset();
  vi.useFakeTimers();
  return () => vi.useRealTimers();
});

test("a worker that dies without a word while it starts is given up, and another one started", async () => {
  const silent = { terminate: vi.fn() };
  // Only the first start gives the silent worker; later ones make a `FakeWorker`, which reports by
  // itself.
  const start = vi.fn(FakeWorker.start).mockReturnValueOnce(silent as unknown as Worker);
  const ready = new WatchedWorker(start).get();
  await vi.advanceTimersByTimeAsync(19_000);
  expect(silent.terminate).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(1000);
  expect(silent.terminate).toHaveBeenCalled();
  await ready;
  await vi.advanceTimersByTimeAsync(60_000);
  expect(FakeWorker.all.map(({ isTerminated }) => isTerminated)).toEqual([false]);
});
