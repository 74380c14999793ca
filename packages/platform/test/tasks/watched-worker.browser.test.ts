import { fileURLToPath } from "node:url";
import { type Browser, chromium, type Page } from "playwright-core";
import { build } from "vite";
import { afterAll, beforeAll, expect, test } from "vitest";
import { type Phone, startPhone } from "../../../../tools/testing/phone.ts";
import type { TestWorker } from "./page/main.ts";

declare const worker: TestWorker;

let phone: Phone;
let browser: Browser;
let page: Page;

beforeAll(async () => {
  phone = await startPhone();
  await build({
    root: fileURLToPath(new URL("page", import.meta.url)),
    configFile: false,
    build: { outDir: phone.application, target: "es2023" },
    logLevel: "error",
  });
  browser = await chromium.launch({ executablePath: process.env.PAPERLON_CHROMIUM });
  page = await browser.newPage();
});

afterAll(async () => {
  await browser?.close();
  await phone?.end();
});

const double = () =>
  page.evaluate(async () => {
    const numbers = new Uint8Array([1, 2, 3]);
    const progress: number[] = [];
    const result = await worker.call("double", numbers, {
      transfer: [numbers.buffer],
      onProgress: (length) => progress.push(length),
    });
    return { result: [...result], progress, left: numbers.length };
  });
const doubled = { result: [2, 4, 6], progress: [3], left: 0 };

const failureOf = (name: "fail" | "giveWhatCannotTravel" | "vanish") =>
  page.evaluate(async (task) => {
    const { name, message, code } = await worker.call(task, undefined).then(
      () => new Error("It did not fail."),
      (error) => error,
    );
    return { name, message, code };
  }, name);

test("a worker whose script came only at the second attempt does its tasks, and tells why one failed", async () => {
  let attempts = 0;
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
