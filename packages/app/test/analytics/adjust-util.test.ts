/*
 * Checks what is passed on from and to the attribution service: the decision on full
 * advertisements, and the money an advertisement earned. The platform's settings and callbacks are
 * replaced by spies, which are restored after each test, and reports are read from the list of
 * recorded calls.
 */
import { attribution, recordedCalls, settings } from "@paperlon/platform";
import { afterEach, expect, it, vi } from "vitest";
import { AdjustUtil } from "../../src/analytics/adjust-util.ts";
import { RemoteConfigManager } from "../../src/configuration/remote-config-manager.ts";

afterEach(() => vi.restoreAllMocks());

it("keeps the one decision on full advertisements for later starts", async () => {
  // The map plays the stored settings, so the second initialize finds what the first one has kept.
  const kept = new Map<string, unknown>();
  vi.spyOn(settings, "get").mockImplementation((key) => kept.get(key));
  vi.spyOn(settings, "set").mockImplementation(async (key, value) => void kept.set(key, value));
  const onFullAds = vi.spyOn(attribution, "onFullAds");
  const heard = vi.fn();
  await AdjustUtil.initialize(heard);
  expect(heard).not.toHaveBeenCalled();
  onFullAds.mock.calls[0][0](false);

  await AdjustUtil.initialize(heard);
  // One false comes from the service and one from the settings, without asking the service again.
  // A kept false must therefore not be taken for a missing value.
  expect(heard.mock.calls).toEqual([[false], [false]]);
  expect(onFullAds).toHaveBeenCalledOnce();
});

// 2,500,000 millionths are 2.5, and trackEvent gets 80 percent of that, which is 2. Without a
// currency nothing is reported.
it.each([
  [2_500_000, "EUR", "token", { trackAdRevenue: 2.5, trackImpressionEvent: 2.5, trackEvent: 2 }],
  [2_500_000, "EUR", "", { trackAdRevenue: 2.5, trackImpressionEvent: 2.5 }],
  [2_500_000, undefined, "token", {}],
])("reports %d millionths of %s with the token %j", (value, currency, event80Token, expected) => {
  const { adjustConfig } = RemoteConfigManager;
  vi.spyOn(RemoteConfigManager, "adjustConfig", "get").mockReturnValue({
    ...adjustConfig,
    event80Token,
  });
  // The list is shared and imported, so it is emptied in place to leave out earlier calls.
  recordedCalls.length = 0;
  AdjustUtil.trackPaid(value, currency);
  const reported = recordedCalls.map(({ call, details }) => [
    call,
    (details.at(-1) as { value: number }).value,
  ]);
  expect(Object.fromEntries(reported)).toEqual(expected);
});
