import type { AdEvent, AdNetwork, AdType } from "./ad-network.ts";
import type { AdPage } from "./ad-page.ts";
import type { AdUnit } from "./ad-unit.ts";
import { AppLifecycleReactor } from "./app-lifecycle-reactor.ts";
import type { Clock } from "./clock.ts";
import { Listeners } from "./listeners.ts";
import { type PresentedAd, presentAd } from "./present-ad.ts";
import { type ShowRateInfo, updateShowRate } from "./show-rate-info.ts";

export interface AdInformation extends AdEvent {
  readonly type: AdType;
  /** The place that the advertisement is for. */
  readonly adKey: string | undefined;
}

export interface Surroundings {
  readonly network: AdNetwork;
  readonly clock: Clock;
  /** Covers the screen. */
  readonly openPage: () => AdPage;
}

export interface InterstitialOptions extends Pick<PresentedAd, "onAdShowed" | "onAdClicked"> {
  /** Whether it may come soon after another one. */
  readonly forceShow?: boolean | undefined;
}

/** What all advertisements of an application share. */
export class MyAds implements Surroundings {
  readonly network: AdNetwork;
  readonly clock: Clock;
  readonly openPage: () => AdPage;
  /** The least seconds between two interstitials. */
  interInterval = 20;
  /** The least seconds between an app-open advertisement and an interstitial. */
  interToAppOpenInterval = 0;
  lastInterstitialClosedAt: number | undefined;
  lastAppOpenClosedAt: number | undefined;
  hasInternet = true;
  isShowingFullScreenAd = false;
  readonly appLifecycleReactor = new AppLifecycleReactor(this);
  readonly showRates = new Map<string, ShowRateInfo>();
  readonly #events = new Listeners<AdInformation>();
  readonly #foreground = new Listeners<boolean>();
  #isInForeground = true;

  constructor({ network, clock, openPage }: Surroundings) {
    this.network = network;
    this.clock = clock;
    this.openPage = openPage;
  }

  /** Calls the listener with all that becomes of advertisements. */
  get listen() {
    return this.#events.listen;
  }

  /** Calls the listener when the user leaves the application, and when they return. */
  get listenToForeground() {
    return this.#foreground.listen;
  }

  publish(information: AdInformation): void {
    updateShowRate(this.showRates, information);
    this.#events.tell(information);
  }

  set isInForeground(isInForeground: boolean) {
    if (isInForeground === this.#isInForeground) return;
    this.#isInForeground = isInForeground;
    this.#foreground.tell(isInForeground);
  }

  /** Completes when the user sees the application. */
  async comesToForeground(): Promise<void> {
    while (!this.#isInForeground) {
      await new Promise<void>((resolve) => {
        const stop = this.listenToForeground(() => {
          stop();
          resolve();
        });
      });
    }
  }

  /** Whether so many whole seconds have passed since then. */
  checkInterval(seconds: number, since: number | undefined): boolean {
    return since === undefined || Math.trunc((this.clock.now() - since) / 1_000) > seconds;
  }

  /** Whether an interstitial may come again. */
  checkValidShowTimeForInter(): boolean {
    return (
      this.checkInterval(this.interToAppOpenInterval, this.lastAppOpenClosedAt) &&
      this.checkInterval(this.interInterval, this.lastInterstitialClosedAt)
    );
  }

  /** Completes when the interstitial is over. False when there was none. */
  async showInterstitialAd(unit: AdUnit, options: InterstitialOptions = {}): Promise<boolean> {
    const { forceShow = false, onAdShowed, onAdClicked } = options;
    if (!this.hasInternet || !(forceShow || this.checkValidShowTimeForInter())) return false;
    const wasShown = await presentAd(this, { type: "interstitial", unit, onAdShowed, onAdClicked });
    if (wasShown) this.lastInterstitialClosedAt = this.clock.now();
    return wasShown;
  }

  /** The same for one that greets whoever returns to the application. */
  async showResumeAd(unit: AdUnit, type: PresentedAd["type"] = "appOpen"): Promise<boolean> {
    const adKey = type === "appOpen" ? "appOpenAd" : "inter_resume";
    const wasShown = await presentAd(this, { type, unit, adKey });
    if (wasShown) this.lastAppOpenClosedAt = this.clock.now();
    return wasShown;
  }

  /** The same for the first one after the start, which no interval holds back. */
  async showSplashAd(unit: AdUnit, onAdShowed?: () => void): Promise<boolean> {
    if (!this.hasInternet) return false;
    return presentAd(this, { type: "appOpen", unit, adKey: "splash_app_open", onAdShowed });
  }
}
