import { AdController, type MyAds, showFullNativeAd } from "@paperlon/ads";
import type { AdUnitName } from "../configuration/ads-remote-config.ts";
import { isEnable, RemoteConfigManager } from "../configuration/remote-config-manager.ts";
import { Global } from "../global.ts";

/**
 * Loads a native advertisement that follows another one. What is returned shows it and completes once
 * it is closed.
 */
export function prepareFullNative(ads: MyAds, name: AdUnitName, adKey?: string) {
  const unit = RemoteConfigManager.adConfig.adUnitsConfig[name];
  if (!Global.isFullAds || !isEnable(unit)) return undefined;
  const controller = new AdController(ads, {
    type: "native",
    unit,
    adKey,
    factoryId: "fullNativeAd",
  });
  void controller.load();
  return () => showFullNativeAd(ads, controller);
}
