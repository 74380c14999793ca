import type { AdUnit } from "./ad-unit.ts";
import type { MyAds } from "./my-ads.ts";

export interface SingleUse {
  readonly unit: AdUnit;
  /** Whether it is an interstitial. */
  readonly showInterOnResume: boolean;
}

/** How long whoever returns sees the application first, in milliseconds. */
const pause = 50;

/** Greets whoever returns to the application with an advertisement. */
export class AppLifecycleReactor {
  /** What greets them as a rule. */
  unit: AdUnit | undefined;
  /** What greets them next, in its place. */
  singleUse: SingleUse | undefined;
  /** The least seconds since the last greeting. */
  intervalResume = 10;
  intervalResumeByNoti = 10;
  /** The least seconds since the last interstitial. */
  appOpenToInterInterval = 0;
  /** The next return is one from a screen that the application itself had opened. */
  skipNextResumeAd = false;
  resumeAdsEnabled = false;
  readonly #ads: MyAds;

  constructor(ads: MyAds) {
    this.#ads = ads;
  }

  listenToAppStateChanges(): void {
    this.#ads.listenToForeground((isInForeground) => {
      if (!isInForeground || !this.resumeAdsEnabled || !(this.unit || this.singleUse)) return;
      this.#ads.clock.after(pause, () => void this.#greet());
    });
  }

  checkValidShowTime(): boolean {
    const ads = this.#ads;
    const interval = this.singleUse ? this.intervalResumeByNoti : this.intervalResume;
    return (
      ads.checkInterval(this.appOpenToInterInterval, ads.lastInterstitialClosedAt) &&
      ads.checkInterval(interval, ads.lastAppOpenClosedAt)
    );
  }

  async #greet(): Promise<void> {
    const { skipNextResumeAd, singleUse } = this;
    this.skipNextResumeAd = false;
    if (skipNextResumeAd || !this.checkValidShowTime() || this.#ads.isShowingFullScreenAd) return;
    const { unit, showInterOnResume } = singleUse ?? { unit: this.unit, showInterOnResume: false };
    if (!unit) return;
    const type = showInterOnResume ? "interstitial" : "appOpen";
    const wasShown = await this.#ads.showResumeAd(unit, type);
    // An interstitial that failed is tried again on the next return.
    if (wasShown || !showInterOnResume) this.singleUse = undefined;
  }
}
