/*
 * Configures what people see when they come back to the application. Ordinary returns use the unit
 * and intervals set once, while a return by notification overrides them for a single time. A
 * listener adds a native advertisement after the interstitial of a return.
 */
import type { MyAds } from "@paperlon/ads";
import { RemoteConfigManager } from "../configuration/remote-config-manager.ts";
import { prepareFullNative } from "./full-native.ts";
import { getUnit } from "./get-unit.ts";

/** Chooses what greets whoever returns to the application, once that is enabled. */
export function prepareGreetings({ appLifecycleReactor: reactor }: MyAds): void {
  const { appOpenToInterInterval, interval } = RemoteConfigManager.adConfig;
  reactor.unit = getUnit("openResumeNormal");
  reactor.appOpenToInterInterval = appOpenToInterInterval;
  reactor.intervalResume = interval.intervalResume;
  reactor.intervalResumeByNoti = interval.intervalResumeByNoti;
  // Comes last, so that the unit and the intervals are in place before any change is heard.
  reactor.listenToAppStateChanges();
}

/** Chooses what greets whoever returns by a notification. */
export function greetAfterNotification({ appLifecycleReactor: reactor }: MyAds): void {
  const { openResumeByNoti, adUnitsConfig } = RemoteConfigManager.adConfig;
  // 2 picks the interstitial `interOtherApp`, 0 skips the greeting, and any other number picks
  // `openResumeByNoti`.
  const showInterOnResume = openResumeByNoti === 2;
  const unit = adUnitsConfig[showInterOnResume ? "interOtherApp" : "openResumeByNoti"];
  if (openResumeByNoti === 0) reactor.skipNextResumeAd = true;
  else reactor.singleUse = { unit, showInterOnResume };
}

/** Has a native advertisement follow an interstitial that greeted somebody. */
export function followGreetings(ads: MyAds): void {
  let showFollower: ReturnType<typeof prepareFullNative>;
  ads.listen(({ adKey, status }) => {
    if (adKey !== "inter_resume") return;
    // Loads while the interstitial still covers the screen, to be ready by its "dismiss".
    if (status === "shown") showFollower = prepareFullNative(ads, "nativeFullInterOtherApp");
    if (status !== "dismiss") return;
    void showFollower?.();
    showFollower = undefined;
  });
}
