import { record } from "../requests.ts";

export interface AttributionOptions {
  environment: "sandbox" | "production";
  /** Hears whether the application is to show all advertisements. */
  onFullAds: (isFullAds: boolean) => void;
}

/** Nobody is attributed here, so no answer ever comes. */
export const attribution = {
  async initialize({ environment }: AttributionOptions): Promise<void> {
    record("attribution", "initialize", environment);
  },
};
