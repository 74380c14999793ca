/*
 * Checks how advertisements are lent, given back and replaced, with a pool that keeps them and a
 * cycle that changes banners on a screen. Loading and time are played by makeAds, whose clock
 * moves when a test passes seconds; passing 0 lets a load that is under way finish. What was
 * loaded is collected in one list, so its length tells whether another load has happened.
 */
import { expect, test } from "vitest";
import { makeAds, type TestAd, unit } from "../../../../tools/testing/ads.ts";
import { BannerCycle } from "../../src/advertising/banner-cycle.ts";
import { CachedAdUtil } from "../../src/advertising/cached-ad-util.ts";

test.each([
  { name: "was never seen", again: true },
  { name: "was seen", status: "impression" as const, again: false },
  { name: "was seen, where it lasts", status: "impression" as const, isLasting: true, again: true },
  { name: "has failed", status: "loadFailed" as const, isLasting: true, again: false },
])("the next screen gets one that $name: $again", async ({ status, isLasting = false, again }) => {
  const { ads, clock, loaded } = makeAds();
  const pool = new CachedAdUtil(ads, { type: "native", getUnit: () => unit("a"), isLasting });
  const controller = pool.getController()!;
  await clock.pass(0);
  if (status) loaded[0].report({ status });
  // It is given back twice on purpose: the second time must not put the same controller into the
  // pool again, or two screens could be lent one advertisement.
  pool.disposeController(controller);
  pool.disposeController(controller);
  expect(pool.getController() === controller).toBe(again);
  expect(loaded[0].isDisposed).toBe(!again);
  // It is lent once.
  expect(pool.getController()).not.toBe(controller);
});

test("has one ready, and another one where that failed", async () => {
  const answers: Parameters<typeof makeAds>[0] = { a: "fails" };
  const { ads, clock, loaded } = makeAds(answers);
  const pool = new CachedAdUtil(ads, { type: "banner", getUnit: () => unit("a") });
  pool.preloadAd();
  await clock.pass(0);
  delete answers.a;
  // The second call must not start another load, so one entry is expected below. The failed
  // attempt left none in the list.
  pool.preloadAd();
  pool.preloadAd();
  await clock.pass(0);
  expect(loaded).toHaveLength(1);
  expect(pool.getController()!.ad).toBe(loaded[0]);
});

/** Shows banners for 15 seconds each. */
async function showBanners(interval = 15) {
  const phone = makeAds();
  const pool = new CachedAdUtil(phone.ads, { type: "banner", getUnit: () => unit("a") });
  const cycle = new BannerCycle(pool, phone.clock, interval);
  const see = async () => {
    await phone.clock.pass(0);
    // The banner has to report that it was seen, since a pool treats seen and unseen ones
    // differently when they come back.
    (cycle.current.state!.ad as TestAd).report({ status: "impression" });
  };
  await see();
  return { ...phone, pool, cycle, see };
}

// With 15 seconds the next banner loads at 10 and appears at 15, so it has 5 seconds to arrive.
// Infinity makes both comparisons in the loop false throughout: an interval of 0 must neither load
// nor swap.
test.each([
  { interval: 15, loads: 10, swaps: 15 },
  { interval: 3, loads: 1, swaps: 6 },
  { interval: 0, loads: Number.POSITIVE_INFINITY, swaps: Number.POSITIVE_INFINITY },
])("with $interval seconds for each, the next banner loads after $loads", async (example) => {
  const { cycle, clock, loaded } = await showBanners(example.interval);
  const first = cycle.current.state;
  for (let second = 1; second <= 16; second++) {
    await clock.pass(1);
    expect(loaded.length > 1).toBe(second >= example.loads);
    expect(cycle.current.state !== first).toBe(second >= example.swaps);
  }
});

test("no time passes for a banner that is hidden", async () => {
  const { cycle, clock, loaded } = await showBanners();
  await clock.pass(6);
  cycle.hide("page", true);
  cycle.hide("background", true);
  await clock.pass(60);
  // The page is still hidden for its other reason, so the next 60 seconds don't count either.
  // Visible time is 6 + 3.9 = 9.9 seconds before the last step, and the load is due at 10.
  cycle.hide("background", false);
  await clock.pass(60);
  cycle.hide("page", false);
  await clock.pass(3.9);
  expect(loaded).toHaveLength(1);
  await clock.pass(0.1);
  expect(loaded).toHaveLength(2);
});

test("a screen that closes while banners change gives both back, and loads no more", async () => {
  const { cycle, clock, loaded, pool } = await showBanners();
  // After 12 seconds the second banner has loaded, at 10, but isn't shown before 15. On closing,
  // the first one, which was seen, is disposed of, while the unseen one waits in the pool for the
  // next screen.
  await clock.pass(12);
  cycle.dispose();
  await clock.pass(100);
  expect(loaded.map(({ isDisposed }) => isDisposed)).toEqual([true, false]);
  expect(pool.getController()!.ad).toBe(loaded[1]);
});
