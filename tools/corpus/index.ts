// npm run corpus -- folder: opens, reads, saves and re-reads every PDF file below a folder.
import { existsSync, readdirSync, readFileSync } from "node:fs";
import { join, resolve, sep } from "node:path";
import { fileURLToPath } from "node:url";
import { type Expectation, judge } from "./judge.ts";
import type { Examination } from "./worker.ts";
import { examineFiles } from "./workers.ts";

/**
 * npm runs a script in the package's folder and keeps the caller's in INIT_CWD, so a relative
 * argument counts from where the command was typed.
 */
const folder = resolve(process.env.INIT_CWD ?? ".", process.argv[2] ?? ".");
const paths = readdirSync(folder, { recursive: true, encoding: "utf8" });
const files = paths.filter((path) => /\.pdf$/i.test(path)).sort();

/**
 * Its keys are paths below the folder with forward slashes. Without an entry, every refusal to
 * open counts as a failure.
 */
const list = join(folder, "expected.json");
const expectations: Record<string, Expectation> = existsSync(list)
  ? JSON.parse(readFileSync(list, "utf8"))
  : {};

/** Pages whose text agrees this far count as read, and so many of all pages must be. */
const sameText = 0.95;
const minReadShare = 0.85;

const tally = {
  opened: 0,
  refusedAsExpected: 0,
  update: 0,
  wholeFile: 0,
  annotations: 0,
  failed: 0,
};
const texts = { compared: 0, read: 0 };
const worker = fileURLToPath(new URL("worker.ts", import.meta.url));
const begin = performance.now();
// Files are reported as their workers finish, so the printed lines needn't follow the sorted
// order.
await examineFiles<Examination>(
  files.map((path) => join(folder, path)),
  worker,
  { seconds: 30, megabytes: 1024 },
  (file, outcome) => {
    const name = file.slice(folder.length + 1).replaceAll(sep, "/");
    const failures = judge(outcome, expectations[name]);
    for (const failure of failures) console.log(`${name}: ${failure}`);
    if (failures.length > 0) tally.failed++;
    // The breakdown is already counted as a failure above, and there is no answer to take apart.
    if ("breakdown" in outcome) return;
    const { pages, text = [], update, wholeFile, annotations } = outcome.answer;
    for (const { page, agreement } of text) {
      texts.compared++;
      if (agreement >= sameText) texts.read++;
      else console.log(`${name}: page ${page}: ${(100 * agreement).toFixed()} % of the text agree`);
    }
    // Only a refused file has no page count. The next three fields hold faults, so an undefined
    // one counts as sound.
    if (pages !== undefined) {
      tally.opened++;
      if (!update) tally.update++;
      if (!wholeFile) tally.wholeFile++;
      if (!annotations) tally.annotations++;
    } else if (failures.length === 0) {
      tally.refusedAsExpected++;
    }
  },
);

const seconds = ((performance.now() - begin) / 1000).toFixed(1);
console.log(`
${files.length} files in ${seconds} s
${tally.opened} opened, ${tally.refusedAsExpected} refused as expected
${texts.read} of ${texts.compared} pages with the text that an independent program reads
${tally.update} sound after saving an update
${tally.wholeFile} sound after saving the whole file
${tally.annotations} look as before once their marks and notes are removed again
${tally.failed} with failures`);
/**
 * Of 200 compared pages, 170 must be read. Where none could be compared, 0 >= 0 holds and the text
 * doesn't fail the run.
 */
const isRead = texts.read >= minReadShare * texts.compared;
// Setting the code rather than exiting lets pending output through. A folder without PDF files
// fails too.
process.exitCode = tally.failed > 0 || !isRead || files.length === 0 ? 1 : 0;
