import { request } from "../session/request.ts";
import type { Configuration } from "./messages.ts";

let active: Configuration["values"] = {};

/** Settings that whoever runs the host can give to the application. Mostly there are none. */
export const remoteConfiguration = {
  /** Has them read anew. Fails when they can't be: then those hold that were read last. */
  async fetchAndActivate(): Promise<void> {
    const answer = await request("GET", "/configuration");
    if (answer.status === 204) return;
    const { values, isFresh }: Configuration = await answer.json();
    active = values;
    if (!isFresh) throw new Error("The configuration was not read");
  },

  /** What is set for a key, if anything is. */
  get(key: string): unknown {
    return active[key];
  },

  /** Tells whoever runs the host what is wrong with them. */
  async reportFault(fault: string): Promise<void> {
    await request("POST", "/configuration/faults", { body: fault });
  },
};
