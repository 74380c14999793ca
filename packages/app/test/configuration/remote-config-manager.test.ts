/*
 * Loads the configuration manager afresh for each case, with a remote configuration that answers
 * from a plain object. The cases then look at which values it took over, which built-in ones it
 * kept and what it reported as a fault.
 */
import { afterEach, expect, it, vi } from "vitest";

afterEach(() => {
  vi.restoreAllMocks();
  vi.unstubAllEnvs();
});

/** Starts with a configuration, in the flavour that has advertisements or in the usual one. */
async function load(values: Record<string, unknown>, flavor = "prod") {
  // The order matters: modules are forgotten and the flavour is set before anything is imported,
  // and the spies are in place before the manager is loaded and started. Otherwise a case could
  // see the state of the one before.
  vi.resetModules();
  vi.stubEnv("MODE", flavor);
  const { remoteConfiguration } = await import("@paperlon/platform");
  vi.spyOn(remoteConfiguration, "fetchAndActivate").mockResolvedValue();
  vi.spyOn(remoteConfiguration, "get").mockImplementation((key) => values[key]);
  const reportFault = vi.spyOn(remoteConfiguration, "reportFault").mockResolvedValue();
  const manager = await import("../../src/configuration/remote-config-manager.ts");
  await manager.RemoteConfigManager.initConfig();
  // `flat` turns the arguments of all calls into one list of messages.
  return { ...manager, config: manager.RemoteConfigManager, faults: reportFault.mock.calls.flat() };
}

it("takes the built-in values for every key that isn't set", async () => {
  const { config, faults } = await load({});
  expect(config.adConfig.interval).toMatchObject({ interInterval: 30, reloadBannerInterval: 15 });
  expect(config.adConfig.adUnitsConfig.nativeFullInterTab.enable).toBe(false);
  expect(config.reloadUnit).toEqual(config.adConfig.adUnitsConfig.nativeLanguageSelect);
  expect(config.notificationContent?.newFile?.pdf).toBe("✨ You have a new PDF file!");
  expect(faults).toEqual([]);
});

it("leaves a key with a fault out, says where it is, and takes over the others", async () => {
  const { config, faults } = await load({
    ad_config: { showTopButton: false, adUnitsConfig: { bannerAll: { enable: "yes" } } },
    app_config: { screen_flow: { show_language: false, show_intro: null, intro_type: 3.7 } },
    adjust_config: [],
    notification_content: { recent: { title: "Unread" } },
  });
  // One wrong type deep inside, `enable: "yes"`, makes the whole `ad_config` fall back, so the
  // valid `showTopButton: false` next to it is lost as well. In `app_config` the null and the 3.7
  // only cost their own keys and aren't reported.
  expect(config.adConfig.showTopButton).toBe(true);
  expect(config.appConfig.screenFlow).toMatchObject({
    showLanguage: false,
    showIntro: true,
    introType: "nativeBottomNoSwipe",
  });
  expect(config.adjustConfig.appToken).toBeUndefined();
  // Taken as it came, not merged with the built-in texts: `newFile` is gone.
  expect(config.notificationContent).toEqual({ recent: { title: "Unread" } });
  expect(faults).toEqual([
    "ad_config.adUnitsConfig.bannerAll.enable is no boolean",
    "adjust_config is no object",
  ]);
});

it("reads of the units what they say of themselves", async () => {
  // `nativeHome` doesn't say whether it is enabled and counts as enabled, and its percentage of 0
  // must not be mistaken for unset. What stands in `extraKeys` shows up directly in the unit's own
  // configuration.
  const adUnitsConfig = {
    nativeHome: { id: "home", id2RequestPercentage: 0 },
    interFileBackTab: { enable: true, extraKeys: { interBack: false } },
  };
  const { config, isEnable } = await load(
    { ad_config: { reloadKey: "nativeHome", adUnitsConfig } },
    "dev",
  );
  expect(config.reloadUnit).toMatchObject({ id: "home", id2RequestPercentage: 0, enable: true });
  expect(config.interFileBackTabConfig).toMatchObject({ interBack: false, interTab: true });
  expect(isEnable(config.adConfig.adUnitsConfig.interFileBackTab)).toBe(true);
});

// Either condition is enough by itself: the switch turns advertisements off in "dev", and "prod"
// has none even with the switch on.
it.each([
  { flavor: "dev", showAllAds: false },
  { flavor: "prod", showAllAds: true },
])("has no advertisements in $flavor with showAllAds $showAllAds", async (example) => {
  const { config, isEnable } = await load(
    { ad_config: { showAllAds: example.showAllAds } },
    example.flavor,
  );
  expect(config.adConfig.showAllAds).toBe(false);
  expect(isEnable(config.adConfig.adUnitsConfig.interFileBackTab)).toBe(false);
  expect(config.reloadUnit).toBeUndefined();
});
