import type { AdUnitConfig, AdUnitName } from "../configuration/ads-remote-config.ts";
import { isEnable, RemoteConfigManager } from "../configuration/remote-config-manager.ts";

/** What a place for advertisements loads, unless it is turned off. */
export function getUnit(name: AdUnitName): AdUnitConfig | undefined {
  const unit = RemoteConfigManager.adConfig.adUnitsConfig[name];
  return isEnable(unit) ? unit : undefined;
}
