import { type ChildProcess, spawn } from "node:child_process";
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { fileURLToPath } from "node:url";
import { chromium } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";

const script = fileURLToPath(new URL("../../scripts/start.mjs", import.meta.url));
let folder: string;
let host: ChildProcess;
let address: string;

beforeAll(async () => {
  folder = mkdtempSync(join(tmpdir(), "paperlon-start-"));
  const env = { ...process.env, PAPERLON_SETTINGS: join(folder, "settings") };
  host = spawn(process.execPath, [script, folder], { env, stdio: ["ignore", "pipe", "inherit"] });
  address = await new Promise((resolve, reject) => {
    let output = "";
    host.stdout!.on("data", (text) => {
      output += text;
      const found = /http:\S+/.exec(output);
      if (found) resolve(found[0]);
    });
    host.once("exit", () => reject(new Error(`It ended without an address: ${output}`)));
  });
});

afterAll(() => {
  host.kill();
  rmSync(folder, { recursive: true });
});

test("the printed address shows the application in a phone's column", async () => {
  const browser = await chromium.launch({ executablePath: process.env.PAPERLON_CHROMIUM });
  try {
    const page = await browser.newPage({ viewport: { width: 1280, height: 900 } });
    // A build for developers speaks there, and so does a browser that refuses a part of the page.
    const messages: string[] = [];
    page.on("console", (message) => messages.push(message.text()));
    await page.goto(address);
    expect(await page.title()).toBe("Paperlon");
    // Where the application can't start, the page says so in place of its root.
    await page.locator("#root > *").first().waitFor();
    const column = await page.locator("body").boundingBox();
    expect(column).toEqual({ x: 400, y: 0, width: 480, height: 900 });
    expect(messages).toEqual([]);
  } finally {
    await browser.close();
  }
});

test("a page from elsewhere gets nothing", async () => {
  const answer = await fetch(address, { headers: { origin: "http://elsewhere.example" } });
  expect(answer.status).toBe(403);
});
