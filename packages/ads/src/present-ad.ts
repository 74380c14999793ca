/*
 * Races each wait for a full-screen advertisement against the closing of its page, so that a user
 * who leaves early isn't held. The flag on the shared MyAds admits one run at a time, and the
 * finally block clears it and ends the controller and the page on every way out.
 */
import { AdController, type AdOptions } from "./ad-controller.ts";
import { within } from "./clock.ts";
import type { MyAds } from "./my-ads.ts";

/** How long the user waits for an advertisement, in milliseconds. */
const patience = 10_000;

export interface PresentedAd extends AdOptions {
  readonly type: "interstitial" | "appOpen";
  readonly onAdShowed?: (() => void) | undefined;
  readonly onAdClicked?: (() => void) | undefined;
}

/**
 * Loads an advertisement, covers the screen with it, and completes when it is over. False when there
 * was none.
 */
export async function presentAd(ads: MyAds, options: PresentedAd): Promise<boolean> {
  if (ads.isShowingFullScreenAd) return false;
  const page = ads.openPage();
  ads.isShowingFullScreenAd = true;
  const controller = new AdController(ads, options);
  try {
    let isClosed = false;
    const closed = page.closed.then(() => {
      isClosed = true;
    });
    await Promise.race([within(ads.clock, patience, controller.load()), closed]);
    if (!controller.ad) return false;
    await Promise.race([ads.comesToForeground(), closed]);
    if (isClosed) return false;

    // Has to listen before anything is reported, since it hears only the changes that come after
    // it.
    const end = controller.until("dismiss", "showFailed");
    controller.listen((status) => status === "clicked" && options.onAdClicked?.());
    page.show(controller.ad.view);
    page.countDown(0);
    controller.report({ status: "shown" });
    options.onAdShowed?.();
    // After an advertisement has dismissed itself, this report meets a disposed controller and
    // does nothing.
    void closed.then(() => controller.report({ status: "dismiss" }));
    return (await end) === "dismiss";
  } catch {
    return false;
  } finally {
    ads.isShowingFullScreenAd = false;
    controller.dispose();
    page.close();
  }
}
