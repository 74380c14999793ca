import { AdController, type AdOptions, type MyAds } from "@paperlon/ads";

export interface PoolOptions extends Omit<AdOptions, "unit"> {
  /** What may be loaded at the moment, if anything. */
  readonly getUnit: () => AdOptions["unit"] | undefined;
  /** Whether an advertisement that was seen may be shown again. */
  readonly isLasting?: boolean;
}

/** Lends advertisements to screens. One that nobody saw goes to the next screen. */
export class CachedAdUtil {
  readonly #ads: MyAds;
  readonly #options: PoolOptions;
  readonly #available = new Set<AdController>();
  readonly #inUse = new Set<AdController>();

  constructor(ads: MyAds, options: PoolOptions) {
    this.#ads = ads;
    this.#options = options;
  }

  /** Lends one, which may still be loading. Nothing where there may be none. */
  getController(): AdController | undefined {
    const unit = this.#options.getUnit();
    if (!unit) return undefined;
    const controller = this.#findReusable() ?? this.#load(unit);
    this.#available.delete(controller);
    this.#inUse.add(controller);
    return controller;
  }

  /** Has one ready for the next screen. */
  preloadAd(): void {
    const unit = this.#options.getUnit();
    if (!unit || this.#findReusable()) return;
    this.#available.add(this.#load(unit));
  }

  /** Takes one back. */
  disposeController(controller: AdController): void {
    if (!this.#inUse.delete(controller)) return;
    if (this.#isReusable(controller)) this.#available.add(controller);
    else controller.dispose();
  }

  #load(unit: AdOptions["unit"]): AdController {
    const controller = new AdController(this.#ads, { ...this.#options, unit });
    void controller.load();
    return controller;
  }

  #findReusable(): AdController | undefined {
    for (const controller of this.#available) {
      if (this.#isReusable(controller)) return controller;
      this.#available.delete(controller);
      controller.dispose();
    }
    return undefined;
  }

  #isReusable({ status, hasImpression }: AdController): boolean {
    return status !== "loadFailed" && (this.#options.isLasting === true || !hasImpression);
  }
}
