/**
 * Why there is no result:
 * - "notConnected": nobody has connected a service.
 * - "moved": the texts would go elsewhere than the user was told.
 * - "noText": the pages have none, as those of a scan.
 * - "unavailable": the service doesn't answer, or not now.
 * - "refused": it doesn't accept the key, the model or the address that it was connected with.
 * - "unusable": what it answered is no result.
 */
export type AssistantFailure =
  "notConnected" | "moved" | "noText" | "unavailable" | "refused" | "unusable";

export class AssistantError extends Error {
  override readonly name = "AssistantError";
  readonly code: AssistantFailure;

  constructor(code: AssistantFailure, message = `The assistant gave no result: ${code}`) {
    super(message);
    this.code = code;
  }
}

/** What the page knows of the service. */
export interface AssistantConnection {
  /** Where the texts go. */
  readonly address: string;
}

export interface AssistantRequest {
  /** Where the user was told that the texts go. */
  readonly address: string;
  readonly action: "SUMMARIZE" | "TRANSLATE";
  /** The code of a language from the host's list. */
  readonly language: string;
  /** The tone of a summary. */
  readonly summaryType: string;
  /** The text of each page. */
  readonly pages: readonly string[];
}

/** A line of the host's answer to a request. The last one has the result or the failure. */
export interface AssistantAnswer {
  /** How much is done, from 0 to 1. */
  readonly share?: number;
  readonly data?: unknown;
  readonly failure?: AssistantFailure;
}

/** Where the host lists the languages that it can have texts translated into. */
export const languagesAddress = "/app/v2/pdf-summary/language";
