import { record } from "../requests.ts";

/** There is no remote configuration: the built-in one holds. */
export const remoteConfiguration = {
  async fetch(): Promise<void> {
    record("remoteConfiguration", "fetch");
  },
};
