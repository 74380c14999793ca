import { type ReactNode, useLayoutEffect, useRef, useSyncExternalStore } from "react";
import type { AdController } from "./ad-controller.ts";
import styles from "./ad-views.module.css";

/** How high a banner is, in pixels. */
const bannerHeight = 60;

interface AdViewProps {
  readonly controller: AdController;
  readonly height: number;
  /** Stands there until the advertisement comes. */
  readonly loading: ReactNode;
}

/** Shows a native advertisement, and nothing where there is none. */
export function MyNativeAd({ controller, height, loading }: AdViewProps) {
  const status = useSyncExternalStore(controller.listen, () => controller.status);
  if (status === "loadFailed") return null;
  const { ad } = controller;
  return (
    <div className={styles.ad} style={{ height }}>
      {ad ? <AdView view={ad.view} /> : loading}
    </div>
  );
}

export function MyBannerAd({ controller }: Pick<AdViewProps, "controller">) {
  return (
    <div className={styles.banner}>
      <MyNativeAd controller={controller} height={bannerHeight} loading={<BannerAdLoading />} />
    </div>
  );
}

/** The elements of networks outlive the places that they are shown in. */
function AdView({ view }: { readonly view: HTMLElement }) {
  const place = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => place.current!.replaceChildren(view), [view]);
  return <div ref={place} className={styles.place} />;
}

function BannerAdLoading() {
  return (
    <div className={`${styles.placeholder} ${styles.row}`}>
      <i />
      <div>
        <i />
        <i />
      </div>
    </div>
  );
}

/** The outline of a native advertisement, without its button where there is little room. */
export function CustomMediumAdLoading({ isCompact }: { readonly isCompact: boolean }) {
  return (
    <div className={`${styles.placeholder} ${styles.medium}`}>
      <div>
        <i />
        <i />
        <i />
        <i />
      </div>
      <i />
      {!isCompact && <i />}
    </div>
  );
}
