import type { PdfDocumentLoadFailedDetails } from "@paperlon/viewer";
import { L10n } from "../l10n/l10n.ts";
import { en } from "../l10n/locales/en.ts";

/** The viewer says in English why it shows nothing; here are its texts in the user's language. */
export function localizeFailure(failure: PdfDocumentLoadFailedDetails): [string, string] {
  return [localize(failure.error), localize(failure.description)];
}

function localize(text: string): string {
  const [key] = Object.entries(en).find(([, english]) => english === text) ?? [];
  return key ? String(L10n.tr[key as keyof typeof en]) : text;
}
