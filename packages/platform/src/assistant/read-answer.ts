import { measure } from "./divide.ts";
import { AssistantError } from "./messages.ts";
import { EndlessError, PassingError, TooLongError } from "./model-errors.ts";

/**
 * How much a model may write beside its answer, in bytes. Those that reason think for thousands of words
 * about the shortest text, and this is ten thousand.
 */
const roomForThoughts = 60_000;

/**
 * How many times as long as its text an answer may be. Letters of other scripts take up to three bytes, and
 * the HTML of a table more than its numbers.
 */
const longestTranslation = 5;

/** More characters than any answer has that comes as a whole. */
const longestPart = 2 ** 24;

/** What ends the thoughts of models that think aloud. Their beginning isn't always sent. */
const thoughtEnds = ["</think>", "</thinking>", "[/THINK]"];

/** A part of an answer as it is written, or all of it. */
interface Part {
  readonly choices?: readonly Choice[];
  readonly error?: unknown;
}

interface Choice {
  readonly delta?: Message;
  readonly message?: Message;
  readonly finish_reason?: unknown;
}

/** Thoughts stand in the content, or apart from it under one of two names. */
interface Message {
  readonly content?: unknown;
  readonly reasoning?: unknown;
  readonly reasoning_content?: unknown;
}

/** Reads what a model answers to a text, without its thoughts. */
export async function readAnswer(response: Response, text: string): Promise<string> {
  const limit = roomForThoughts + longestTranslation * measure(text);
  let written = "";
  let size = 0;
  let end: unknown;
  for await (const { choices, error } of readParts(response)) {
    if (error) throw new PassingError("unusable", "The service broke off its answer");
    const choice = choices?.[0];
    const { content, reasoning, reasoning_content } = choice?.delta ?? choice?.message ?? {};
    if (typeof content === "string") written += content;
    size += measure(`${content ?? ""}${reasoning ?? reasoning_content ?? ""}`);
    if (size > limit) throw new EndlessError("unusable", "The answer has no end");
    end = choice?.finish_reason ?? end;
  }
  if (end === "length") throw new TooLongError("unusable", "The answer was cut off");
  // Another try would give the same.
  if (end === "content_filter") throw new AssistantError("unusable", "The answer was held back");
  const answer = removeThoughts(written, text);
  // Services have words of their own for a good end.
  if (end && end !== "error" && answer) return answer;
  throw new PassingError("unusable", `The answer of ${size} bytes is no text`);
}

async function* readParts({ body }: Response): AsyncGenerator<Part> {
  const decoder = new TextDecoder();
  let rest = "";
  let isStream = false;
  for await (const chunk of body ?? []) {
    rest += decoder.decode(chunk, { stream: true });
    if (rest.length > longestPart) throw new EndlessError("unusable", "The answer has no end");
    const lines = rest.split("\n");
    isStream ||= lines.some((line) => line.startsWith("data:"));
    if (!isStream) continue;
    rest = lines.pop()!;
    yield* lines.flatMap(readEvent);
  }
  // Some services don't stream.
  yield* isStream ? readEvent(rest) : [JSON.parse(rest)];
}

/** Reads a line of a stream. Not all have a part of the answer. */
function readEvent(line: string): Part[] {
  const data = /^data:\s*(\{.*)/s.exec(line)?.[1];
  return data ? [JSON.parse(data)] : [];
}

/** A text can have such marks itself. Then as many belong to its translation. */
function removeThoughts(answer: string, text: string): string {
  return thoughtEnds
    .reduce((rest, end) => rest.split(end).slice(-text.split(end).length).join(end), answer)
    .trim();
}
