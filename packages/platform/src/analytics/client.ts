import { record } from "../recorded-calls.ts";

/** Nothing leaves this machine: events and screen views are only recorded. */
export const analytics = {
  logEvent(name: string): void {
    record("analytics", "logEvent", name);
  },

  logScreenView(name: string): void {
    record("analytics", "logScreenView", name);
  },
};
