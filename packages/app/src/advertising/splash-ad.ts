/*
 * Chooses the first advertisement of a run, shows it and then its native follower. The returned
 * promise and `onEnd` mark two different moments: the first settles when the advertisement
 * appears, the second comes after the follower has closed. With nothing to show, both happen right
 * away.
 */
import type { MyAds } from "@paperlon/ads";
import type { AdUnitName } from "../configuration/ads-remote-config.ts";
import { RemoteConfigManager } from "../configuration/remote-config-manager.ts";
import { Global } from "../global.ts";
import { SharedPreferencesManager } from "../preferences/shared-preferences-manager.ts";
import { prepareFullNative } from "./full-native.ts";
import { getUnit } from "./get-unit.ts";

/**
 * Shows the first advertisement of a run. Completes as soon as it covers the screen, so that the first
 * screen is there when it closes. `onEnd` hears when it is over, or that there is none.
 */
export function showSplashAd(ads: MyAds, onEnd: () => void): Promise<void> {
  // Chosen before `setFirstToSplash` is called, since the choice reads `isFirstToSplash`.
  const { unit: name, follower, isInterstitial } = chooseSplashAd();
  if (!Global.sharedFile) void SharedPreferencesManager.setFirstToSplash();
  const unit = getUnit(name);
  return new Promise((resolve) => {
    let showFollower: ReturnType<typeof prepareFullNative>;
    // Starts loading the follower before the caller goes on, so `show` finds it ready to call.
    const onAdShowed = () => {
      showFollower = prepareFullNative(ads, follower, "native_full_splash");
      resolve();
    };
    const show = async () => {
      if (!unit) return;
      if (isInterstitial) await ads.showInterstitialAd(unit, { onAdShowed });
      else await ads.showSplashAd(unit, onAdShowed);
      await showFollower?.();
    };
    // Resolves for the case that nothing ever covered the screen. After `onAdShowed` the second
    // `resolve` has no effect.
    void show().finally(() => {
      resolve();
      onEnd();
    });
  });
}

function chooseSplashAd(): { unit: AdUnitName; follower: AdUnitName; isInterstitial: boolean } {
  // A shared file outranks both the configured switch and the first run, and always gets an
  // interstitial.
  if (Global.sharedFile) {
    return { unit: "interOtherApp", follower: "nativeFullInterOtherApp", isInterstitial: true };
  }
  const isInterstitial = RemoteConfigManager.adConfig.switchOpenSplashInterSplash;
  if (SharedPreferencesManager.isFirstToSplash) {
    const unit = isInterstitial ? "interSplash" : "openResumeSplash";
    return { unit, follower: "nativeFullSplash", isInterstitial };
  }
  const unit = isInterstitial ? "interSplashSecond" : "openResumeSplashSecond";
  return { unit, follower: "nativeFullSplashSecond", isInterstitial };
}
