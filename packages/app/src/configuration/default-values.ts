import { adUnitNames } from "./ads-remote-config.ts";

/**
 * What holds where nobody has set up a configuration, or has left one of these four keys out of it. A
 * configuration is one JSON object with the same keys, each with all of its values.
 */
const values = {
  ad_config: {
    showAllAds: true,
    showTopButton: true,
    nativeFullDisplayMode: 1,
    showIntro2FullNormal: false,
    preloadAdsLanguage: true,
    preloadAdsIntro: true,
    showIntro2FullFull: true,
    adOpenAllowAllFile: false,
    showBorderAds: false,
    openResumeByNoti: 2,
    interval: {
      intervalResume: 0,
      intervalResumeByNoti: 0,
      interInterval: 30,
      reloadBannerInterval: 15,
    },
    adTypes: {
      nativeIntro1Type: 2,
      nativeIntro2Type: 3,
      nativeIntro3Type: 2,
      nativeLanguageSelectType: 2,
      nativeLanguageType: 2,
    },
    /** The unit that is loaded first, and shown until another one is there. */
    reloadKey: "nativeLanguageSelect",
    /** The ids stand for those that an advertising network gives. */
    adUnitsConfig: {
      bannerAll: { id: "banner-1" },
      bannerViewFile: { id: "banner-2" },
      openResumeSplash: { id: "open-1" },
      openResumeSplashSecond: { id: "open-2" },
      openResumeNormal: { id: "open-3" },
      openResumeByNoti: { id: "open-4" },
      interIntro: { id: "inter-1" },
      interFileBackTab: { id: "inter-2" },
      interOtherApp: { id: "inter-3" },
      interSuccessfully: { id: "inter-4" },
      interUninstall: { id: "inter-5" },
      interSplashFromUninstall: { id: "inter-6" },
      interDefaultPermission: { id: "inter-7" },
      nativeFullInterTab: { id: "native-1", enable: false },
      nativeFullInterBack: { id: "native-2", enable: false },
      nativeFullInterViewFile: { id: "native-3", enable: false },
      nativeFullInterOtherApp: { id: "native-4", enable: false },
      nativeFullInterSuccess: { id: "native-5", enable: false },
      nativeFullInterUninstall: { id: "native-6" },
      nativeFullInterSplashFromUninstall: { id: "native-7" },
      nativeFullInterDefaultPermission: { id: "native-8", enable: false },
      nativeLanguage: { id: "native-9" },
      nativeLanguageSelect: { id: "native-10" },
      nativeIntro1: { id: "native-11" },
      nativeIntro2: { id: "native-12" },
      nativeIntro3: { id: "native-13" },
      nativeUninstall: { id: "native-14" },
      nativeExit: { id: "native-15" },
      nativeAll: { id: "native-16" },
    },
  },
  app_config: {
    screen_flow: { show_language: true, show_intro: true, type_default_permission: 1 },
    is_force_update: true,
    enable_re_render: true,
    url_policy: "/policy",
  },
  /** The tokens stand for those of an account at an attribution service. */
  adjust_config: {
    fullAdsOption: { useNull: true, useEmpty: true, useUnAttributed: true, maxFull: false },
    apiToken: "api-token",
    appToken: "app-token",
    eventToken: "event-token",
    event80Token: "event-80-token",
  },
  notification_content: {
    new_file: {
      pdf: "✨ You have a new PDF file!",
      word: "✨ You have a new Word document!",
      excel: "✨ You have a new Excel spreadsheet!",
      ppt: "✨ You have a new PowerPoint presentation!",
      photo: "✨ You have a new photo!",
    },
    recent: {
      title: "⚠️ Unread Document Detected",
      message: "Don't forget to finish your document! Tap to resume reading.",
    },
    kill_app: {
      title: "⚠️ Unfinished File Alert!",
      message: "You have a file that needs your attention.",
    },
  },
};

export type ConfigurationKey = keyof typeof values;

type Values = Readonly<Record<ConfigurationKey, unknown>>;

export const prodDefaultValues: Values = values;

/** The development flavour has test advertisements everywhere: all units of a kind share one id. */
export const devDefaultValues: Values = {
  ...values,
  ad_config: {
    ...values.ad_config,
    adUnitsConfig: Object.fromEntries(
      adUnitNames.map((name) => [name, { id: `test-${/^[a-z]+/.exec(name)}` }]),
    ),
  },
};
