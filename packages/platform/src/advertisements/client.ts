import { record } from "../requests.ts";

/** This phone has no advertisements: whatever is asked for is over at once. */
export const advertisements = {
  async initialize(): Promise<void> {
    record("advertisements", "initialize");
  },

  /** Completes when the advertisement is closed, or when there was none. */
  async showInterstitial(placement: string): Promise<void> {
    record("advertisements", "showInterstitial", placement);
  },

  async preloadBanner(unit: string): Promise<void> {
    record("advertisements", "preloadBanner", unit);
  },

  /** To be called before the user leaves for a system screen: nothing greets them on return. */
  skipNextResume(): void {
    record("advertisements", "skipNextResume");
  },

  enableOnResume(isEnabled: boolean): void {
    record("advertisements", "enableOnResume", isEnabled);
  },
};
