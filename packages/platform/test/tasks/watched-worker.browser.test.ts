/*
 * Drives a real worker in a browser through its start, its tasks and its death. The tests share
 * one page and need their order: the first loads it and lets the script through at the second
 * request, the second goes on with the page and worker left from that, and the third loads the
 * page anew with every script request aborted.
 */
import { afterAll, beforeAll, expect, test } from "vitest";
import type { Platform } from "../page/main.ts";
import { startTestPage, type TestPage } from "../test-page.ts";

declare const platform: Platform;

let open: TestPage;

beforeAll(async () => {
  open = await startTestPage();
});
afterAll(() => open.end());

const double = () =>
  open.page.evaluate(async () => {
    const numbers = new Uint8Array([1, 2, 3]);
    const progress: number[] = [];
    const result = await platform.worker.call("double", numbers, {
      transfer: [numbers.buffer],
      onProgress: (length) => progress.push(length),
    });
    // Transferring the buffer detaches it from this side, so `numbers` has length 0 afterwards.
    return { result: [...result], progress, left: numbers.length };
  });
const doubled = { result: [2, 4, 6], progress: [3], left: 0 };

const failureOf = (name: "fail" | "giveWhatCannotTravel" | "vanish") =>
  open.page.evaluate(async (task) => {
    // A task that succeeds gives an error too, so the comparison shows it.
    const { name, message, code } = await platform.worker.call(task, undefined).then(
      () => new Error("It did not fail."),
      (error) => error,
    );
    return { name, message, code };
  }, name);

test("a worker whose script came only at the second attempt does its tasks, and tells why one failed", async () => {
  let attempts = 0;
  const { page, phone } = open;
  // The old count is compared: the first request sees 0 and is aborted, the second sees 1 and goes
  // on.
  await page.route("**/test.worker*", (route) =>
    attempts++ === 0 ? route.abort() : route.continue(),
  );
  await page.goto(phone.host.address);
  expect(await double()).toEqual(doubled);
  expect(attempts).toBe(2);
  expect(await failureOf("fail")).toEqual({
    name: "FileError",
    message: "The host answered: missing",
    code: "missing",
  });
  expect(await failureOf("giveWhatCannotTravel")).toMatchObject({ name: "DataCloneError" });
});

test("a worker that vanishes fails what it was doing, and another takes its place", async () => {
  expect(await failureOf("vanish")).toMatchObject({ name: "WorkerDied" });
  expect(await double()).toEqual(doubled);
});

test("a worker whose script never comes tells that nobody is there to send it", async () => {
  const { page, phone } = open;
  // Playwright tries the route added last first, so this one wins over that of the first test.
  await page.route("**/test.worker*", (route) => route.abort());
  await page.goto(phone.host.address);
  expect(await failureOf("fail")).toMatchObject({ name: "WorkerDied", code: "unreachable" });
});
