/*
 * Drives AdController against the network and the clock of makeAds, moving time on by hand. The
 * table checks which ids a load tries, which statuses it reports and what it leaves behind. The
 * other tests check that an advertisement which outlives its controller is disposed, and that
 * loads and impressions are counted under the key of their place.
 */
import { expect, test } from "vitest";
import { type Answers, makeAds, unit } from "../../../tools/testing/ads.ts";
import { AdController } from "../src/ad-controller.ts";
import type { AdStatus, AdType } from "../src/ad-network.ts";

interface Case {
  name: string;
  type?: AdType;
  ids: [string, string?];
  answers?: Answers;
  isOffline?: boolean;
  statuses: AdStatus[];
  /** What is there in the end. */
  ad?: string;
  error?: string;
}

const cases: Case[] = [
  { name: "the second id first", ids: ["a", "b"], statuses: ["loading", "loaded"], ad: "b" },
  {
    name: "the other id where one fails",
    ids: ["a", "b"],
    answers: { b: "fails" },
    statuses: ["loading", "loading", "loaded"],
    ad: "a",
  },
  {
    name: "the other id where one is silent",
    ids: ["a", "b"],
    answers: { b: "silent" },
    statuses: ["loading", "loading", "loaded"],
    ad: "a",
  },
  {
    name: "one failure for both ids",
    type: "banner",
    ids: ["a", "b"],
    answers: { a: "fails", b: "fails" },
    statuses: ["loading", "loading", "loadFailed"],
    error: "No fill",
  },
  { name: "a failure without ids", ids: [""], statuses: ["loadFailed"], error: "Id is empty" },
  {
    name: "a failure without a connection",
    ids: ["a"],
    isOffline: true,
    statuses: ["loadFailed"],
    error: "No connection",
  },
];

test.each(cases)("a load gives $name", async (example) => {
  const { type = "native", ids, answers, isOffline = false, statuses, ad, error } = example;
  const { ads, clock, loaded } = makeAds(answers);
  ads.hasInternet = !isOffline;
  const controller = new AdController(ads, { type, unit: unit(...ids) });
  const seen: AdStatus[] = [];
  let failure: unknown;
  ads.listen((event) => {
    seen.push(event.status);
    // The last event decides. Only loadFailed brings an error, so a load that ends well leaves
    // undefined here.
    failure = event.error;
  });
  // Whoever asks again gets the same.
  const loads = [controller.load(), controller.load()];
  // Long enough for two ids at ten seconds each: a silent b is given up at 10, and a is asked only
  // then.
  await clock.pass(20);
  await Promise.all(loads);
  expect(seen).toEqual(statuses);
  expect(loaded.map(({ unitId }) => unitId)).toEqual(ad ? [ad] : []);
  expect((failure as Error | undefined)?.message).toBe(error);
});

// An answer in time finds the controller disposed when the request goes on. One after the ten
// seconds is handed to the late callback of within instead.
test.each(["late", undefined] as const)(
  "an end of the load disposes what comes (%s)",
  async (a) => {
    const { ads, clock, loaded } = makeAds(a && { a });
    const controller = new AdController(ads, { type: "native", unit: unit("a") });
    void controller.load();
    controller.dispose();
    await clock.pass(100);
    expect(loaded.map(({ isDisposed }) => isDisposed)).toEqual([true]);
  },
);

test("counts how many of a place's advertisements were seen", async () => {
  const { ads, loaded } = makeAds();
  for (const adKey of ["home", "home", "home", undefined]) {
    await new AdController(ads, { type: "native", unit: unit("a"), adKey }).load();
  }
  // The first stays unseen. Of the other three the last has no key and isn't counted, which leaves
  // 3 requests and 2 impressions for home.
  for (const ad of loaded.slice(1)) ad.report({ status: "impression" });
  expect([...ads.showRates]).toMatchObject([["home", { request: 3, impression: 2 }]]);
});
