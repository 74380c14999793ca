/**
 * Why a document isn't shown: it has a password, nobody can read it, it takes too long, what turns it
 * into a PDF can't be fetched, there is no room for that or for the PDF, or it doesn't work on this
 * machine.
 */
export type OfficeFailure = "password" | "unreadable" | "slow" | "unavailable" | "full" | "failed";

export class OfficeError extends Error {
  override readonly name = "OfficeError";
  readonly code: OfficeFailure;

  constructor(code: OfficeFailure, options?: ErrorOptions) {
    super(`The document is not shown: ${code}`, options);
    this.code = code;
  }
}

/** A line of the host's answer to a document. The last one has the PDF's path or the failure. */
export interface OfficeAnswer {
  /** How much of LibreOffice is there, from 0 to 1, while it is fetched. */
  readonly fetched?: number | undefined;
  readonly path?: string;
  readonly failure?: OfficeFailure;
}

/** What LibreOffice's process is told before the bytes of a document. */
export interface DocumentHeader {
  /** The document's extension without its dot, in lower case. */
  readonly kind: string;
  readonly size: number;
}

/** What it says before the bytes of a PDF, and once when it is ready. */
export interface PdfHeader {
  /** 0 for a document that LibreOffice refuses. */
  readonly size: number;
  /** What LibreOffice complained of. */
  readonly complaints: string;
}
