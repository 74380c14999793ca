import { mkdirSync, mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { TestProject } from "vitest/node";

declare module "vitest" {
  interface ProvidedContext {
    /** A folder for what the test files of one run share, such as built pages. */
    readonly runFolder: string;
  }
}

/** Called by Vitest before the first test file. */
export default function setup(project: TestProject): () => void {
  const runFolder = mkdtempSync(join(tmpdir(), "paperlon-run-"));
  const remove = () => rmSync(runFolder, { recursive: true });
  project.provide("runFolder", runFolder);
  project.onTestsRerun(() => {
    remove();
    mkdirSync(runFolder);
  });
  return remove;
}
