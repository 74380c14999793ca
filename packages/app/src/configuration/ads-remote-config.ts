import { F } from "../flavor.ts";
import {
  bool,
  expectObject,
  type Field,
  integer,
  optional,
  real,
  record,
  text,
  type Value,
} from "./fields.ts";

/** Which advertisements there are: the configuration's "ad_config". */
export type AdsRemoteConfig = Value<typeof readAdsRemoteConfig>;
/** One place for advertisements, and what a network knows it by. */
export type AdUnitConfig = Value<typeof readAdUnitConfig>;
export type AdUnitName = (typeof adUnitNames)[number];

/** Each begins with its kind. */
export const adUnitNames = [
  "bannerAll",
  "bannerViewFile",
  "openResumeSplash",
  "openResumeSplashSecond",
  "openResumeNormal",
  "openResumeByNoti",
  "interSplash",
  "interSplashSecond",
  "interIntro",
  "interFileBackTab",
  "interTabMores",
  "interOtherApp",
  "interSuccessfully",
  "interTranslate",
  "interSummary",
  "interUninstall",
  "interSplashFromUninstall",
  "interDefaultPermission",
  "nativeFullSplash",
  "nativeFullSplashSecond",
  "nativeFullInterTab",
  "nativeFullInterTabMores",
  "nativeFullInterBack",
  "nativeFullInterViewFile",
  "nativeFullInterOtherApp",
  "nativeFullInterSuccess",
  "nativeFullInterUninstall",
  "nativeFullInterSplashFromUninstall",
  "nativeFullInterDefaultPermission",
  "nativeLanguage",
  "nativeLanguageSelect",
  "nativeIntro1",
  "nativeIntro2",
  "nativeIntro3",
  "nativeUninstall",
  "nativeTabMores",
  "nativeExit",
  "nativeAll",
] as const;

const flags: Field<Readonly<Record<string, boolean>>> = (json, place) => {
  const entries = Object.entries(expectObject(json, place));
  return Object.fromEntries(entries.map(([key, flag]) => [key, bool(true)(flag, place)]));
};

const readAdUnitConfig = record({
  id: text(""),
  /** Another id, or none. */
  id2: text(""),
  enable: bool(true),
  /** On how many loads of a hundred the second id is tried first. */
  id2RequestPercentage: real(100),
  extraKeys: optional(flags),
});

/** In seconds. */
const interval = record({
  /** Between one that covers the screen and the next. */
  interInterval: integer(15),
  reloadBannerInterval: integer(15),
  /** Between one that greets whoever returns and the next. */
  intervalResume: integer(0),
  intervalResumeByNoti: integer(0),
});

/** How the places of the first use lay theirs out. */
const adTypes = record({
  nativeIntro1Type: integer(2),
  nativeIntro2Type: integer(3),
  nativeIntro3Type: integer(2),
  nativeLanguageSelectType: integer(2),
  nativeLanguageType: integer(2),
});

const readAdsRemoteConfig = record({
  adUnitsConfig: record(
    Object.fromEntries(adUnitNames.map((name) => [name, readAdUnitConfig])) as Record<
      AdUnitName,
      typeof readAdUnitConfig
    >,
  ),
  /** Without it no place has any. */
  showAllAds: bool(true),
  showTopButton: bool(true),
  nativeFullDisplayMode: integer(1),
  showIntro2FullNormal: bool(false),
  preloadAdsLanguage: bool(true),
  preloadAdsIntro: bool(true),
  showIntro2FullFull: bool(true),
  adOpenAllowAllFile: bool(false),
  showBorderAds: bool(false),
  /** What greets whoever returns by a notification: 0 nothing, 2 an interstitial, else an app-open ad. */
  openResumeByNoti: integer(2),
  interval,
  adTypes,
  switchOpenSplashInterSplash: bool(false),
  timeEnableLanguage: integer(2),
  interToAppOpenInterval: integer(15),
  appOpenToInterInterval: integer(15),
});

/** Where the native advertisements of the unit "nativeAll" are shown: its extra keys. */
const readNativeAllConfig = record({
  nativeLanguageSetting: bool(true),
  nativeSuccessfully: bool(true),
  nativePdfToolList: bool(true),
  nativeAISummary: bool(true),
  nativeAITranslate: bool(true),
});

/** Where the unit "interFileBackTab" is shown: its extra keys. */
const readInterFileBackTabConfig = record({
  interViewFile: bool(true),
  interBack: bool(true),
  interTab: bool(true),
});

/** Reads "ad_config", with what some of its units say of themselves. */
export function readAds(json: unknown, place: string) {
  const config = readAdsRemoteConfig(json, place);
  const adConfig = { ...config, showAllAds: F.hasAdvertisements && config.showAllAds };
  const { nativeAll, interFileBackTab } = adConfig.adUnitsConfig;
  return {
    adConfig,
    reloadUnit: readReloadUnit(expectObject(json, place), place),
    nativeAllConfig: readNativeAllConfig(nativeAll.extraKeys, place),
    interFileBackTabConfig: readInterFileBackTabConfig(interFileBackTab.extraKeys, place),
  };
}

/** The unit that "reloadKey" names, also one that the application has no place for. */
function readReloadUnit(config: Record<string, unknown>, place: string): AdUnitConfig | undefined {
  const units = expectObject(config.adUnitsConfig ?? {}, place);
  const key = String(config.reloadKey);
  return Object.hasOwn(units, key) ? optional(readAdUnitConfig)(units[key], place) : undefined;
}
