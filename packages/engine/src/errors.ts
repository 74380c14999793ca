/** An error that callers recognise by its message; `name` says which argument, `value` what it was. */
export class PdfArgumentError extends Error {
  readonly argument: string | undefined;
  readonly value: unknown;

  constructor(message: string, details: { name?: string; value?: unknown } = {}) {
    super(message);
    this.name = "PdfArgumentError";
    this.argument = details.name;
    this.value = details.value;
  }
}
