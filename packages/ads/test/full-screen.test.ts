/*
 * Plays through what covers the screen: interstitials, greetings on return and native
 * advertisements on a page of their own. Each test starts from a fresh MyAds, lets pending
 * promises run with settle, moves the clock by seconds and then looks at the pages opened and the
 * advertisements loaded. Limits are mostly checked from both sides, just before the moment and at
 * it, so a change to an interval or a patience in the sources has to be followed here.
 */
import { expect, test } from "vitest";
import { makeAds, settle, type TestAd, type TestPage, unit } from "../../../tools/testing/ads.ts";
import { AdController } from "../src/ad-controller.ts";
import type { SingleUse } from "../src/app-lifecycle-reactor.ts";
import { showFullNativeAd } from "../src/show-full-native-ad.ts";

interface Ending {
  name: string;
  answer?: "fails" | "late" | "silent";
  /** What happens once the advertisement is on the screen, or isn't. */
  act?: (page: TestPage, ad: TestAd) => void;
  /** After so many seconds the user goes on. */
  seconds: number;
  wasShown: boolean;
}

const dismiss = (_: TestPage, ad: TestAd) => ad.report({ status: "dismiss" });

/**
 * The seconds follow from the patience of ten seconds: without an answer the user goes on at 10,
 * while a failure, a closed page or a dismissal frees them at once.
 */
const endings: Ending[] = [
  { name: "fails at once", answer: "fails", seconds: 0, wasShown: false },
  { name: "never comes", answer: "silent", seconds: 10, wasShown: false },
  { name: "comes too late", answer: "late", seconds: 10, wasShown: false },
  { name: "is closed", act: (page) => page.close(), seconds: 0, wasShown: true },
  { name: "closes itself", act: dismiss, seconds: 0, wasShown: true },
  {
    name: "is closed twice",
    // The first dismissal settles the result. The second and the closing of the page must neither
    // change it nor bring another.
    act(page, ad) {
      dismiss(page, ad);
      dismiss(page, ad);
      page.close();
    },
    seconds: 0,
    wasShown: true,
  },
  {
    name: "can't be shown",
    act: (_, ad) => ad.report({ status: "showFailed" }),
    seconds: 0,
    wasShown: false,
  },
  {
    name: "is left while it loads",
    answer: "silent",
    // The closing wins the race against the load, and since no advertisement is there yet, the
    // result is false.
    act: (page) => page.close(),
    seconds: 0,
    wasShown: false,
  },
];

test.each(endings)("the user goes on after an interstitial that $name", async (ending) => {
  const { answer, act, seconds, wasShown } = ending;
  const { ads, clock, loaded, pages } = makeAds(answer && { a: answer });
  const ends: boolean[] = [];
  void ads.showInterstitialAd(unit("a")).then((end) => ends.push(end));
  await settle();
  // Where nothing has loaded, the second argument is undefined, so such a case may act on the page
  // only.
  act?.(pages[0], loaded[0]);
  if (seconds > 0) {
    await clock.pass(seconds - 0.1);
    expect(ends).toEqual([]);
  }
  await clock.pass(0.1);
  expect(ends).toEqual([wasShown]);
  expect(pages.map(({ isOpen }) => isOpen)).toEqual([false]);

  // Gives a late advertisement time to arrive and be disposed. It also leads past the 20 seconds
  // between interstitials, without which the next one would be refused after the cases that were
  // shown.
  await clock.pass(100);
  expect(ends).toHaveLength(1);
  expect(loaded.every(({ isDisposed }) => isDisposed)).toBe(true);
  // The next one isn't held up.
  void ads.showInterstitialAd(unit("b"));
  await settle();
  expect(pages[1]).toMatchObject({ isOpen: true, countdown: 0 });
});

test("an advertisement that comes while the user is away waits for them", async () => {
  const { ads, pages } = makeAds();
  ads.isInForeground = false;
  void ads.showInterstitialAd(unit("a"));
  await settle();
  // The page opens at once, but its view is set only after both the load and the return of the
  // user.
  expect(pages[0].view).toBeUndefined();
  ads.isInForeground = true;
  await settle();
  expect(pages[0].view).toBeDefined();
});

// Whole seconds count, and they must exceed the interval: 20.9 is cut to 20, which isn't more than
// 20, while 21 is. With the interval of 5 set below, 5.9 fails and 6 passes in the same way.
test.each([
  { after: "interstitial", seconds: 20.9, isShown: false },
  { after: "interstitial", seconds: 21, isShown: true },
  { after: "interstitial", seconds: 0, forceShow: true, isShown: true },
  { after: "appOpen", seconds: 5.9, isShown: false },
  { after: "appOpen", seconds: 6, isShown: true },
])("$seconds seconds after $after the next interstitial shows: $isShown", async (example) => {
  const { after, seconds, forceShow, isShown } = example;
  const { ads, clock, pages } = makeAds();
  ads.interToAppOpenInterval = 5;
  void (after === "appOpen" ? ads.showResumeAd(unit("a")) : ads.showInterstitialAd(unit("a")));
  await settle();
  pages[0].close();
  await clock.pass(seconds);
  void ads.showInterstitialAd(unit("b"), { forceShow });
  await settle();
  // A refused interstitial opens no page, so the count of pages tells whether it was let through.
  expect(pages).toHaveLength(isShown ? 2 : 1);
});

