import { attribution } from "@paperlon/platform";
import { RemoteConfigManager } from "../configuration/remote-config-manager.ts";
import { F } from "../flavor.ts";
import { SharedPreferencesManager } from "../preferences/shared-preferences-manager.ts";

/** What the attribution service is told, and what it decides. */
export const AdjustUtil = {
  /**
   * Starts the service, once the configuration is there. `onFullAds` hears whether all advertisements
   * are to be shown: at once where that was decided before, since it holds for good.
   */
  async initialize(onFullAds: (isFullAds: boolean) => void): Promise<void> {
    const decided = SharedPreferencesManager.isFullAds;
    if (decided !== undefined) onFullAds(decided);
    else {
      attribution.onFullAds((isFullAds) => {
        void SharedPreferencesManager.setFullAds(isFullAds);
        onFullAds(isFullAds);
      });
    }
    const { appToken, apiToken, eventToken, fullAdsOption } = RemoteConfigManager.adjustConfig;
    await attribution.initSdk({
      environment: F.appFlavor === "dev" ? "sandbox" : "production",
      appToken,
      apiToken,
      impressionEventToken: eventToken,
      fullAdsOption,
    });
  },

  /** Reports what an advertisement has paid, in millionths of the currency, if it says so. */
  trackPaid(valueMicros?: number, currencyCode?: string): void {
    if (valueMicros === undefined || !currencyCode) return;
    const value = valueMicros / 1_000_000;
    attribution.trackAdRevenue({ value, currencyCode });
    attribution.trackImpressionEvent({ value, currencyCode });
    const { event80Token } = RemoteConfigManager.adjustConfig;
    if (event80Token) attribution.trackEvent(event80Token, { value: value * 0.8, currencyCode });
  },
};
