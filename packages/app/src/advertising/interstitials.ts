/*
 * Looks up what a placement may show, shows the interstitial and, after it, a native advertisement
 * where one is named. The table holds the fixed rules, while the remote configuration and
 * `Global.isFullAds` decide at each call whether they apply. A place that is turned off completes
 * at once, so callers can await it in any case.
 */
import type { MyAds } from "@paperlon/ads";
import type { AdUnitName } from "../configuration/ads-remote-config.ts";
import { RemoteConfigManager } from "../configuration/remote-config-manager.ts";
import { Global } from "../global.ts";
import type { GreetingPlace, Placement, PlacementEvents } from "../placements/advertising.ts";
import { prepareFullNative } from "./full-native.ts";
import { getUnit } from "./get-unit.ts";

/**
 * For example, `interBack` loads the unit `interFileBackTab`. It needs that unit enabled,
 * `Global.isFullAds` set and the `interBack` flag on, and is followed by `nativeFullInterBack`.
 */
interface Place {
  readonly unit: AdUnitName;
  /** The native advertisement that follows the interstitial. */
  readonly follower?: AdUnitName;
  /** Allows the place among those that share a unit. */
  readonly flag?: keyof typeof RemoteConfigManager.interFileBackTabConfig;
  /** Whether only phones that show all advertisements have it. */
  readonly isExtra?: boolean;
  /** Whether it may come soon after another one. */
  readonly forceShow?: boolean;
}

/**
 * The type leaves out the splash and the greeting places, which are handled elsewhere, and demands
 * an entry for every other placement.
 */
const places: Record<Exclude<Placement, "splash" | GreetingPlace>, Place> = {
  interSplashFromUninstall: {
    unit: "interSplashFromUninstall",
    follower: "nativeFullInterSplashFromUninstall",
    isExtra: true,
  },
  interIntro: { unit: "interIntro", isExtra: true, forceShow: true },
  interViewFile: {
    unit: "interFileBackTab",
    follower: "nativeFullInterViewFile",
    flag: "interViewFile",
  },
  interBack: {
    unit: "interFileBackTab",
    follower: "nativeFullInterBack",
    flag: "interBack",
    isExtra: true,
  },
  interBackFile: {
    unit: "interFileBackTab",
    follower: "nativeFullInterBack",
    flag: "interTab",
    isExtra: true,
  },
  interTab: {
    unit: "interFileBackTab",
    follower: "nativeFullInterTab",
    flag: "interTab",
    isExtra: true,
  },
  interTabMores: { unit: "interTabMores", follower: "nativeFullInterTabMores", isExtra: true },
  interSuccessfully: { unit: "interSuccessfully", follower: "nativeFullInterSuccess" },
  interTranslate: { unit: "interTranslate" },
  interSummary: { unit: "interSummary" },
  interUninstall: {
    unit: "interUninstall",
    follower: "nativeFullInterUninstall",
    isExtra: true,
    forceShow: true,
  },
};

/** Shows what belongs to a place, and completes when the user can go on. */
export async function showInterstitial(
  ads: MyAds,
  placement: keyof typeof places,
  { onShowed, onClick }: PlacementEvents = {},
): Promise<void> {
  const { unit: name, follower, flag, isExtra, forceShow }: Place = places[placement];
  const unit = getUnit(name);
  if (!unit || (isExtra && !Global.isFullAds)) return;
  // Four places share one unit, so turning off the unit stops them together, and the flag stops a
  // place on its own.
  if (flag && !RemoteConfigManager.interFileBackTabConfig[flag]) return;

  let showFollower: ReturnType<typeof prepareFullNative>;
  const wasShown = await ads.showInterstitialAd(unit, {
    forceShow,
    // The follower starts to load only now. It gets the time that the interstitial covers the
    // screen, and nothing is requested for an interstitial that never appears.
    onAdShowed() {
      if (follower) showFollower = prepareFullNative(ads, follower);
      onShowed?.();
    },
    onAdClicked: onClick,
  });
  // There is nothing to call when the place names no follower or `prepareFullNative` found its
  // unit turned off.
  if (wasShown) await showFollower?.();
}
