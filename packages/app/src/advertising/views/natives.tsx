import { type AdController, CustomMediumAdLoading, MyNativeAd } from "@paperlon/ads";
import { useEffect, useEffectEvent, useState } from "react";
import { RemoteConfigManager } from "../../configuration/remote-config-manager.ts";
import { Global } from "../../global.ts";
import { useRouteObserver } from "../../navigation/route-context.ts";
import { AdVisibilityCubit } from "../../placements/ad-visibility-cubit.ts";
import type { AdDisplayType, GreetingPlace } from "../../placements/advertising.ts";
import { registry } from "../../state/holders.ts";
import { useStateOf } from "../../state/use-state-of.ts";
import { greeting, NativeAllUtil } from "../ads.ts";
import styles from "./natives.module.css";
import { useOwnAd } from "./use-own-ad.ts";

interface FrameProps {
  controller: AdController | undefined;
  height: number;
  look: string;
}

/** The frame goes with the advertisement. */
function Frame({ controller, height, look }: FrameProps) {
  const isVisible = useStateOf(registry.get(AdVisibilityCubit));
  if (!controller) return null;
  const loading = <CustomMediumAdLoading isCompact={height <= 130} />;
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

const heights: Partial<Record<AdDisplayType, number>> = { noMediaRight: 70, noMedia: 130 };

/** One that was loaded before the screen opened. */
export function GreetingAd({ place }: { place: GreetingPlace }) {
  useStateOf(greeting.adNotifier);
  const height = heights[greeting.getDisplay(place) ?? "hidden"] ?? 240;
  return (
    <Frame controller={greeting.getController(place)} height={height} look={styles.greeting} />
  );
}

/** One that screens pass on. Whoever comes back to a screen sees another one. */
export function NativeAllAd({
  place,
}: {
  place: keyof typeof RemoteConfigManager.nativeAllConfig;
}) {
  const isAllowed = RemoteConfigManager.nativeAllConfig[place];
  const [controller, setController] = useState<AdController>();
  const borrow = () => setController(isAllowed ? NativeAllUtil.getController() : undefined);
  const borrowFirst = useEffectEvent(borrow);
  useEffect(() => borrowFirst(), []);
  useRouteObserver({ didPopNext: borrow });
  useEffect(() => {
    if (controller) return () => NativeAllUtil.disposeController(controller);
  }, [controller]);
  return <Frame controller={controller} height={200} look={styles.shared} />;
}
