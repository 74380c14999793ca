/*
 * Tests the two halves of examining many files: running each in a worker under limits of time and
 * memory, and judging the answer against what was expected. The first half needs real worker
 * processes and breaks them in several ways; the second only compares values, one row for each
 * case.
 */
import { fileURLToPath } from "node:url";
import { expect, test } from "vitest";
import { judge } from "../corpus/judge.ts";
import { examineFiles, type Outcome } from "../corpus/workers.ts";

const worker = fileURLToPath(new URL("fake-worker.ts", import.meta.url));

test.each([
  ["hang", { seconds: 1, megabytes: 1000 }, "opening: took more than 1 s"],
  ["hoard", { seconds: 60, megabytes: 400 }, "opening: took more than 400 MB"],
  ["die", { seconds: 60, megabytes: 1000 }, "opening: the worker ended, SIGSEGV"],
  ["throw", { seconds: 60, megabytes: 1000 }, "opening: RangeError: Out of range"],
  [
    "mumble",
    { seconds: 60, megabytes: 1000 },
    'opening: TypeError [ERR_MISSING_ARGS]: The "message" argument must be specified',
  ],
])("a file that makes its worker %s costs no other", async (breaking, limits, breakdown) => {
  const outcomes: [string, Outcome<string>][] = [];
  // With a single worker the files take turns, so the last is answered only if work goes on after
  // the breakdown.
  const files = ["first", breaking, "last"];
  await examineFiles<string>(files, worker, { ...limits, workers: 1 }, (file, outcome) => {
    outcomes.push([file, outcome]);
  });
  expect(outcomes).toEqual([
    ["first", { answer: "first" }],
    [breaking, { breakdown }],
    ["last", { answer: "last" }],
  ]);
});

const locked = "PdfArgumentError: The password is invalid.";
// The expectation is a number of pages, an error number or nothing at all. Error 3 accepts a
// refusal for any reason given here, error 4 only the one about the password.
test.each([
  ["as expected", { pages: 2 }, { pages: 2 }, []],
  ["a lost page", { pages: 1 }, { pages: 2 }, ["opening: found 1 pages, not 2"]],
  ["a refusal", { refusal: "Error: x" }, { pages: 2 }, ["opening: Error: x"]],
  ["a refusal nobody expects", { refusal: "Error: x" }, undefined, ["opening: Error: x"]],
  ["damaged for the other program too", { refusal: "Error: x" }, { error: 3 }, []],
  ["locked", { refusal: locked }, { error: 4 }, []],
  [
    "refused, but not for the password",
    { refusal: "Error: x" },
    { error: 4 },
    ["opening: Error: x"],
  ],
  ["locked, yet opened", { pages: 1 }, { error: 4 }, ["opening: needed no password"]],
  ["a fault in a copy", { pages: 1, update: "y" }, undefined, ["update: y"]],
])("judges a file: %s", (_, answer, expected, failures) => {
  expect(judge({ answer }, expected)).toEqual(failures);
});
