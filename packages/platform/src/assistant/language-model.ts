import { AssistantError } from "./messages.ts";
import { BusyError, PassingError, TooLongError } from "./model-errors.ts";
import { readAnswer } from "./read-answer.ts";

/** What the host's user says of a service that speaks the chat completions protocol. */
export interface ModelSettings {
  /** The address above "/chat/completions". */
  readonly url?: string | undefined;
  readonly model?: string | undefined;
  readonly key?: string | undefined;
}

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
    const { model, key } = this.#settings;
    const body = JSON.stringify({
      model,
      messages: [
        { role: "system", content: instruction },
        // Damaged files can have halves of characters, which many services refuse.
        { role: "user", content: text.replace(/\p{Surrogate}/gu, "\ufffd") },
      ],
      // Connections that are silent for minutes are cut on the way.
      stream: true,
    });
    const headers = {
      "content-type": "application/json",
      ...(key && { authorization: `Bearer ${key}` }),
    };
    // The texts go nowhere but to the address that the user was shown.
    const options = { method: "POST", headers, body, signal, redirect: "manual" } as const;
    try {
      const response = await fetch(this.#target, options);
      if (response.ok) return await readAnswer(response, text);
      await response.body?.cancel();
      throw explainStatus(response);
    } catch (error) {
      signal.throwIfAborted();
      throw error instanceof AssistantError ? error : explainFailure(error as Error);
    }
  }
}

function explainStatus({ status, headers }: Response): AssistantError {
  const message = `The service answered ${status}`;
  if (status === 429 || status === 503) {
    return new BusyError(message, Number(headers.get("retry-after")) || 0);
  }
  if (status >= 500 || status === 408) return new PassingError("unavailable", message);
  // Many say 400 to a text that is too long.
  if (status === 400 || status === 413) return new TooLongError("refused", message);
  return new AssistantError("refused", message);
}

/** Says what it means that an answer can't be read, or doesn't come. */
function explainFailure({ name, cause }: Error): AssistantError {
  if (name === "SyntaxError") return new PassingError("unusable", "The answer has another form");
  const reason = (cause as { code?: string } | undefined)?.code ?? name;
  return new PassingError("unavailable", `The service was not reached: ${reason}`);
}
