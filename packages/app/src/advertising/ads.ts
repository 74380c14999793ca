import { type AdOptions, MyAds, openFullScreenPage, systemClock } from "@paperlon/ads";
import type { AdUnitName } from "../configuration/ads-remote-config.ts";
import { isEnable, RemoteConfigManager } from "../configuration/remote-config-manager.ts";
import { Global } from "../global.ts";
import { L10n } from "../l10n/l10n.ts";
import { appRouter } from "../navigation/app-router.ts";
import { CachedAdUtil } from "./cached-ad-util.ts";
import { testNetwork } from "./network/test-network.ts";
import { PreloadAdsUtil } from "./preload-ads-util.ts";

/** The advertisements of this run. */
export const ads = new MyAds({
  network: testNetwork,
  clock: systemClock,
  openPage() {
    const { adIsLoading: loading, close } = L10n.tr;
    const page = openFullScreenPage({ loading, close });
    void appRouter.cover(page.closed);
    return page;
  },
});

/** What a unit loads, unless it is turned off. */
export function getUnit(name: AdUnitName): AdOptions["unit"] | undefined {
  const unit = RemoteConfigManager.adConfig.adUnitsConfig[name];
  return isEnable(unit) ? unit : undefined;
}

export const BannerAllUtil = new CachedAdUtil(ads, {
  type: "banner",
  adKey: "banner_all",
  getUnit: () => getUnit("bannerAll"),
});

export const BannerViewFileUtil = new CachedAdUtil(ads, {
  type: "banner",
  adKey: "banner_view_file",
  getUnit: () => (Global.isFullAds ? getUnit("bannerViewFile") : undefined),
});

export const NativeAllUtil = new CachedAdUtil(ads, {
  type: "native",
  factoryId: "homeNativeAd",
  getUnit: () => getUnit("nativeAll"),
  isLasting: true,
});

export const greeting = new PreloadAdsUtil(ads);
