import { record } from "../recorded-calls.ts";

/** Errors that nobody has dealt with. They stay on this machine, too. */
export const crashReports = {
  recordError(error: unknown): void {
    record("crashReports", "recordError", error instanceof Error ? error.stack : String(error));
  },
};
