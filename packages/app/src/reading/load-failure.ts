import type { PdfDocumentLoadFailedDetails } from "@paperlon/viewer";
import { L10n } from "../l10n/l10n.ts";

/** The viewer says in English why it shows nothing; here are title and text in the user's language. */
export function localizeFailure({
  code,
  error,
  description,
}: PdfDocumentLoadFailedDetails): [string, string] {
  const { tr } = L10n;
  switch (code) {
    case "damaged":
      return [tr.formatError, tr.formatErrorText];
    case "missing":
      return [tr.fileNotFound, tr.fileNotFoundText];
    case "unknown":
      return [tr.cannotOpen, tr.cannotOpenText];
    default:
      return [error, description];
  }
}
