import { useEffect, useState } from "react";
import { AnalyticLogger } from "../../analytics/analytic-logger.ts";
import { RemoteConfigManager } from "../../configuration/remote-config-manager.ts";
import { CustomAppBar } from "../../elements/custom-app-bar.tsx";
import { GlowingButton } from "../../elements/glowing-button.tsx";
import { Icon } from "../../elements/icons/icon.tsx";
import { useL10n } from "../../l10n/l10n.ts";
import { LanguageCubit } from "../../l10n/language-cubit.ts";
import { findDeviceLanguage, Languages } from "../../l10n/languages.ts";
import { appRouter } from "../../navigation/app-router.ts";
import { Advertisement } from "../../placements/advertisement.tsx";
import type { GreetingPlace } from "../../placements/advertising.ts";
import { placements } from "../../placements/placements.ts";
import { SharedPreferencesManager } from "../../preferences/shared-preferences-manager.ts";
import { registry } from "../../state/holders.ts";
import { enterApplication } from "../enter-application.ts";
import { LanguageEvent, LanguageItem } from "./language-item.tsx";
import styles from "./language-screen.module.css";

declare module "../../navigation/routes.ts" {
  interface Routes {
    /** A new user is led on from there, and others go back. */
    LanguageRoute: { isFirst: boolean };
  }
}

/** How the configuration names an advertisement so large that the way on stands above the languages. */
const hasMedia = 2;

/** Lets the user choose the language, which holds at once. */
export function LanguageScreen({ isFirst }: { isFirst: boolean }) {
  const tr = useL10n();
  const hasChosen = useHasChosen();
  useFirstViews(isFirst, hasChosen);
  const isWayOnOpen = useWayOn(isFirst);
  const isWayOnAbove = RemoteConfigManager.adConfig.adTypes.nativeLanguageType === hasMedia;
  const goOnFromAbove = () => {
    AnalyticLogger.logEventWithScreen(LanguageEvent.Select_BTN_Select);
    goOn();
  };
  return (
    <div className={styles.screen}>
      {isFirst ? (
        <header className={styles.header}>
          <h1>{tr.language}</h1>
          {isWayOnAbove && (
            <button type="button" disabled={!isWayOnOpen} onClick={goOnFromAbove}>
              <Icon name="check" size={20} />
              {tr.done}
            </button>
          )}
        </header>
      ) : (
        <CustomAppBar title={tr.language} />
      )}
      <LanguageList />
      {isFirst && !isWayOnAbove && (
        <footer className={styles.footer}>
          <GlowingButton disabled={!isWayOnOpen} onClick={goOn}>
            {tr.continuePer}
          </GlowingButton>
        </footer>
      )}
      <Advertisement place={isFirst ? choosePlace(hasChosen) : "nativeLanguageSetting"} />
    </div>
  );
}

/** Whether the configuration wants new users to see an advertisement before they go on. */
function isHeldUp(): boolean {
  const { adConfig, appConfig } = RemoteConfigManager;
  return adConfig.showAllAds && appConfig.optimizeLanguage;
}

function useWayOn(isFirst: boolean): boolean {
  const [isOpen, setOpen] = useState(() => !isFirst || !isHeldUp());
  useEffect(() => {
    if (!isOpen) void placements.show("nativeLanguage").then(() => setOpen(true));
  }, [isOpen]);
  return isOpen;
}

/** The first choice brings another one, unless the first is the one to be seen. */
function choosePlace(hasChosen: boolean): GreetingPlace {
  return hasChosen && !isHeldUp() ? "nativeLanguageSelect" : "nativeLanguage";
}

/** Whether another language was chosen here. The same once more, such as to keep it, is no choice. */
function useHasChosen(): boolean {
  const [hasChosen, setChosen] = useState(false);
  useEffect(() => {
    const languages = registry.get(LanguageCubit);
    const { language, isSystem } = languages.state;
    return languages.listen((state) => {
      if (state.language !== language || state.isSystem !== isSystem) setChosen(true);
    });
  }, []);
  return hasChosen;
}

/** The device's language stands at the top, and once more where it is looked for among the others. */
function LanguageList() {
  const tr = useL10n();
  const device = findDeviceLanguage();
  const languages = Object.values(Languages).filter((language) => language !== device);
  if (device) languages.splice(3, 0, device);
  return (
    <main className={styles.list}>
      {device && (
        <>
          <div className={styles.system}>
            <LanguageItem language={device} isSystem />
          </div>
          <h2>{tr.other}</h2>
        </>
      )}
      {languages.map((language) => (
        <LanguageItem key={language.locale} language={language} />
      ))}
    </main>
  );
}

function goOn(): void {
  // It is kept even where it is the device's own, which nobody had to choose.
  const languages = registry.get(LanguageCubit);
  languages.update({ ...languages.state });
  const { showIntro } = RemoteConfigManager.appConfig.screenFlow;
  if (showIntro && SharedPreferencesManager.isFirstUseApp) appRouter.replace("OnBoardingRoute");
  else enterApplication();
}

/** Reports that a new user has come, and the first choice. */
function useFirstViews(isFirst: boolean, hasChosen: boolean): void {
  useEffect(() => {
    if (isFirst) AnalyticLogger.logScreen(hasChosen ? "LanguageSelectScreen" : "LanguageScreen");
  }, [isFirst, hasChosen]);
}
