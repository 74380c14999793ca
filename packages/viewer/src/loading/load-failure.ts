/** Why a document is not shown, in words for the reader. */
export interface PdfDocumentLoadFailedDetails {
  /** A short title. */
  readonly error: string;
  readonly description: string;
}

const corrupted: PdfDocumentLoadFailedDetails = {
  error: "Format Error",
  description: "This document cannot be opened because it is corrupted or not a PDF.",
};

const notFound: PdfDocumentLoadFailedDetails = {
  error: "File Not Found",
  description: "The document cannot be opened because the provided path or link is invalid.",
};

const unknown: PdfDocumentLoadFailedDetails = {
  error: "Error",
  description: "There was an error opening this document.",
};

const noPassword: PdfDocumentLoadFailedDetails = {
  error: "Empty Password Error",
  description:
    "The provided `password` property is empty so unable to load the encrypted document.",
};

const wrongPassword: PdfDocumentLoadFailedDetails = {
  error: "Invalid Password Error",
  description:
    "The provided `password` property is invalid so unable to load the encrypted document.",
};

/** The engine's messages about files that it cannot make sense of. */
const corruptionMessages = [
  "Invalid cross reference table",
  "Invalid radix-10 number",
  "Index out of range",
  "Not in inclusive range",
];

/** How the file store names a file that is not there or may not be read. */
const unreachableCodes: unknown[] = ["missing", "denied"];

export function describeFailure(failure: unknown, password: string): PdfDocumentLoadFailedDetails {
  const message = failure instanceof Error ? failure.message : String(failure);
  if (corruptionMessages.some((text) => message.includes(text))) return corrupted;
  if (message.includes("Cannot open an encrypted document.")) {
    return password ? wrongPassword : noPassword;
  }
  const code = failure instanceof Error && "code" in failure ? failure.code : undefined;
  return unreachableCodes.includes(code) ? notFound : unknown;
}
