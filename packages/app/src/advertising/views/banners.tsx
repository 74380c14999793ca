/*
 * Puts banners in a page, either one that a `BannerCycle` keeps replacing or a single one. The
 * cycle lives as long as the component and its pool. Going to the background or opening another
 * page holds it, and `CurrentBanner` draws again when it moves on.
 */
import { MyBannerAd } from "@paperlon/ads";
import { useEffect, useState } from "react";
import type { AdUnitName } from "../../configuration/ads-remote-config.ts";
import { RemoteConfigManager } from "../../configuration/remote-config-manager.ts";
import { useRouteObserver } from "../../navigation/route-context.ts";
import { useStateOf } from "../../state/use-state-of.ts";
import { ads } from "../ads.ts";
import { BannerCycle } from "../banner-cycle.ts";
import type { CachedAdUtil } from "../cached-ad-util.ts";
import { useOwnAd } from "./use-own-ad.ts";

/** A banner that others follow. */
export function CachedBannerAd({ pool }: { pool: CachedAdUtil }) {
  // Stays empty until the effect has run, so the first render shows nothing.
  const [cycle, setCycle] = useState<BannerCycle>();
  useEffect(() => {
    const { reloadBannerInterval } = RemoteConfigManager.adConfig.interval;
    const own = new BannerCycle(pool, ads.clock, reloadBannerInterval);
    // "background" and "page" are separate reasons, so returning to the foreground under another
    // page doesn't resume the countdown.
    const stop = ads.listenToForeground((isShown) => own.hide("background", !isShown));
    setCycle(own);
    return () => {
      // Stops listening first, because a later `hide` could start the timer of a disposed cycle.
      stop();
      own.dispose();
    };
  }, [pool]);
  useRouteObserver({
    didPushNext: () => cycle?.hide("page", true),
    didPopNext: () => cycle?.hide("page", false),
  });
  return cycle ? <CurrentBanner cycle={cycle} /> : null;
}

/**
 * A component of its own, since `useStateOf` needs a cycle and hooks can't be called
 * conditionally.
 */
function CurrentBanner({ cycle }: { cycle: BannerCycle }) {
  const controller = useStateOf(cycle.current);
  return controller ? <MyBannerAd controller={controller} /> : null;
}

/** A banner that stays. */
export function CustomBanner({ unit }: { unit: AdUnitName }) {
  const controller = useOwnAd("banner", unit);
  return controller ? <MyBannerAd controller={controller} /> : null;
}
