import { AdController, type AdOptions, type MyAds, showFullNativeAd, within } from "@paperlon/ads";
import type { AdUnitConfig } from "../configuration/ads-remote-config.ts";
import { isEnable, RemoteConfigManager } from "../configuration/remote-config-manager.ts";
import { Global } from "../global.ts";
import type { GreetingPlace } from "../placements/advertising.ts";
import { SharedPreferencesManager } from "../preferences/shared-preferences-manager.ts";
import { ValueCubit } from "../state/value-cubit.ts";

/** How much room an advertisement has, and how it lays out its parts. */
const displayTypes = ["hidden", "noMedia", "hasMedia", "fullScreen", "noMediaRight"] as const;

type AdDisplayType = (typeof displayTypes)[number];

/** How long the languages wait for the end of the first advertisement, in milliseconds. */
const patience = 5_000;

/** The advertisements on the screens that greet a new user. They are loaded before these open. */
export class PreloadAdsUtil {
  /** Whether the first advertisement of this run is over. */
  readonly adNotifier = new ValueCubit(false);
  readonly #ads: MyAds;
  readonly #controllers = new Map<GreetingPlace, AdController>();
  /** Stands on the language screen until then. */
  #reloadAd: AdController | undefined;

  constructor(ads: MyAds) {
    this.#ads = ads;
  }

  /** What belongs to a place in a page, if anything does. */
  getController(place: GreetingPlace): AdController | undefined {
    if (readDisplay(place) === "fullScreen") return undefined;
    const isEarly = place === "nativeLanguage" && !this.adNotifier.state;
    return (isEarly ? this.#reloadAd : undefined) ?? this.#controllers.get(place);
  }

  /** Covers the screen with one that is too large for its page. */
  async showFull(place: GreetingPlace): Promise<void> {
    const controller = this.#controllers.get(place);
    if (!controller || readDisplay(place) !== "fullScreen") return;
    this.#controllers.delete(place);
    await showFullNativeAd(this.#ads, controller);
  }

  /** Completes a moment after the first advertisement of this run is over, or after some seconds. */
  async holdUp(): Promise<void> {
    const { clock } = this.#ads;
    const isOver = new Promise<void>((resolve) => {
      if (this.adNotifier.state) resolve();
      this.adNotifier.listen(() => resolve());
    });
    await within(clock, patience, isOver).catch(() => undefined);
    const { timeEnableLanguage } = RemoteConfigManager.adConfig;
    await new Promise<void>((resolve) => clock.after(timeEnableLanguage, resolve));
  }

  /** Prepares the language screen of a new user. */
  preloadAdsLanguage(): void {
    const { adConfig, appConfig, reloadUnit } = RemoteConfigManager;
    if (!SharedPreferencesManager.isFirstUseApp || !appConfig.screenFlow.showLanguage) return;
    if (!adConfig.preloadAdsLanguage) return;
    if (reloadUnit && Global.isFullAds) {
      this.#reloadAd = this.#create(reloadUnit, "reloadAd", readDisplay("nativeLanguage"));
      void this.#reloadAd?.load();
    }
    void this.#make("nativeLanguage")?.load();
    this.#make("nativeLanguageSelect");
  }

  /** Prepares the introduction, once the first advertisement of this run is over. */
  preloadAdsIntro(): void {
    this.adNotifier.update(true);
    const { preloadAdsIntro, showIntro2FullFull, showIntro2FullNormal } =
      RemoteConfigManager.adConfig;
    const { showIntro } = RemoteConfigManager.appConfig.screenFlow;
    if (!SharedPreferencesManager.isFirstUseApp || !preloadAdsIntro || !showIntro) return;
    void this.#make("nativeIntro1")?.load();
    const isFullScreenAllowed = Global.isFullAds ? showIntro2FullFull : showIntro2FullNormal;
    if (readDisplay("nativeIntro2") !== "fullScreen" || isFullScreenAllowed) {
      void this.#make("nativeIntro2")?.load();
    }
    if (Global.isFullAds) this.#make("nativeIntro3");
  }

  /** Ends one whose place is gone. */
  disposeController(controller: AdController): void {
    for (const [place, each] of this.#controllers) {
      if (each === controller) this.#controllers.delete(place);
    }
    controller.dispose();
  }

  #make(place: GreetingPlace): AdController | undefined {
    const unit = RemoteConfigManager.adConfig.adUnitsConfig[place];
    const controller = this.#create(unit, place, readDisplay(place));
    if (controller) this.#controllers.set(place, controller);
    return controller;
  }

  #create(unit: AdUnitConfig, adKey: string, display: AdDisplayType): AdController | undefined {
    if (!isEnable(unit) || display === "hidden") return undefined;
    const options: AdOptions = { type: "native", unit, adKey, factoryId: chooseFactory(display) };
    return new AdController(this.#ads, options);
  }
}

export function readDisplay(place: GreetingPlace): AdDisplayType {
  return displayTypes[RemoteConfigManager.adConfig.adTypes[`${place}Type`]] ?? "noMedia";
}

function chooseFactory(display: Exclude<AdDisplayType, "hidden">): string {
  if (display === "noMedia") return "smallNativeAd";
  if (display === "noMediaRight") return "smallRightNativeAd";
  if (display === "fullScreen") return "fullNativeAd";
  const hasTopButton = Global.isFullAds && RemoteConfigManager.adConfig.showTopButton;
  return hasTopButton ? "topExtraNativeAd" : "bottomNormalNativeAd";
}
