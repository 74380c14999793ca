/*
 * Sets advertising up in two stages, so that slow work happens before the user sees any of it.
 * `prepare` waits for the configuration and looks for a consent form. The function it returns asks
 * for consent and only then lets `connect` copy the settings to the shared `ads` and attach its
 * listeners. The object that comes out is how pages reach all of this: it sends each placement to
 * the splash, the greeting or the interstitials.
 */
import { systemClock, watchPhone } from "@paperlon/ads";
import { AdjustUtil } from "../analytics/adjust-util.ts";
import { RemoteConfigManager } from "../configuration/remote-config-manager.ts";
import { Global } from "../global.ts";
import { logger } from "../logger.ts";
import type { Advertising } from "../placements/advertising.ts";
import type { Opening } from "../placements/placements.ts";
import { ads, BannerAllUtil, BannerViewFileUtil, greeting } from "./ads.ts";
import { prepareConsent } from "./consent-util.ts";
import { askBeforeExit } from "./exit-dialog.tsx";
import { showInterstitial } from "./interstitials.ts";
import { testConsent } from "./network/test-consent.ts";
import { isTold } from "./network/test-network.ts";
import { followGreetings, greetAfterNotification, prepareGreetings } from "./resume-ads.ts";
import { showSplashAd } from "./splash-ad.ts";
import { AdvertisementView } from "./views/advertisement-view.tsx";

/** Prepares advertisements before the user sees any of it, if there are to be any. */
export async function prepare(): Promise<Opening | undefined> {
  await RemoteConfigManager.configured;
  if (!RemoteConfigManager.adConfig.showAllAds) return undefined;
  const askForConsent = await prepareConsent(testConsent, systemClock);
  return async () => {
    await askForConsent();
    return connect();
  };
}

function connect(): Advertising {
  const { interval, interToAppOpenInterval } = RemoteConfigManager.adConfig;
  // Has to be settled before the object below is built, because `askBeforeExit` is chosen there
  // once and doesn't follow later changes.
  if (isTold("full")) Global.isFullAds = true;
  watchPhone(ads);
  ads.interInterval = interval.interInterval;
  ads.interToAppOpenInterval = interToAppOpenInterval;
  prepareGreetings(ads);
  followGreetings(ads);
  ads.listen(({ status, type, adKey = "", error = "", valueMicros, currencyCode }) => {
    // A key without counts yet is logged as 0 of 0.
    const { impression = 0, request = 0 } = ads.showRates.get(adKey) ?? {};
    logger.debug(`${type} ${adKey} ${status} ${error} (${impression} of ${request} seen)`);
    if (status === "paid") AdjustUtil.trackPaid(valueMicros, currencyCode);
  });

  return {
    View: AdvertisementView,
    show(placement, events) {
      // The splash asks first. While it still waits, nobody who returns is greeted.
      ads.appLifecycleReactor.resumeAdsEnabled = true;
      // The language advertisements start to load before the splash does, so they use the time it
      // takes. Its end calls `preloadAdsIntro`, which also releases whoever waits in `holdUp`.
      if (placement === "splash") {
        greeting.preloadAdsLanguage();
        return showSplashAd(ads, () => greeting.preloadAdsIntro());
      }
      // This one shows nothing itself. It only delays the caller until the first advertisement is
      // over or the wait runs out.
      if (placement === "nativeLanguage") return greeting.holdUp();
      if (placement === "nativeIntro2") return greeting.showFull(placement);
      return showInterstitial(ads, placement, events);
    },
    prepare: (place) => (place === "bannerAll" ? BannerAllUtil : BannerViewFileUtil).preloadAd(),
    askBeforeExit: Global.isFullAds ? askBeforeExit : undefined,
    greetAfterNotification: () => greetAfterNotification(ads),
    skipNextGreeting() {
      ads.appLifecycleReactor.skipNextResumeAd = true;
    },
  };
}
