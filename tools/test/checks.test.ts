/*
 * Tests the project's rules by breaking them on purpose. Most tests write small offending sources
 * into a temporary folder that has the project's own settings, run the compiler, the linter or a
 * home-made search over it, and expect the offence to be named. Some also search the real sources,
 * which must come out with nothing found, and two bundle code in memory to see what ends up in it.
 * The folder is shared and not emptied between tests, so each looks for its own file names in the
 * output.
 */
import { spawnSync } from "node:child_process";
import { cpSync, mkdtempSync, readdirSync, readFileSync, rmSync, symlinkSync } from "node:fs";
import { tmpdir } from "node:os";
import { dirname, join, relative, sep } from "node:path";
import { fileURLToPath } from "node:url";
import { build, type Rolldown } from "vite";
import { afterAll, beforeAll, expect, test } from "vitest";
import { findIdleAssertions } from "../lint/idle-assertions.ts";
import { writeInto } from "../testing/files.ts";

const root = fileURLToPath(new URL("../..", import.meta.url));
/**
 * For each package, the others that it may import. The test below holds this table against what
 * the compiler refuses, so it has to change together with the references between the packages.
 */
const mayImport: Record<string, string[]> = {
  engine: [],
  platform: [],
  ads: [],
  viewer: ["engine", "platform"],
  app: ["ads", "engine", "platform", "viewer"],
};
const packages = Object.keys(mayImport);

// The project's own settings over a house with nothing in it but the imports under test.
let house: string;

beforeAll(() => {
  house = mkdtempSync(join(tmpdir(), "paperlon-checks-"));
  // Lets the copied settings and the sources find the installed packages without copying these.
  // The junction type matters on Windows alone, where it needs no special rights.
  symlinkSync(join(root, "node_modules"), join(house, "node_modules"), "junction");
  const plugin = "tools/lint/private-members.grit";
  const settings = ["tsconfig.base.json", "biome.json", ".gitignore", plugin];
  for (const file of [...settings, ...packages.map((name) => `packages/${name}/tsconfig.json`)]) {
    cpSync(join(root, file), join(house, file));
  }
});

// Removes the link to the installed packages, not what it points to.
afterAll(() => rmSync(house, { recursive: true }));

test("the type check refuses an import against the arrows", () => {
  for (const from of packages) {
    write(`packages/${from}/src/index.ts`, "export const value = 1;\n");
    // One file for each pair, so that each refusal can be traced to a single import: 5 packages
    // with 4 others make 20 files, of which the table allows 6.
    for (const to of packages.filter((name) => name !== from)) {
      const source = `import { value } from "@paperlon/${to}";\n\nexport const copy = value;\n`;
      write(`packages/${from}/src/imports-${to}.ts`, source);
    }
  }
  const output = check("tsc", "-b", ...packages.map((name) => `packages/${name}`));
  // The file name tells who imports whom: an error in packages/viewer/src/imports-app.ts becomes
  // viewer → app.
  const refused = output.matchAll(/^packages\/(\w+)\/src\/imports-(\w+)\.ts.*TS6307/gm);
  // Compares the whole list, so the test fails for a forbidden import that passes as well as for
  // an allowed one that is refused. Both sides are sorted, as the order of the compiler's messages
  // does not matter.
  expect([...refused].map(([, from, to]) => `${from} → ${to}`).sort()).toEqual(
    packages
      .flatMap((from) =>
        packages
          .filter((to) => to !== from && !mayImport[from].includes(to))
          .map((to) => `${from} → ${to}`),
      )
      .sort(),
  );
});

test("the linter refuses an import cycle", () => {
  write("packages/engine/src/hen.ts", 'export { egg as hen } from "./egg.ts";\n');
  write("packages/engine/src/egg.ts", 'export { hen as egg } from "./hen.ts";\n');
  const output = check("biome", "ci", "--colors=off", "packages/engine/src");
  expect(output).toMatch(/egg\.ts.*noImportCycles/);
});

test("the linter refuses a private member without a #", () => {
  write("packages/engine/src/shy.ts", "export class Shy {\n  private name = 1;\n}\n");
  expect(check("biome", "ci", "--colors=off", "packages/engine/src")).toMatch(/shy\.ts:2:3 plugin/);
});

test("no assertion asserts what is known", () => {
  expect(findIdleAssertions(root)).toEqual([]);

  // Shows that the search does find something, so that the empty result above means what it says.
  // Only the first assertion is reported; the second is needed, since b may be undefined.
  write("tsconfig.json", '{ "files": [], "references": [{ "path": "packages/engine" }] }');
  const source = "export const sum = (a: number[], b?: number) => a[0]! + b!;\n";
  write("packages/engine/src/sum.ts", source);
  expect(findIdleAssertions(house)).toEqual(["packages/engine/src/sum.ts: a[0]!"]);
});

test("who only opens documents gets no XML parser", async () => {
  write("open.js", 'import { PdfDocument } from "@paperlon/engine";\n\nnew PdfDocument();\n');
  const lib = { entry: join(house, "open.js"), formats: ["es" as const] };
  const options = { configFile: false as const, logLevel: "error" as const };
  // Nothing is written to disk, and the code is left unminified for the search for words below.
  const built = await build({ ...options, build: { lib, write: false, minify: false } });
  const [{ output }] = built as Rolldown.RolldownOutput[];
  // The first word proves that the engine is in the bundle at all. Without it, the absence of the
  // second would prove nothing.
  const found = ["startxref", "DOMParser"].filter((word) => output[0].code.includes(word));
  expect(found).toEqual(["startxref"]);
});

