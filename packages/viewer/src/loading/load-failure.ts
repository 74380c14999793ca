/** Why a document is not shown. */
export interface PdfDocumentLoadFailedDetails {
  /** "denied" stands for a file that may not be read, "unreachable" for a phone that doesn't answer. */
  readonly code: "password" | "damaged" | "missing" | "denied" | "unreachable" | "unknown";
  /** A short title. */
  readonly error: string;
  readonly description: string;
}

const corrupted: PdfDocumentLoadFailedDetails = {
  code: "damaged",
  error: "Format Error",
  description: "This document cannot be opened because it is corrupted or not a PDF.",
};

const notFound: PdfDocumentLoadFailedDetails = {
  code: "missing",
  error: "File Not Found",
  description: "The document cannot be opened because the provided path or link is invalid.",
};

const unknown: PdfDocumentLoadFailedDetails = {
  code: "unknown",
  error: "Error",
  description: "There was an error opening this document.",
};

const noPassword: PdfDocumentLoadFailedDetails = {
  code: "password",
  error: "Empty Password Error",
  description:
    "The provided `password` property is empty so unable to load the encrypted document.",
};

const wrongPassword: PdfDocumentLoadFailedDetails = {
  code: "password",
  error: "Invalid Password Error",
  description:
    "The provided `password` property is invalid so unable to load the encrypted document.",
};

/** Tells failures of the engine and of the file store apart by their codes. */
export function describeFailure(failure: unknown, password: string): PdfDocumentLoadFailedDetails {
  const code = failure instanceof Error && "code" in failure ? failure.code : undefined;
  switch (code) {
    case "password":
      return password ? wrongPassword : noPassword;
    case "damaged":
      return corrupted;
    case "missing":
      return notFound;
    case "denied":
    case "unreachable":
      return { ...unknown, code };
    default:
      return unknown;
  }
}
