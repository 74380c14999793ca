import { measure } from "./divide.ts";
import { AssistantError } from "./messages.ts";
import { EndlessError, PassingError, TooLongError } from "./model-errors.ts";

/**
 * What a model may write, thoughts included. Those that reason do so for thousands of words, however
 * short the text is: this has room for ten thousand.
 */
const roomForThoughts = 60_000;

/** Letters of other scripts take three times the room, and HTML several times that of a table's numbers. */
const longestTranslation = 5;

/** More characters than any answer has that comes as a whole. */
const longestPart = 2 ** 24;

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
  // Some models think aloud first.
  const answer = written.replace(/^\s*<think>.*?<\/think>/s, "").trim();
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
