import { DefaultAppChecker, settings } from "@paperlon/platform";
import { AdjustUtil } from "../analytics/adjust-util.ts";
import { RemoteConfigManager } from "../configuration/remote-config-manager.ts";
import { followDocuments } from "../documents/permission/follow-documents.ts";
import { StoragePermissionCubit } from "../documents/permission/storage-permission-cubit.ts";
import { showToast } from "../elements/toast.tsx";
import { Global } from "../global.ts";
import { TabCubit } from "../home/lists/tab-cubits.ts";
import { L10n, LocalizationsCubit } from "../l10n/l10n.ts";
import { LanguageCubit, type LanguageState } from "../l10n/language-cubit.ts";
import { logger } from "../logger.ts";
import { BottomTabCubit } from "../navigation/bottom-tab-cubit.ts";
import { AdVisibilityCubit } from "../placements/ad-visibility-cubit.ts";
import { SharedPreferencesManager } from "../preferences/shared-preferences-manager.ts";
import { registry } from "../state/holders.ts";

export const AppConfig = {
  /** Completes when the services of others have answered. The first view is there meanwhile. */
  services: Promise.resolve() as Promise<unknown>,
  /** Completes when it is known whether the documents can be read. */
  access: Promise.resolve() as Promise<unknown>,

  /** Prepares everything that the first view needs. Nothing that fails here stops the start. */
  async init(): Promise<void> {
    // The search for documents begins with it, and goes on meanwhile.
    AppConfig.access = registry.get(StoragePermissionCubit).check();
    const configured = RemoteConfigManager.initConfig();
    recogniseUser(await tolerate(settings.load()));
    configureDependencies();
    AppConfig.services = configured.then(() => tolerate(startAttribution()));
    await tolerate(loadMessages());
    followDocuments();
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

/** Nobody is greeted who was here before there was a greeting, or whose settings can't be read. */
function recogniseUser(areSettingsRead: boolean): void {
  if (!SharedPreferencesManager.isFirstUseApp) return;
  if (SharedPreferencesManager.hasTraces || !areSettingsRead)
    void tolerate(SharedPreferencesManager.setFirstUseApp());
}

/** From now on the texts follow the language that the user chooses. */
async function loadMessages(): Promise<void> {
  const languages = registry.get(LanguageCubit);
  languages.listen((state) => {
    speak(state).catch(() => showToast(L10n.tr.notRunning));
  });
  await speak(languages.state);
}

function speak({ language }: LanguageState): Promise<void> {
  DefaultAppChecker.updateLocale(language.languageCode);
  return registry.get(LocalizationsCubit).load(language.locale);
}

/** Waits for a step. When it fails, which gives false, the defaults hold. */
async function tolerate(step: Promise<void>): Promise<boolean> {
  try {
    await step;
    return true;
  } catch (error) {
    logger.error("A step of the start failed", error);
    return false;
  }
}
