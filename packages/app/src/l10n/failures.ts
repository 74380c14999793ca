import { L10n } from "./l10n.ts";

/** Why a document can't be opened, by the code of the failure: a heading and a sentence. */
const messages = {
  damaged: { title: "formatError", text: "formatErrorText" },
  missing: { title: "fileNotFound", text: "fileNotFoundText" },
  denied: { title: "cannotOpen", text: "noPermission" },
  full: { title: "cannotOpen", text: "noSpace" },
  unreachable: { title: "cannotOpen", text: "notRunning" },
  unknown: { title: "cannotOpen", text: "cannotOpenText" },
  unreadable: { title: "formatError", text: "unreadableText" },
  slow: { title: "cannotOpen", text: "slowText" },
  unavailable: { title: "cannotOpen", text: "officeUnavailable" },
} as const;

export function explainFailure(code: keyof typeof messages): { title: string; text: string } {
  const { title, text } = messages[code];
  return { title: L10n.tr[title], text: L10n.tr[text] };
}

/** The same for what was thrown. */
export function explainError(error: unknown): { title: string; text: string } {
  const code = codeOf(error);
  return explainFailure(code in messages ? (code as keyof typeof messages) : "unknown");
}

const outages = ["denied", "full", "unreachable"];

/** Says what is wrong with the phone, where that is why something failed, and not a document. */
export function explainOutage(error: unknown): string | undefined {
  return outages.includes(codeOf(error)) ? explainError(error).text : undefined;
}

/** What callers recognise an error by, if it has such a code. */
export function codeOf(error: unknown): string {
  return error instanceof Error && "code" in error ? `${error.code}` : "";
}
