/*
 * Sets up the one MyAds that the places below share, with its network, clock and full-screen page.
 * It has to be created before them, as each takes it in its constructor.
 */
import { MyAds, openFullScreenPage, systemClock } from "@paperlon/ads";
import { Global } from "../global.ts";
import { L10n } from "../l10n/l10n.ts";
import { appRouter } from "../navigation/app-router.ts";
import { CachedAdUtil } from "./cached-ad-util.ts";
import { getUnit } from "./get-unit.ts";
import { testNetwork } from "./network/test-network.ts";
import { PreloadAdsUtil } from "./preload-ads-util.ts";

/** The advertisements of this run. */
export const ads = new MyAds({
  network: testNetwork,
  clock: systemClock,
  // The texts are read at each opening, so they are those that L10n gives at that moment.
  openPage() {
    const { adIsLoading: loading, close } = L10n.tr;
    const page = openFullScreenPage({ loading, close });
    // The router gets the promise of the closing, and the page is returned without waiting for it.
    void appRouter.cover(page.closed);
    return page;
  },
});

export const BannerAllUtil = new CachedAdUtil(ads, {
  type: "banner",
  adKey: "banner_all",
  getUnit: () => getUnit("bannerAll"),
});

export const BannerViewFileUtil = new CachedAdUtil(ads, {
  type: "banner",
  adKey: "banner_view_file",
  // Asked anew at each call, and without a unit while isFullAds is off.
  getUnit: () => (Global.isFullAds ? getUnit("bannerViewFile") : undefined),
});

export const NativeAllUtil = new CachedAdUtil(ads, {
  type: "native",
  factoryId: "homeNativeAd",
  getUnit: () => getUnit("nativeAll"),
  isLasting: true,
});

export const greeting = new PreloadAdsUtil(ads);
