import { record } from "../recorded-calls.ts";

/** Messages from a server. None arrive here. */
export const push = {
  async register(): Promise<void> {
    record("push", "register");
  },
};
