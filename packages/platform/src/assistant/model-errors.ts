import { AssistantError } from "./messages.ts";

/** Thrown where text and answer need more room than the model has. Less text may do. */
export class TooLongError extends AssistantError {}

/** Thrown where the model has written far more than any answer to the text needs. */
export class EndlessError extends AssistantError {}

/** Thrown where the same question may get an answer later. */
export class PassingError extends AssistantError {}

/** Thrown where the service has too much to do, or is still starting. */
export class BusyError extends PassingError {
  /** How long it wants to be left alone, in seconds. */
  readonly pause: number;

  constructor(message: string, pause: number) {
    super("unavailable", message);
    this.pause = pause;
  }
}
