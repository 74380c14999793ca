import { FileError } from "../files/messages.ts";
import { readLines, request } from "../session/request.ts";
import {
  type AssistantAnswer,
  type AssistantConnection,
  AssistantError,
  type AssistantRequest,
  languagesAddress,
} from "./messages.ts";

export interface AssistantOptions {
  /** Ends the request, and the service's work on it. */
  readonly signal?: AbortSignal | undefined;
  /** Told how much is done, from 0 to 1. */
  readonly onProgress?: ((share: number) => void) | undefined;
}

/** A language model that whoever runs the host has connected. Mostly there is none. */
export const assistant = {
  /** Which one there is, if any. */
  async init(): Promise<AssistantConnection | undefined> {
    const answer = await request("GET", "/assistant");
    return answer.status === 204 ? undefined : answer.json();
  },

  async getLanguages(): Promise<unknown> {
    return (await request("GET", languagesAddress)).json();
  },

  /** Has a text summarised or translated. Throws an `AssistantError` where that gives no result. */
  async pdfSummary(
    wanted: AssistantRequest,
    { signal, onProgress }: AssistantOptions = {},
  ): Promise<unknown> {
    const { body } = await request("POST", "/assistant", {
      body: JSON.stringify(wanted),
      headers: { "content-type": "application/json" },
      signal: signal ?? null,
    });
    for await (const line of readLines(body!)) {
      const { share, data, failure }: AssistantAnswer = JSON.parse(line);
      if (failure) throw new AssistantError(failure);
      if (data) return data;
      if (share !== undefined) onProgress?.(share);
    }
    // The host has ended.
    throw new FileError("unreachable");
  },
};
