import type { Ask } from "./ask-patiently.ts";
import { divide, halve, measure } from "./divide.ts";
import { TooLongError } from "./model-errors.ts";

/** What a request for a summary or a translation works with. */
export interface Work {
  readonly ask: Ask;
  /** Told how much is done, from 0 to 1. */
  readonly report: (share: number) => void;
}

/**
 * How much text goes out at once. Models on small machines often have room for 4,000 tokens, which the
 * answer shares, and silently forget the beginning of what is longer.
 */
export const pieceSize = 6000;

/** Who has no room for this much never will have. */
export const smallestPiece = 400;

/** Has the model do with each piece of a text what the instruction says. */
export async function askInPieces(
  { ask, report }: Work,
  instruction: string,
  text: string,
): Promise<{ piece: string; answer: string }[]> {
  const answers: { piece: string; answer: string }[] = [];
  const waiting = divide(text, pieceSize);
  let done = 0;
  for (let piece = waiting.shift(); piece !== undefined; piece = waiting.shift()) {
    if (!piece.trim()) continue;
    try {
      answers.push({ piece, answer: await ask(instruction, piece) });
      done += piece.length;
      report(done / text.length);
    } catch (error) {
      if (!(error instanceof TooLongError) || measure(piece) < smallestPiece) throw error;
      waiting.unshift(...halve(piece));
    }
  }
  return answers;
}
