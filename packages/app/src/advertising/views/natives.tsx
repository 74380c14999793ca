/*
 * Three views draw native advertisements through one Frame and differ in who owns the controller.
 * CommonNativeAd has its own from useOwnAd, GreetingAd looks one up in the shared greeting object
 * and disposes of it there, and NativeAllAd takes one from NativeAllUtil and hands it back. Until
 * a controller exists, Frame renders nothing. Controllers are let go in effect cleanups, so a view
 * that is unmounted or given another controller doesn't keep the old one.
 */
import { type AdController, CustomMediumAdLoading, MyNativeAd } from "@paperlon/ads";
import { useEffect, useEffectEvent, useRef, useState } from "react";
import { AnalyticLogger } from "../../analytics/analytic-logger.ts";
import { RemoteConfigManager } from "../../configuration/remote-config-manager.ts";
import { Global } from "../../global.ts";
import { useRouteObserver } from "../../navigation/route-context.ts";
import { AdVisibilityCubit } from "../../placements/ad-visibility-cubit.ts";
import type { GreetingPlace } from "../../placements/advertising.ts";
import { registry } from "../../state/holders.ts";
import { useStateOf } from "../../state/use-state-of.ts";
import { ads, greeting, NativeAllUtil } from "../ads.ts";
import { readDisplay } from "../preload-ads-util.ts";
import styles from "./natives.module.css";
import { useOwnAd } from "./use-own-ad.ts";

interface FrameProps {
  controller: AdController | undefined;
  height: number;
  look: string;
}

/** The frame goes with the advertisement. */
function Frame({ controller, height, look }: FrameProps) {
  // Read before the early return, because hooks must run in the same order on each render. Hiding
  // uses visibility rather than unmounting, so the advertisement keeps its space and its view.
  const isVisible = useStateOf(registry.get(AdVisibilityCubit));
  if (!controller) return null;
  // Heights of 70 and 130 get the compact placeholder, while 160, 200 and 240 get the large one.
  const loading = <CustomMediumAdLoading isCompact={height <= 130} />;
  // The border is missing in one case: isFullAds is on and showBorderAds is off.
  const hasBorder = !Global.isFullAds || RemoteConfigManager.adConfig.showBorderAds;
  return (
    <div
      className={`${styles.frame} ${look} ${hasBorder ? "" : styles.bare}`}
      style={{ visibility: isVisible ? "visible" : "hidden" }}
    >
      <MyNativeAd controller={controller} height={height} loading={loading} />
    </div>
  );
}

/** One that is loaded for its place. */
export function CommonNativeAd({
  unit,
}: {
  unit: "nativeExit" | "nativeTabMores" | "nativeUninstall";
}) {
  const controller = useOwnAd("native", unit, "homeNativeAd");
  return <Frame controller={controller} height={160} look={styles[unit]} />;
}

/**
 * Keyed by what readDisplay returns for a place. A new kind of display needs a height here.
 */
const heights = { hidden: 0, noMedia: 130, noMediaRight: 70, hasMedia: 240, fullScreen: 0 };

/** One that was loaded before the screen opened. Whoever comes back to its place sees it again. */
export function GreetingAd({ place }: { place: GreetingPlace }) {
  // Its value isn't used. The subscription renders the view again when the notifier changes, and
  // getController is then asked anew.
  useStateOf(greeting.adNotifier);
  const controller = greeting.getController(place);
  // Gathers the controllers that this view has shown, since the same place may get another one
  // while the view stays mounted.
  const shown = useRef(new Set<AdController>());
  useEffect(() => {
    if (!controller) return;
    shown.current.add(controller);
    void controller.load();
    return reportClicks(controller, place);
  }, [controller, place]);
  useEffect(() => {
    // The cleanup holds the set itself and not a copy, so controllers added after mounting are
    // disposed of too. That waits for unmounting, not for a change of controller.
    const all = shown.current;
    return () => {
      for (const each of all) greeting.disposeController(each);
    };
  }, []);
  return (
    <Frame controller={controller} height={heights[readDisplay(place)]} look={styles.greeting} />
  );
}

/** Counts who follows an advertisement of the introduction, and who comes back from there. */
function reportClicks(controller: AdController, place: GreetingPlace): () => void {
  // "nativeIntro2" gives "2". Places without exactly one digit at the end give undefined and are
  // not counted.
  const number = /^nativeIntro(\d)$/.exec(place)?.[1];
  if (!number) return () => undefined;
  const report = (name: string) =>
    AnalyticLogger.logEventWithScreen({ screenName: "Intro_Scr", name });
  let isClicked = false;
  const stops = [
    controller.listen((status) => {
      if (status !== "clicked") return;
      isClicked = true;
      report(`click_nativeintro${number}`);
    }),
    ads.listenToForeground((isInForeground) => {
      // Must come before the reset below. After a click on number 2, the first return logs
      // reopen_after_ads_intro2, and a second return without another click logs nothing.
      if (isClicked && isInForeground) report(`reopen_after_ads_intro${number}`);
      if (isInForeground) isClicked = false;
    }),
  ];
  return () => {
    for (const stop of stops) stop();
  };
}

/** One that screens pass on. Whoever comes back to a screen sees another one. */
export function NativeAllAd({
  place,
}: {
  place: keyof typeof RemoteConfigManager.nativeAllConfig;
}) {
  const isAllowed = RemoteConfigManager.nativeAllConfig[place];
  const [controller, setController] = useState<AdController>();
  // The next controller is fetched before the effect below gives back the previous one, since that
  // cleanup runs after the render.
  const borrow = () => setController(isAllowed ? NativeAllUtil.getController() : undefined);
  // Lets the effect run once on mounting, although borrow is a new function on each render.
  const borrowFirst = useEffectEvent(borrow);
  useEffect(() => borrowFirst(), []);
  useRouteObserver({ didPopNext: borrow });
  useEffect(() => {
    if (controller) return () => NativeAllUtil.disposeController(controller);
  }, [controller]);
  return <Frame controller={controller} height={200} look={styles.shared} />;
}
