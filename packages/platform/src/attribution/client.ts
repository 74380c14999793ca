import { record } from "../recorded-calls.ts";

export interface AttributionOptions {
  readonly environment: "sandbox" | "production";
  readonly appToken: string | undefined;
  readonly apiToken: string | undefined;
  readonly impressionEventToken: string | undefined;
  readonly fullAdsOption: Readonly<Record<string, boolean>>;
}

export interface Revenue {
  readonly value: number;
  readonly currencyCode: string;
}

/** Where users come from, and what advertisements earn. Nothing leaves this machine: it is only recorded. */
export const attribution = {
  async initSdk(options: AttributionOptions): Promise<void> {
    record("attribution", "initSdk", options);
  },

  /** Hears whether the application is to show all advertisements. Nobody decides that here. */
  onFullAds(_listener: (isFullAds: boolean) => void): void {
    record("attribution", "onFullAds");
  },

  trackAdRevenue(revenue: Revenue): void {
    record("attribution", "trackAdRevenue", revenue);
  },

  trackImpressionEvent(revenue: Revenue): void {
    record("attribution", "trackImpressionEvent", revenue);
  },

  trackEvent(eventToken: string, revenue: Revenue): void {
    record("attribution", "trackEvent", eventToken, revenue);
  },
};