test("the first list needs neither the viewer nor what people edit with", async () => {
  const options = { root: join(root, "packages/app"), logLevel: "error" as const };
  const built = await build({ ...options, build: { write: false } });
  const { output } = built as Rolldown.RolldownOutput;
  const chunks = output.filter((file) => file.type === "chunk");
  const needed = new Set(chunks.filter(({ name }) => name === "run"));
  // A set also visits what is added while it is being walked, so this follows the static imports
  // from the entry to the end, each chunk once. Chunks that are only loaded on demand are not in
  // imports and stay out.
  for (const { imports } of needed) {
    for (const chunk of chunks) if (imports.includes(chunk.fileName)) needed.add(chunk);
  }
  const files = [...needed].flatMap(({ moduleIds }) => moduleIds.map((id) => relative(root, id)));
  // Makes sure that the walk has reached the first screen before the next line relies on what is
  // missing.
  expect(files).toContain(join("packages", "app", "src", "home", "shell-screen.tsx"));
  // The dots stand for the path separator, whichever the system uses.
  expect(files.filter((file) => /^packages.(viewer|app.src.editing)\b/.test(file))).toEqual([]);
});

test("no rooms of the application and of the viewer import each other", () => {
  expect(findCircles(join(root, "packages/app/src"))).toEqual([]);
  expect(findCircles(join(root, "packages/viewer/src"))).toEqual([]);

  // Two folders side by side within home. The next three files make a longer circle, home to tools
  // to start to home, through an export, a URL and a dynamic import. Then whole.ts and part form
  // one with a file above all folders, while tasks.ts and other form none, as imports of tasks.ts
  // do not count.
  write("packages/app/src/home/lists/hen.ts", 'export { egg } from "../more/egg.ts";\n');
  write("packages/app/src/home/more/egg.ts", 'import type {} from "../lists/hen.ts";\n');
  write("packages/app/src/home/shell.ts", 'export { cock } from "../tools/cock.ts";\n');
  write("packages/app/src/tools/cock.ts", 'new URL("../start/start.ts", import.meta.url);\n');
  write("packages/app/src/start/start.ts", 'await import("../home/more/egg.ts");\n');
  write("packages/app/src/whole.ts", 'import "./part/part.ts";\nimport "./tasks.ts";\n');
  write("packages/app/src/part/part.ts", 'import type {} from "../whole.ts";\n');
  write("packages/app/src/tasks.ts", 'export * from "./other/task.ts";\n');
  write("packages/app/src/other/task.ts", 'import type {} from "../tasks.ts";\n');
  expect(findCircles(join(house, "packages/app/src"))).toEqual([
    "home → tools",
    "home/lists → home/more",
    "home/more → home/lists",
    "part → whole.ts",
    "start → home",
    "tools → start",
    "whole.ts → part",
  ]);
});

/**
 * The imports between folders, seen from where these lie side by side, that lead in a circle. So do
 * those of a file above all folders that joins some, and is known to one of them.
 */
function findCircles(source: string): string[] {
  const arrows = new Map<string, Set<string>>();
  for (const file of readdirSync(source, { recursive: true, encoding: "utf8" })) {
    if (!/\.tsx?$/.test(file)) continue;
    const code = readFileSync(join(source, file), "utf8");
    // Takes any relative path in double quotes, and so catches type imports, dynamic imports and
    // URLs too.
    for (const [, path] of code.matchAll(/"(\.\.?\/[^"]+)"/g)) {
      const from = file.split(sep);
      const to = join(dirname(file), path).split(sep);
      // The number of leading names up to and including the first that differs. From
      // home/lists/hen.ts to home/more/egg.ts it is 2, which gives home/lists → home/more; to
      // tools/cock.ts it is 1, which gives home → tools. It is 0 if a file names itself.
      const parting = from.findIndex((name, index) => name !== to[index]) + 1;
      // True if one side is a file lying right where the paths part. Such an arrow counts only at
      // the top, so a file in home may share things with the folders beside it.
      const isFile = from.length === parting || to.length === parting;
      // Whoever has tasks done knows the type of their list.
      if (parting === 0 || (isFile && parting > 1) || to.at(-1) === "tasks.ts") continue;
      const [user, used] = [from, to].map((names) => names.slice(0, parting).join("/"));
      arrows.set(user, (arrows.get(user) ?? new Set()).add(used));
    }
  }
  // Collects all that can be reached from a folder. What is already in the set is not followed
  // again, which ends the recursion in a circle. The folder itself is in the result only if a path
  // leads back to it.
  const reach = (folder: string, reached = new Set<string>()): Set<string> => {
    for (const next of arrows.get(folder) ?? []) {
      if (!reached.has(next)) reach(next, reached.add(next));
    }
    return reached;
  };
  // Two files may know each other's types.
  const isFolder = (name: string) => !/\.tsx?$/.test(name);
  // An arrow is part of a circle if its user can be reached from what it uses.
  return [...arrows]
    .flatMap(([user, all]) => [...all].map((used) => [user, used] as const))
    .filter((arrow) => arrow.some(isFolder) && reach(arrow[1]).has(arrow[0]))
    .map((arrow) => arrow.join(" → "))
    .sort();
}

const write = (file: string, text: string) => writeInto(house, file, text);

/** Runs a tool that must fail, and returns what it says. */
function check(tool: string, ...args: string[]): string {
  const bin = join(root, "node_modules", ".bin", tool);
  const { status, stdout, stderr } = spawnSync(bin, args, { cwd: house, encoding: "utf8" });
  // The status is null if the tool could not be started or was killed, and that fails here too,
  // instead of passing for a tool with nothing to say.
  expect(status).toBeGreaterThan(0);
  return stdout + stderr;
}
