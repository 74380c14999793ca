import { L10n } from "./l10n.ts";

/** Why a document can't be opened, by the code of the failure: a heading and a sentence. */
const messages = {
  damaged: { title: "formatError", text: "formatErrorText" },
  missing: { title: "fileNotFound", text: "fileNotFoundText" },
  unknown: { title: "cannotOpen", text: "cannotOpenText" },
} as const;

export function explainFailure(code: keyof typeof messages): { title: string; text: string } {
  const { title, text } = messages[code];
  return { title: L10n.tr[title], text: L10n.tr[text] };
}
