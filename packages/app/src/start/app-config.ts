import { DefaultAppChecker, settings } from "@paperlon/platform";
import { AdjustUtil } from "../analytics/adjust-util.ts";
import { RemoteConfigManager } from "../configuration/remote-config-manager.ts";
import { StoragePermissionCubit } from "../documents/permission/storage-permission-cubit.ts";
import { Global } from "../global.ts";
import { TabCubit } from "../home/lists/tab-cubits.ts";
import { LocalizationsCubit } from "../l10n/l10n.ts";
import { resolveLocale } from "../l10n/locales.ts";
import { logger } from "../logger.ts";
import { BottomTabCubit } from "../navigation/bottom-tab-cubit.ts";
import { AdVisibilityCubit } from "../placements/ad-visibility-cubit.ts";
import { placements } from "../placements/placements.ts";
import { registry } from "../state/holders.ts";

export const AppConfig = {
  /** Completes when the services of others have answered. The first view is there meanwhile. */
  services: Promise.resolve(),

  /** Prepares everything that the first view needs. Nothing that fails here stops the start. */
  async init(): Promise<void> {
    tolerate(placements.initialize());
    // The search for documents begins with it, and goes on meanwhile.
    void registry.get(StoragePermissionCubit).check();
    const configured = RemoteConfigManager.initConfig();
    await tolerate(settings.load());
    configureDependencies();
    AppConfig.services = configured.then(() => tolerate(startAttribution()));
    await tolerate(loadMessages());
  },
};

/** What the application needs from its first moment on. Everything else is made when it is used. */
function configureDependencies(): void {
  registry.get(AdVisibilityCubit);
  registry.get(BottomTabCubit);
  registry.get(TabCubit);
}

function startAttribution(): Promise<void> {
  return AdjustUtil.initialize((isFullAds) => {
    Global.isFullAds = isFullAds;
    if (!isFullAds) DefaultAppChecker.setFullAds(isFullAds);
  });
}

async function loadMessages(): Promise<void> {
  const name = resolveLocale(navigator.languages);
  await registry.get(LocalizationsCubit).load(name);
  DefaultAppChecker.updateLocale(name.slice(0, 2));
}

/** Waits for a step. When it fails, the defaults hold. */
async function tolerate(step: Promise<void>): Promise<void> {
  try {
    await step;
  } catch (error) {
    logger.error("A step of the start failed", error);
  }
}
