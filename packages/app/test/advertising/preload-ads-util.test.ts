/*
 * Checks how long the greeting holds up the language page, by ending an advertisement at a set
 * time on a test clock and looking just before and at the expected opening.
 */
import { expect, test, vi } from "vitest";
import { makeAds } from "../../../../tools/testing/ads.ts";
import { PreloadAdsUtil } from "../../src/advertising/preload-ads-util.ts";
import { readAds } from "../../src/configuration/ads-remote-config.ts";
import { RemoteConfigManager } from "../../src/configuration/remote-config-manager.ts";

// The delay of 2 seconds follows the end: 3 + 2 = 5. An advertisement of 60 seconds isn't waited
// for to its end, and the page opens at 7.
test.each([
  { end: 0, opening: 2 },
  { end: 3, opening: 5 },
  { end: 60, opening: 7 },
])("after $end seconds of advertisement the languages open at $opening", async (example) => {
  Object.assign(RemoteConfigManager, readAds({ timeEnableLanguage: 2_000 }, ""));
  const { ads, clock } = makeAds();
  const greeting = new PreloadAdsUtil(ads);
  const onOpen = vi.fn();
  clock.after(example.end * 1_000, () => greeting.adNotifier.update(true));
  void greeting.holdUp().then(onOpen);
  await clock.pass(example.opening - 0.1);
  expect(onOpen).not.toHaveBeenCalled();
  await clock.pass(0.1);
  expect(onOpen).toHaveBeenCalled();
});
