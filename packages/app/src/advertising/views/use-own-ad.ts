/*
 * Creates and loads an AdController in an effect and disposes of it when the view goes or an
 * argument changes.
 */
import { AdController, type AdType } from "@paperlon/ads";
import { useEffect, useState } from "react";
import type { AdUnitName } from "../../configuration/ads-remote-config.ts";
import { ads } from "../ads.ts";
import { getUnit } from "../get-unit.ts";

/** An advertisement that lives as long as the view. */
export function useOwnAd(type: AdType, name: AdUnitName, factoryId?: string) {
  // Undefined during the first render, and for as long as getUnit gives no unit, so callers must
  // cope without a controller.
  const [controller, setController] = useState<AdController>();
  useEffect(() => {
    const unit = getUnit(name);
    if (!unit) return;
    const own = new AdController(ads, { type, unit, factoryId });
    void own.load();
    setController(own);
    return () => own.dispose();
  }, [type, name, factoryId]);
  return controller;
}
