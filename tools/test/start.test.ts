import { type ChildProcess, spawn } from "node:child_process";
import { existsSync, mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { fileURLToPath } from "node:url";
import { chromium } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";

const script = fileURLToPath(new URL("../../scripts/start.mjs", import.meta.url));
let folder: string;
let host: Start;
let address: string;

interface Start {
  readonly process: ChildProcess;
  /** What it has printed when it is ready, or ends. */
  readonly output: string;
}

/** Starts the application with a folder for its settings. */
async function start(settings: string): Promise<Start> {
  const env = { ...process.env, PAPERLON_SETTINGS: settings };
  const started = spawn(process.execPath, [script, folder], { env });
  let output = "";
  return new Promise((resolve) => {
    const answer = () => resolve({ process: started, output });
    for (const stream of [started.stdout, started.stderr]) {
      stream.on("data", (text) => {
        output += text;
        if (/ready: .*\n/.test(output)) answer();
      });
    }
    started.once("close", answer);
  });
}

beforeAll(async () => {
  folder = mkdtempSync(join(tmpdir(), "paperlon-start-"));
  host = await start(join(folder, "settings"));
  address = /http:\S+/.exec(host.output)?.[0] ?? host.output;
});

afterAll(() => {
  host.process.kill();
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

test("a start beside another one says that the usual address leads there", async () => {
  const starts = [await start(join(folder, "settings"))];
  // Who had the address until now may just have ended. Then this one has it.
  if (!/^Port/.test(starts[0].output)) starts.push(await start(join(folder, "settings")));
  for (const { process } of starts) process.kill();
  expect(starts.at(-1)!.output).toMatch(/^Port \d+ is taken/);
});

test("a page that is open during the next build still finds its parts", async () => {
  const application = fileURLToPath(new URL("../../packages/app/dist", import.meta.url));
  const part = join(application, "assets/earlier.js");
  writeFileSync(part, "");
  rmSync(join(application, ".sources"));
  const second = await start(join(folder, "settings"));
  second.process.kill();
  const isThere = existsSync(part);
  rmSync(part, { force: true });
  expect(second.output).toContain("Building");
  expect(isThere).toBe(true);
});

test("a folder for settings that can't be written ends the start in one line that names it", async () => {
  const { output } = await start(join(script, "settings"));
  expect(output).toMatch(/^[^\n]*start\.mjs.settings [^\n]*\n$/);
});
