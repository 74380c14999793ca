import { spawn } from "node:child_process";
import { once } from "node:events";
import {
  chmodSync,
  cpSync,
  existsSync,
  mkdtempSync,
  readFileSync,
  rmSync,
  symlinkSync,
} from "node:fs";
import { tmpdir } from "node:os";
import { delimiter, join } from "node:path";
import { text } from "node:stream/consumers";
import { fileURLToPath } from "node:url";
import { afterEach, beforeEach, expect, test } from "vitest";
import { writeInto } from "../testing/files.ts";

/** Takes a while to install, and notes when it begins and ends. */
const npm = `#!${process.execPath}
const { appendFileSync, mkdirSync, readFileSync, rmSync, writeFileSync } = require("node:fs");
appendFileSync("npm.log", "begin ");
if (process.argv.includes("ci")) rmSync("node_modules", { recursive: true, force: true });
const { packages } = JSON.parse(readFileSync("package-lock.json"));
for (const [path, { dev, os }] of Object.entries(packages)) {
  if (os?.[0] === "other" || (dev && process.argv.includes("--omit=dev"))) delete packages[path];
  else mkdirSync(path, { recursive: true });
}
setTimeout(() => {
  writeFileSync("node_modules/.package-lock.json", JSON.stringify({ packages }));
  appendFileSync("npm.log", "end ");
}, 500);
`;

const nested = "packages/platform/node_modules/b";
const packages = {
  "packages/platform": {},
  "node_modules/a": { integrity: "a1" },
  [nested]: { integrity: "b1" },
  "node_modules/tool": { integrity: "t1", dev: true },
  "node_modules/other": { integrity: "o1", optional: true, os: ["other"] },
  "node_modules/ours": { integrity: "o1", optional: true, os: [process.platform] },
};

let folder: string;

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), "paperlon-install-"));
  chmodSync(writeInto(folder, "bin/npm", npm), 0o755);
  cpSync(fileURLToPath(new URL("../../scripts", import.meta.url)), join(folder, "scripts"), {
    recursive: true,
  });
  want(packages);
});
afterEach(() => rmSync(folder, { recursive: true }));

const want = (packages: object) =>
  writeInto(folder, "package-lock.json", JSON.stringify({ packages }));

const install = (options = {}, node = process.versions.node) =>
  runProgram(`import { installPackages, takeLock } from "./scripts/install.mjs";
    Object.defineProperty(process, "versions", { value: { node: "${node}" } });
    installPackages(takeLock(), ${JSON.stringify(options)});`);

function runProgram(program: string) {
  const env = { ...process.env, PATH: [join(folder, "bin"), process.env.PATH].join(delimiter) };
  return spawn(process.execPath, ["--input-type=module", "-e", program], {
    cwd: folder,
    env,
    stdio: ["ignore", "ignore", "pipe"],
  });
}

const runs = () => readFileSync(join(folder, "npm.log"), "utf8");

test("packages are installed again when one is missing or another than wanted", async () => {
  const changes = {
    "nothing yet": () => undefined,
    "a lost folder": () => rmSync(join(folder, nested), { recursive: true }),
    "an update": () => want({ ...packages, [nested]: { integrity: "b2" } }),
    "one that could not be fetched": () => {
      const { "node_modules/ours": _, ...others } = packages;
      const list = JSON.stringify({ packages: others });
      want(packages);
      writeInto(folder, "node_modules/.package-lock.json", list);
    },
  };
  let expected = "";
  for (const [name, change] of Object.entries(changes)) {
    change();
    expected += "begin end ";
    for (const attempt of ["first", "second"]) {
      await once(install(), "exit");
      expect([name, attempt, runs()]).toEqual([name, attempt, expected]);
    }
  }
});

test("several starts install once, also when the first one is killed meanwhile", async () => {
  const killed = install();
  await expect.poll(runs).toMatch(/^begin/);
  killed.kill("SIGKILL");
  await Promise.all([install(), install()].map((start) => once(start, "exit")));
  expect(runs()).toBe("begin end ");
});

test("tools come with the first tests, beside what a start installed, and stay", async () => {
  const has = (path: string) => existsSync(join(folder, "node_modules", path));
  await once(install(), "exit");
  expect(has("tool")).toBe(false);

  writeInto(folder, "node_modules/a/in-use", "");
  await once(install({ forTests: true }), "exit");
  expect([has("tool"), has("a/in-use")]).toEqual([true, true]);

  want({ ...packages, "node_modules/a": { integrity: "a2" } });
  await once(install(), "exit");
  expect([has("tool"), runs()]).toEqual([true, "begin end ".repeat(3)]);
});

/** What a start says that can't install. */
async function findFault(node?: string): Promise<string> {
  const started = install({}, node);
  const [[code], said] = await Promise.all([once(started, "exit"), text(started.stderr)]);
  return `${code}: ${said}`;
}

test("without a network, some versions of npm say that all went well", async () => {
  writeInto(folder, "bin/npm", "#!/bin/sh\n");
  expect(await findFault()).toMatch(/^1: The packages could not be installed.*\n$/);
});

test("an old Node.js installs nothing, and is told which one is needed", async () => {
  for (const node of ["18.20.8", "20.2.0", "21.7.3", "22.11.0"]) {
    expect(await findFault(node)).toMatch(/^1: Paperlon needs Node\.js 20\.19, or 22\.12 .*\n$/);
  }
  expect(existsSync(join(folder, "npm.log"))).toBe(false);
  for (const node of ["20.19.0", "22.12.0", "23.0.0"]) expect(await findFault(node)).toBe("0: ");
});

test("a command that Windows starts through a shell may have blanks in its path", async () => {
  const tool = writeInto(
    folder,
    "My files/tool.mjs",
    `import { writeFileSync } from "node:fs";
    writeFileSync("npm.log", process.argv[2]);`,
  );
  const node = join(folder, "My files/node");
  symlinkSync(process.execPath, node);
  const started = runProgram(`import { run } from "./scripts/install.mjs";
    Object.defineProperty(process, "platform", { value: "win32" });
    process.env.comspec = "/bin/sh";
    run(${JSON.stringify(node)}, [${JSON.stringify(tool)}, "--no-shell"]);`);
  expect(await text(started.stderr)).toBe("");
  expect(runs()).toBe("--no-shell");
});
