import type { Examination } from "./worker.ts";
import type { Outcome } from "./workers.ts";

/** What an independent program found in a file: its pages, or the number of its error. */
export type Expectation = { pages: number } | { error: number };

const missingPassword = 4;

/** What is wrong with the outcome for one file, a line for each failure. */
export function judge(outcome: Outcome<Examination>, expected?: Expectation): string[] {
  if ("breakdown" in outcome) return [outcome.breakdown];
  const { pages, refusal, textFault, update, wholeFile, annotations } = outcome.answer;
  const error = expected && "error" in expected ? expected.error : undefined;
  if (refusal !== undefined) {
    const isExpected = error === missingPassword ? /password/i.test(refusal) : error !== undefined;
    return isExpected ? [] : [`opening: ${refusal}`];
  }
  const failures: string[] = [];
  if (error === missingPassword) failures.push("opening: needed no password");
  if (expected && "pages" in expected && expected.pages !== pages) {
    failures.push(`opening: found ${pages} pages, not ${expected.pages}`);
  }
  if (textFault) failures.push(`text: ${textFault}`);
  if (update) failures.push(`update: ${update}`);
  if (wholeFile) failures.push(`whole file: ${wholeFile}`);
  if (annotations) failures.push(`annotations: ${annotations}`);
  return failures;
}
