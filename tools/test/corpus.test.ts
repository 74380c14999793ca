import { fileURLToPath } from "node:url";
import { expect, test } from "vitest";
import { judge } from "../corpus/judge.ts";
import { examineFiles, type Outcome } from "../corpus/workers.ts";

test("a file that breaks its worker leaves the others unharmed", async () => {
  const worker = fileURLToPath(new URL("fake-worker.ts", import.meta.url));
  const breaking = ["hang", "die", "throw", "hoard"];
  const sound = Array.from({ length: 40 }, (_, index) => `sound ${index}`);
  const outcomes: Record<string, Outcome<string>> = {};
  const limits = { seconds: 3, megabytes: 400 };
  await examineFiles<string>([...breaking, ...sound], worker, limits, (file, outcome) => {
    outcomes[file] = outcome;
  });
  expect(outcomes).toEqual({
    hang: { breakdown: "opening: took more than 3 s" },
    die: { breakdown: "opening: the worker ended, SIGSEGV" },
    throw: { breakdown: "opening: RangeError: Out of range" },
    hoard: { breakdown: "opening: took more than 400 MB" },
    ...Object.fromEntries(sound.map((file) => [file, { answer: file }])),
  });
}, 30_000);

const locked = "PdfArgumentError: The password is invalid.";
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
