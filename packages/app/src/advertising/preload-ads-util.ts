import { AdController, type AdOptions, type MyAds } from "@paperlon/ads";
import type { AdsRemoteConfig } from "../configuration/ads-remote-config.ts";
import { isEnable, RemoteConfigManager } from "../configuration/remote-config-manager.ts";
import { Global } from "../global.ts";
import type { AdDisplayType, GreetingAds, GreetingPlace } from "../placements/advertising.ts";
import { ValueCubit } from "../state/value-cubit.ts";

const displayTypes: readonly AdDisplayType[] = [
  "hidden",
  "noMedia",
  "hasMedia",
  "fullScreen",
  "noMediaRight",
];

/** The advertisements on the screens that greet a new user. They are loaded before these open. */
export class PreloadAdsUtil implements GreetingAds {
  readonly #ads: MyAds;
  readonly #controllers = new Map<GreetingPlace, AdController>();
  readonly adNotifier = new ValueCubit(false);
  /** Stands on the language screen until the first advertisement of the run is over. */
  #reloadAd: AdController | undefined;

  constructor(ads: MyAds) {
    this.#ads = ads;
  }

  /** What belongs to a place, if anything does. */
  getController(place: GreetingPlace): AdController | undefined {
    const isEarly = place === "nativeLanguage" && !this.adNotifier.state;
    return (isEarly ? this.#reloadAd : undefined) ?? this.#controllers.get(place);
  }

  getDisplay(place: GreetingPlace): AdDisplayType | undefined {
    return this.#controllers.has(place) ? readDisplay(place) : undefined;
  }

  async preloadAdsLanguage(): Promise<void> {
    if (!RemoteConfigManager.adConfig.preloadAdsLanguage) return;
    if (this.#controllers.has("nativeLanguage")) return;
    const { reloadUnit } = RemoteConfigManager;
    if (reloadUnit && Global.isFullAds && !this.#reloadAd) {
      this.#reloadAd = this.#create(reloadUnit, "reloadAd", readDisplay("nativeLanguage"));
      void this.#reloadAd?.load();
    }
    this.#make("nativeLanguage");
    this.#make("nativeLanguageSelect");
    await this.#controllers.get("nativeLanguage")?.load();
  }

  preloadAdsIntro(): void {
    const { preloadAdsIntro, showIntro2FullFull, showIntro2FullNormal } =
      RemoteConfigManager.adConfig;
    const { showIntro } = RemoteConfigManager.appConfig.screenFlow;
    if (!preloadAdsIntro || !showIntro || this.#controllers.has("nativeIntro1")) return;
    this.#make("nativeIntro1");
    const first = this.#controllers.get("nativeIntro1");
    // The next call tries again.
    first?.listen((status) => {
      if (status === "loadFailed") this.#controllers.delete("nativeIntro1");
    });
    void first?.load();

    const isFullScreenAllowed = Global.isFullAds ? showIntro2FullFull : showIntro2FullNormal;
    if (readDisplay("nativeIntro2") !== "fullScreen" || isFullScreenAllowed) {
      this.#make("nativeIntro2");
    }
    if (Global.isFullAds) this.#make("nativeIntro3");
  }

  preloadAd(place: GreetingPlace): void {
    void this.#controllers.get(place)?.load();
  }

  disposeNativeIntro(): void {
    for (const place of ["nativeIntro1", "nativeIntro2", "nativeIntro3"] as const) {
      this.#controllers.get(place)?.dispose();
    }
  }

  #make(place: GreetingPlace): void {
    const unit = RemoteConfigManager.adConfig.adUnitsConfig[place];
    const controller = this.#create(unit, place, readDisplay(place));
    if (controller) this.#controllers.set(place, controller);
  }

  #create(
    unit: AdsRemoteConfig["adUnitsConfig"][GreetingPlace],
    adKey: string,
    display: AdDisplayType,
  ): AdController | undefined {
    if (!isEnable(unit) || display === "hidden") return undefined;
    const options: AdOptions = { type: "native", unit, adKey, factoryId: chooseFactory(display) };
    return new AdController(this.#ads, options);
  }
}

function readDisplay(place: GreetingPlace): AdDisplayType {
  return displayTypes[RemoteConfigManager.adConfig.adTypes[`${place}Type`]] ?? "noMedia";
}

function chooseFactory(display: Exclude<AdDisplayType, "hidden">): string {
  if (display === "noMedia") return "smallNativeAd";
  if (display === "noMediaRight") return "smallRightNativeAd";
  if (display === "fullScreen") return "fullNativeAd";
  const hasTopButton = Global.isFullAds && RemoteConfigManager.adConfig.showTopButton;
  return hasTopButton ? "topExtraNativeAd" : "bottomNormalNativeAd";
}
