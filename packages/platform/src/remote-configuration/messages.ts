/** What the host knows of the remote configuration. */
export interface Configuration {
  readonly values: Readonly<Record<string, unknown>>;
  /** False when it could not be read now: these are the values that were read last, if any were. */
  readonly isFresh: boolean;
}
