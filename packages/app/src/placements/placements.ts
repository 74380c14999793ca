import { advertisements } from "@paperlon/platform";
import { Global } from "../global.ts";
import { logger } from "../logger.ts";

/** Where an advertisement may come between two steps, and whether only phones that show all have it. */
const places = {
  /** Before a listed document opens. */
  interViewFile: { isExtra: false },
  /** Before the user leaves the result of a tool. */
  interSuccessfully: { isExtra: false },
  /** On the way back from a document or a tool. */
  interBack: { isExtra: true },
  interTab: { isExtra: true },
  interTabMores: { isExtra: true },
} as const;

type Placement = keyof typeof places;

/** The one door to advertisements. Nobody else asks whether there are any. */
export const placements = {
  initialize(): Promise<void> {
    return advertisements.initialize();
  },

  /** Completes when the user can go on, whatever became of the advertisement. */
  async show(placement: Placement): Promise<void> {
    if (places[placement].isExtra && !Global.isFullAds) return;
    try {
      await advertisements.showInterstitial(placement);
    } catch (error) {
      logger.error("An advertisement failed", error);
    }
  },

  /** Has an advertisement ready for the screens that come next. */
  prepare(unit: "bannerViewFile"): void {
    void advertisements.preloadBanner(unit);
  },

  /** From now on, one may greet whoever returns to the application. */
  greetOnReturn(): void {
    advertisements.enableOnResume(true);
  },
};
