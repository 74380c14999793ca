import { setTimeout } from "node:timers/promises";
import { AssistantError, type AssistantFailure } from "./messages.ts";

/** What the host's user says of a service that speaks the chat completions protocol. */
export interface ModelSettings {
  /** The address above "/chat/completions". */
  readonly url?: string | undefined;
  readonly model?: string | undefined;
  readonly key?: string | undefined;
}

/** Thrown where text and answer need more room than the model has. Less text may do. */
export class TooLongError extends AssistantError {}

/** Statuses of a service that has too much to do, or is still starting. */
const busy = [429, 503];
const mostTries = 4;

/** How long to wait for a busy service that names no time, and at most for one that does, in seconds. */
const usualPause = 5;
const longestPause = 60;

/** More characters than any piece of text is worth: some models never find an end. */
const longestAnswer = 2 ** 24;

/** A language model. Nothing of its key, its texts and its answers gets into an error. */
export class LanguageModel {
  /** Where the texts go. */
  readonly address: string;
  readonly #target: string;
  readonly #settings: ModelSettings;

  constructor(settings: ModelSettings & { readonly url: string }) {
    const { origin, pathname, search } = new URL(settings.url);
    this.address = origin;
    this.#target = `${origin}${pathname.replace(/\/*$/, "/chat/completions")}${search}`;
    this.#settings = settings;
  }

  /** Has the model do with a text what the instruction says. */
  async ask(instruction: string, text: string, signal: AbortSignal): Promise<string> {
    const body = JSON.stringify({
      model: this.#settings.model,
      messages: [
        { role: "system", content: instruction },
        // Damaged files can have halves of characters, which many services refuse.
        { role: "user", content: text.replace(/\p{Surrogate}/gu, "\ufffd") },
      ],
      // Connections that are silent for minutes are cut on the way.
      stream: true,
    });
    const answer = await this.#send(body, signal);
    const received = await readText(answer, signal);
    if (!answer.ok) throw explainStatus(answer.status, received.length);
    return readAnswer(received);
  }

  async #send(body: string, signal: AbortSignal): Promise<Response> {
    const { key } = this.#settings;
    const headers = {
      "content-type": "application/json",
      ...(key && { authorization: `Bearer ${key}` }),
    };
    for (let tries = 1; ; tries++) {
      // The texts go nowhere but to the address that the user was shown.
      const options = { method: "POST", headers, body, signal, redirect: "manual" } as const;
      const answer = await attempt(fetch(this.#target, options), signal);
      if (!busy.includes(answer.status) || tries === mostTries) return answer;
      await answer.body?.cancel();
      const wanted = Number(answer.headers.get("retry-after") ?? Number.NaN);
      const pause = wanted >= 0 ? Math.min(wanted, longestPause) : usualPause;
      await setTimeout(pause * 1000, undefined, { signal });
    }
  }
}

async function readText({ body }: Response, signal: AbortSignal): Promise<string> {
  const decoder = new TextDecoder();
  let text = "";
  const read = async () => {
    for await (const chunk of body ?? []) {
      text += decoder.decode(chunk, { stream: true });
      if (text.length > longestAnswer) throw new TooLongError("unusable", "The answer has no end");
    }
    return text;
  };
  return attempt(read(), signal);
}

/** Says what a failed connection means. */
async function attempt<T>(promise: Promise<T>, signal: AbortSignal): Promise<T> {
  try {
    return await promise;
  } catch (error) {
    signal.throwIfAborted();
    if (error instanceof AssistantError) throw error;
    const { name, cause } = error as Error & { cause?: { code?: string } };
    throw new AssistantError("unavailable", `The service was not reached: ${cause?.code ?? name}`);
  }
}

function explainStatus(status: number, length: number): AssistantError {
  const message = `The service answered ${status} with ${length} characters`;
  // Many say 400 to a text that is too long.
  if (status === 400 || status === 413) return new TooLongError("refused", message);
  const isPassing = status >= 500 || status === 408 || status === 429;
  const code: AssistantFailure = isPassing ? "unavailable" : "refused";
  return new AssistantError(code, message);
}

/** A part of an answer as it is written, or all of it. */
interface Choice {
  readonly delta?: { readonly content?: unknown };
  readonly message?: { readonly content?: unknown };
  readonly finish_reason?: unknown;
}

function readAnswer(received: string): string {
  const events = received.split(/\r?\n/).filter((line) => line.startsWith("data:"));
  const parts = events.map((line) => line.slice(5).trim()).filter((data) => data !== "[DONE]");
  let text = "";
  let end: unknown;
  try {
    // Some services don't stream.
    for (const part of events.length > 0 ? parts : [received]) {
      const choice: Choice | undefined = JSON.parse(part).choices[0];
      const content = (choice?.delta ?? choice?.message)?.content;
      if (typeof content === "string") text += content;
      end = choice?.finish_reason ?? end;
    }
  } catch {
    end = undefined;
  }
  if (end === "length") throw new TooLongError("unusable", "The answer was cut off");
  // Some models think aloud first.
  const answer = text.replace(/^\s*<think>.*?<\/think>/s, "").trim();
  if (end && answer) return answer;
  throw new AssistantError("unusable", `The answer of ${received.length} characters is no text`);
}
