import { remoteConfiguration } from "@paperlon/platform";
import { F } from "../flavor.ts";
import { logger } from "../logger.ts";
import { readAdjustConfig } from "./adjust-config.ts";
import { type AdUnitConfig, readAds } from "./ads-remote-config.ts";
import { readAppConfigModel } from "./app-config-model.ts";
import { type ConfigurationKey, devDefaultValues, prodDefaultValues } from "./default-values.ts";
import type { Field } from "./fields.ts";
import { type NotificationModel, readNotificationModel } from "./notification-model.ts";

const defaultValues = F.appFlavor === "dev" ? devDefaultValues : prodDefaultValues;

let finish: () => void;

/** What whoever runs Paperlon has set up for it, or else the built-in values. */
export const RemoteConfigManager = {
  ...readAds({}, ""),
  appConfig: readAppConfigModel({}, ""),
  adjustConfig: readAdjustConfig({}, ""),

  /** Completes when the records above hold for this run. */
  configured: new Promise<void>((resolve) => {
    finish = resolve;
  }),

  /** Reads the records above, once at the start. Never fails: a record that can't be read stays. */
  async initConfig(): Promise<void> {
    try {
      await remoteConfiguration.fetchAndActivate();
    } catch (error) {
      logger.error("The configuration was not fetched", error);
      // Nobody waits for a second try: it is for the next start.
      remoteConfiguration.fetchAndActivate().catch(() => undefined);
    }
    Object.assign(RemoteConfigManager, read("ad_config", readAds));
    RemoteConfigManager.appConfig =
      read("app_config", readAppConfigModel) ?? RemoteConfigManager.appConfig;
    RemoteConfigManager.adjustConfig =
      read("adjust_config", readAdjustConfig) ?? RemoteConfigManager.adjustConfig;
    finish();
  },

  get notificationContent(): NotificationModel | undefined {
    return read("notification_content", readNotificationModel);
  },
};

/** Whether a unit's advertisements may be loaded and shown. */
export function isEnable({ enable }: AdUnitConfig): boolean {
  return enable && RemoteConfigManager.adConfig.showAllAds;
}

function read<T>(key: ConfigurationKey, field: Field<T>): T | undefined {
  try {
    return field(remoteConfiguration.get(key) ?? defaultValues[key], key);
  } catch (error) {
    logger.error("A part of the configuration can't be read", error);
    remoteConfiguration.reportFault((error as Error).message).catch(() => undefined);
    return undefined;
  }
}