const inter: SingleUse = { unit: unit("single"), showInterOnResume: true };
const appOpen: SingleUse = { unit: unit("single"), showInterOnResume: false };

test.each([
  { name: "with the usual one", greeting: ["usual"] },
  { name: "not when it is turned off", change: { resumeAdsEnabled: false }, greeting: [] },
  { name: "not from a screen of the system", change: { skipNextResumeAd: true }, greeting: [] },
  { name: "not soon after a greeting", since: 10.5, greeting: [] },
  { name: "later again", since: 11, greeting: ["usual"] },
  { name: "after a notification", change: { singleUse: appOpen }, greeting: ["single"] },
  { name: "with an interstitial", change: { singleUse: inter }, greeting: ["single"] },
])("who returns is greeted: $name", async ({ change, since, greeting }) => {
  const { ads, clock, loaded } = makeAds();
  const { appLifecycleReactor: reactor } = ads;
  // A case without a change hands over undefined, which Object.assign skips.
  Object.assign(reactor, { unit: unit("usual"), resumeAdsEnabled: true }, change);
  reactor.listenToAppStateChanges();
  if (since !== undefined) ads.lastAppOpenClosedAt = clock.now();
  // Stops 50 milliseconds short, the pause before a greeting, so that the interval is checked at
  // exactly the given second. At 10.5 the whole seconds are 10, not more than the interval of 10;
  // at 11 they are.
  await clock.pass((since ?? 0) - 0.05);
  // Setting the same value again tells nobody, so the user has to leave before a return is
  // noticed.
  ads.isInForeground = false;
  ads.isInForeground = true;
  await clock.pass(0.05);
  expect(loaded.map(({ unitId }) => unitId)).toEqual(greeting);
  // One return uses the flag up, even though it brought no greeting.
  expect(reactor.skipNextResumeAd).toBe(false);
});

// No usual unit is set, so only the single use can bring a greeting. After the failure an app-open
// one is cleared, while the interstitial stays as the very same object for the next return.
test.each([
  { singleUse: appOpen, next: undefined },
  { singleUse: inter, next: inter },
])("only an interstitial greets again after a failure", async ({ singleUse, next }) => {
  const { ads, clock } = makeAds({ single: "fails" });
  const { appLifecycleReactor: reactor } = ads;
  Object.assign(reactor, { singleUse, resumeAdsEnabled: true });
  reactor.listenToAppStateChanges();
  ads.isInForeground = false;
  ads.isInForeground = true;
  await clock.pass(1);
  expect(reactor.singleUse).toBe(next);
});

// Seen at 0.5, it may be closed one second later, at 1.5. The limit of five seconds runs from the
// opening of the page, so it holds even where no advertisement comes.
test.each([
  { name: "a second after it was seen", impression: 0.5, seconds: 1.5 },
  { name: "after five seconds if it tells of nothing", seconds: 5 },
  { name: "after five seconds if it never comes", answer: "silent" as const, seconds: 5 },
])("a native advertisement can be closed $name", async ({ impression, answer, seconds }) => {
  const { ads, clock, loaded, pages } = makeAds(answer && { a: answer });
  const controller = new AdController(ads, { type: "native", unit: unit("a") });
  void controller.load();
  const end = showFullNativeAd(ads, controller);
  await clock.pass(impression ?? 0);
  if (impression) loaded[0].report({ status: "impression" });
  await clock.pass(seconds - 0.1 - (impression ?? 0));
  // Just before the moment the page shows either the second that is left or, without an
  // advertisement, no countdown yet.
  expect(pages[0].countdown).not.toBe(0);
  await clock.pass(0.1);
  expect(pages[0].countdown).toBe(0);
  pages[0].close();
  await end;
  expect(loaded.every(({ isDisposed }) => isDisposed)).toBe(true);
});

test("a native advertisement ends when it fails, and when another one takes its place", async () => {
  const { ads, pages } = makeAds({ b: "fails" });
  // The load isn't awaited, so the page is open before the outcome is known and learns of it from
  // the status.
  const open = (id: string) => {
    const controller = new AdController(ads, { type: "native", unit: unit(id) });
    void controller.load();
    return showFullNativeAd(ads, controller);
  };
  const first = open("a");
  await settle();
  const second = open("b");
  // No time passes here: the second call closes the first page, and the failure of b closes the
  // second. If either page stayed open, this would not complete.
  await Promise.all([first, second]);
  expect(pages.map(({ isOpen }) => isOpen)).toEqual([false, false]);
});
