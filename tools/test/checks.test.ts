import { spawnSync } from "node:child_process";
import { cpSync, mkdirSync, mkdtempSync, rmSync, symlinkSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { dirname, join } from "node:path";
import { fileURLToPath } from "node:url";
import { afterAll, beforeAll, expect, test } from "vitest";

const root = fileURLToPath(new URL("../..", import.meta.url));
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
  symlinkSync(join(root, "node_modules"), join(house, "node_modules"), "junction");
  const settings = ["tsconfig.base.json", "biome.json", ".gitignore"];
  for (const file of [...settings, ...packages.map((name) => `packages/${name}/tsconfig.json`)]) {
    cpSync(join(root, file), join(house, file));
  }
});

afterAll(() => rmSync(house, { recursive: true }));

test("the type check refuses an import against the arrows", () => {
  for (const from of packages) {
    write(`packages/${from}/src/index.ts`, "export const value = 1;\n");
    for (const to of packages.filter((name) => name !== from)) {
      const source = `import { value } from "@paperlon/${to}";\n\nexport const copy = value;\n`;
      write(`packages/${from}/src/imports-${to}.ts`, source);
    }
  }
  const output = check("tsc", "-b", ...packages.map((name) => `packages/${name}`));
  const refused = output.matchAll(/^packages\/(\w+)\/src\/imports-(\w+)\.ts.*TS6307/gm);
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

function write(file: string, text: string): void {
  mkdirSync(dirname(join(house, file)), { recursive: true });
  writeFileSync(join(house, file), text);
}

/** Runs a tool that must fail, and returns what it says. */
function check(tool: string, ...args: string[]): string {
  const bin = join(root, "node_modules", ".bin", tool);
  const { status, stdout, stderr } = spawnSync(bin, args, { cwd: house, encoding: "utf8" });
  expect(status).toBeGreaterThan(0);
  return stdout + stderr;
}
