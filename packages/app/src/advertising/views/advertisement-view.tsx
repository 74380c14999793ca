/*
 * Maps a place in a page to the component that fills it, and passes on the pool or unit that the
 * component needs.
 */
import { Global } from "../../global.ts";
import type { AdPlace } from "../../placements/advertising.ts";
import { BannerAllUtil, BannerViewFileUtil } from "../ads.ts";
import { CachedBannerAd, CustomBanner } from "./banners.tsx";
import { CommonNativeAd, GreetingAd, NativeAllAd } from "./natives.tsx";

/** What stands at a place in a page. */
export function AdvertisementView({ place }: { place: AdPlace }) {
  switch (place) {
    case "bannerAll":
      return <CachedBannerAd pool={BannerAllUtil} />;
    case "bannerViewFile":
      return <CachedBannerAd pool={BannerViewFileUtil} />;
    case "bannerAssistant":
      // Uses the unit of `bannerAll` but not its pool, so it doesn't take part in the cycle.
      return <CustomBanner unit="bannerAll" />;
    case "nativeTabMores":
      return Global.isFullAds ? <CommonNativeAd unit={place} /> : null;
    case "nativeExit":
    case "nativeUninstall":
      return <CommonNativeAd unit={place} />;
    case "nativeLanguageSetting":
    case "nativeSuccessfully":
    case "nativePdfToolList":
      return <NativeAllAd place={place} />;
    default:
      // Places without a case of their own end up here, including any added to `AdPlace` later.
      return <GreetingAd place={place} />;
  }
}
