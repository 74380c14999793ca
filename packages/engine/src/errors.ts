/** What callers can do about an error. */
export type PdfErrorCode =
  /** A call that makes no sense. */
  | "argument"
  /** The file needs another password. */
  | "password"
  /** The file, or a part of it, can't be made sense of. */
  | "damaged"
  /** The file is sound, but of a kind that the engine doesn't know. */
  | "unsupported";

/** `argument` says which argument is wrong, `value` what it was. */
export class PdfArgumentError extends Error {
  readonly code: PdfErrorCode;
  readonly argument: string | undefined;
  readonly value: unknown;

  constructor(
    message: string,
    details: { code?: PdfErrorCode; name?: string; value?: unknown } = {},
  ) {
    super(message);
    this.name = "PdfArgumentError";
    this.code = details.code ?? "argument";
    this.argument = details.name;
    this.value = details.value;
  }
}
