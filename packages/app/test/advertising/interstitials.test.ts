/*
 * Checks how many full-screen pages a placement shows for a given configuration, and that its
 * promise completes after the last one is closed. Each case builds its configuration from the
 * development defaults, puts it into the freshly loaded manager, and then closes the pages one by
 * one. The modules under test are imported inside the test, after the mode was set, and only their
 * types at the top.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { makeAds } from "../../../../tools/testing/ads.ts";
import type { showInterstitial } from "../../src/advertising/interstitials.ts";
import type { AdUnitName } from "../../src/configuration/ads-remote-config.ts";

// Modules keep state, such as Global.isFullAds and the configuration, so each case needs new
// copies. The mode is set before they are imported.
beforeEach(() => {
  vi.resetModules();
  vi.stubEnv("MODE", "dev");
});

afterEach(() => vi.unstubAllEnvs());

interface Case {
  placement: Parameters<typeof showInterstitial>[1];
  isFullAds?: boolean;
  off?: AdUnitName;
  config?: Record<string, boolean>;
  /** What the user sees one after the other. */
  pages: number;
}

const cases: Case[] = [
  { placement: "interViewFile", pages: 1 },
  { placement: "interViewFile", isFullAds: true, pages: 2 },
  { placement: "interViewFile", isFullAds: true, off: "nativeFullInterViewFile", pages: 1 },
  { placement: "interViewFile", off: "interFileBackTab", pages: 0 },
  { placement: "interViewFile", config: { interViewFile: false }, pages: 0 },
  { placement: "interBack", pages: 0 },
  { placement: "interBack", isFullAds: true, pages: 2 },
  { placement: "interSuccessfully", pages: 1 },
  { placement: "interIntro", isFullAds: true, pages: 1 },
];

test.each(cases)("$placement with $isFullAds $off $config has $pages pages", async (example) => {
  const { RemoteConfigManager } = await import("../../src/configuration/remote-config-manager.ts");
  const { Global } = await import("../../src/global.ts");
  const { showInterstitial } = await import("../../src/advertising/interstitials.ts");
  const { devDefaultValues } = await import("../../src/configuration/default-values.ts");
  const { readAds } = await import("../../src/configuration/ads-remote-config.ts");
  const { placement, isFullAds = false, off, config, pages: count } = example;
  // A copy, since the lines below write into it and the defaults should stay as they are.
  const values = structuredClone(devDefaultValues.ad_config) as {
    adUnitsConfig: Record<string, object>;
  };
  if (off) values.adUnitsConfig[off] = { enable: false };
  // This comes after the unit was switched off and spreads what is there, so a case that turns off
  // interFileBackTab keeps that and merely gains the extra keys.
  values.adUnitsConfig.interFileBackTab = {
    ...values.adUnitsConfig.interFileBackTab,
    extraKeys: config,
  };
  Object.assign(RemoteConfigManager, readAds(values, ""));
  Global.isFullAds = isFullAds;

  const { ads, clock, pages } = makeAds();
  const onEnd = vi.fn();
  void showInterstitial(ads, placement).then(onEnd);
  // With two pages, the second may open only once the first is closed, and the end must not come
  // in between. With none, the loop is skipped and the end is expected at once.
  for (let seen = 0; seen < count; seen++) {
    await clock.pass(0);
    expect(onEnd).not.toHaveBeenCalled();
    expect(pages.filter(({ isOpen }) => isOpen)).toHaveLength(1);
    pages[seen].close();
  }
  await clock.pass(0);
  expect(onEnd).toHaveBeenCalledOnce();
  expect(pages).toHaveLength(count);
});
