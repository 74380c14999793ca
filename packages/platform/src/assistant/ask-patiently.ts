import { setTimeout } from "node:timers/promises";
import type { LanguageModel } from "./language-model.ts";
import { BusyError, EndlessError, PassingError } from "./model-errors.ts";

/** Has a model do with a text what the instruction says. */
export type Ask = (instruction: string, text: string) => Promise<string>;

/** How long to wait before each further try, in seconds. Together they outlast a limit per minute. */
const pauses = [5, 15, 45];

/** How long to wait at most for a service that says when it has time, in seconds. */
const longestPause = 60;

/**
 * Asks a model for all that belongs to one request. That can take hundreds of questions and hours, which
 * a failure that passes must not undo.
 * @param known the answers so far, by their questions, which are asked only once
 */
export function askPatiently(
  model: LanguageModel,
  signal: AbortSignal,
  known: Map<string, string>,
): Ask {
  let hasAnswered = false;
  const mayPass = (error: unknown, last: unknown) => {
    // Models that repeat themselves take minutes each time, and seldom do it twice.
    if (error instanceof EndlessError) return !(last instanceof EndlessError);
    // A service that has never answered may not be there at all.
    return error instanceof BusyError || (error instanceof PassingError && hasAnswered);
  };
  return async (instruction, text) => {
    const question = `${instruction}\n${text}`;
    const answered = known.get(question);
    if (answered !== undefined) return answered;
    let last: unknown;
    for (let tries = 0; ; tries++) {
      try {
        const answer = await model.ask(instruction, text, signal);
        hasAnswered = true;
        known.set(question, answer);
        return answer;
      } catch (error) {
        const pause = pauses[tries];
        if (pause === undefined || !mayPass(error, last)) throw error;
        const wanted = error instanceof BusyError ? Math.min(error.pause, longestPause) : 0;
        await setTimeout(Math.max(pause, wanted) * 1000, undefined, { signal });
        last = error;
      }
    }
  };
}
