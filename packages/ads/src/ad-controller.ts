import type { Ad, AdEvent, AdStatus, AdType } from "./ad-network.ts";
import { type AdUnit, drawIds } from "./ad-unit.ts";
import { within } from "./clock.ts";
import { Listeners } from "./listeners.ts";
import type { MyAds } from "./my-ads.ts";

/** How long an id gets to answer, in milliseconds. */
const patience = 10_000;
/** The same for a banner whose other id has failed. */
const shortPatience = 5_000;

export interface AdOptions {
  readonly type: AdType;
  readonly unit: AdUnit;
  /** Names the place in events and statistics. */
  readonly adKey?: string | undefined;
  readonly factoryId?: string | undefined;
}

/** Owns one advertisement from its loading to its end. */
export class AdController implements AdOptions {
  readonly type: AdType;
  readonly unit: AdUnit;
  readonly adKey: string | undefined;
  readonly factoryId: string | undefined;
  status: AdStatus = "init";
  /** There from its loading on. */
  ad: Ad | undefined;
  hasImpression = false;
  readonly #ads: MyAds;
  readonly #listeners = new Listeners<AdStatus>();
  #loading: Promise<void> | undefined;
  #isDisposed = false;

  constructor(ads: MyAds, { type, unit, adKey, factoryId }: AdOptions) {
    this.#ads = ads;
    this.type = type;
    this.unit = unit;
    this.adKey = adKey;
    this.factoryId = factoryId;
  }

  /** Calls the listener at every change of the status, until the returned function is called. */
  get listen() {
    return this.#listeners.listen;
  }

  /** Completes with the first of these that it comes to. */
  until(...awaited: AdStatus[]): Promise<AdStatus> {
    return new Promise((resolve) => {
      const stop = this.listen((status) => {
        if (!awaited.includes(status)) return;
        stop();
        resolve(status);
      });
    });
  }

  /** Loads the advertisement, unless it is there. Never fails: the status tells how it went. */
  load(): Promise<void> {
    if (this.ad || this.#isDisposed) return Promise.resolve();
    this.#loading ??= this.#load().finally(() => {
      this.#loading = undefined;
    });
    return this.#loading;
  }

  /** Takes note of what has become of the advertisement, and tells everybody. */
  readonly report = (event: AdEvent): void => {
    if (this.#isDisposed) return;
    this.status = event.status;
    if (event.status === "impression") this.hasImpression = true;
    this.#ads.publish({ ...event, type: this.type, adKey: this.adKey });
    this.#listeners.tell(event.status);
  };

  /** Ends it, also one that is still to come. */
  dispose(): void {
    this.report({ status: "init" });
    this.#isDisposed = true;
    this.ad?.dispose();
    this.ad = undefined;
  }

  async #load(): Promise<void> {
    let error: unknown = new Error("Id is empty");
    for (const id of drawIds(this.unit)) {
      try {
        return await this.#request(id);
      } catch (failure) {
        error = failure;
      }
    }
    this.report({ status: "loadFailed", error });
  }

  async #request(id: string): Promise<void> {
    const { type, factoryId, report, unit } = this;
    const { network, clock, hasInternet } = this.#ads;
    const isInPage = type === "banner" || type === "native";
    if (isInPage && !hasInternet) throw new Error("No connection");
    this.report({ status: "loading" });
    const isSecondTry = type === "banner" && unit.id2 !== "" && id === unit.id;
    const ad = await within(
      clock,
      isSecondTry ? shortPatience : patience,
      network.load(type, id, { factoryId, report }),
      (late) => late.dispose(),
    );
    if (this.#isDisposed) return ad.dispose();
    this.ad = ad;
    this.report({ status: "loaded" });
  }
}
