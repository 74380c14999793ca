import { record } from "../recorded-calls.ts";

/** A version of the application that people can change to. */
export interface AppUpdate {
  readonly version: string;
  /** The one that they have. */
  readonly installed: string;
  /** Theirs is older than the oldest that is still served. */
  readonly isUrgent: boolean;
}

/** Where phones get applications from. Paperlon is in no such place, so there never is a newer one. */
export const appStore = {
  async findUpdate(): Promise<AppUpdate | undefined> {
    record("appStore", "findUpdate");
    return undefined;
  },

  /** Opens the application's own page there. */
  openPage(): void {
    record("appStore", "openPage");
  },
};
