// npm test [-- what Vitest takes]: type check, linter and every test.
import { closeSync, existsSync, mkdtempSync, readFileSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { installBrowser } from "./browser.mjs";
import { installPackages, run, takeLock } from "./install.mjs";

const lock = takeLock();
installPackages(lock, { forTests: true });
closeSync(lock);
const browser = await installBrowser();
if (!browser) {
  console.error("No Chromium found: install one, or name its path in PAPERLON_CHROMIUM.");
  process.exit(1);
}
process.env.PAPERLON_CHROMIUM = browser;

/** @type {string[]} */
const failures = [];
check("The type check", "tsc", "-b");
check("The linter", "biome", "ci", process.stdout.isTTY ? "--colors=force" : "--colors=off", ".");

const folder = mkdtempSync(join(tmpdir(), "paperlon-test-"));
const report = join(folder, "report.json");
const reporters = ["--reporter=default", "--reporter=json", `--outputFile.json=${report}`];
check("The test run", "vitest", "run", ...reporters, ...process.argv.slice(2));
const counts = countTests();
rmSync(folder, { recursive: true });

for (const failure of failures) console.log(`${failure} failed.`);
if (counts) console.log(`${counts.passed} passed, ${counts.failed} failed`);
process.exit(failures.length ? 1 : 0);

/**
 * @param {string} name
 * @param {string} tool
 * @param {string[]} args
 */
function check(name, tool, ...args) {
  const { status } = run(tool, args);
  if (status !== 0) failures.push(name);
}

/** Counts the tests, and a file that didn't load as one failure: its tests are unknown. */
function countTests() {
  if (!existsSync(report)) return undefined;
  /** @type {import("vitest/node").JsonTestResults} */
  const { numPassedTests, numFailedTests, testResults } = JSON.parse(readFileSync(report, "utf8"));
  const unloaded = testResults.filter(
    ({ status, assertionResults }) => status === "failed" && assertionResults.length === 0,
  );
  return { passed: numPassedTests, failed: numFailedTests + unloaded.length };
}
