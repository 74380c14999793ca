import { AdController, type MyAds, showFullNativeAd } from "@paperlon/ads";
import type { AdUnitName } from "../configuration/ads-remote-config.ts";
import { Global } from "../global.ts";
import { getUnit } from "./get-unit.ts";

/**
 * Loads a native advertisement that follows another one. What is returned shows it and completes once
 * it is closed.
 */
export function prepareFullNative(ads: MyAds, name: AdUnitName, adKey?: string) {
  const unit = Global.isFullAds && getUnit(name);
  if (!unit) return undefined;
  const controller = new AdController(ads, {
    type: "native",
    unit,
    adKey,
    factoryId: "fullNativeAd",
  });
  void controller.load();
  return () => showFullNativeAd(ads, controller);
}
