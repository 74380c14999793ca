import type { AdController } from "./ad-controller.ts";
import type { AdPage } from "./ad-page.ts";
import type { MyAds } from "./my-ads.ts";

/** When the user may close it: so long after it was seen, and in any case so long after it was opened. */
const closingTime = 1_000;
const latestClosingTime = 5_000;

const pages = new WeakMap<MyAds, AdPage>();

/**
 * Covers the screen with a native advertisement, and completes when it is closed. The controller ends
 * with it. One that is still there makes way.
 */
export async function showFullNativeAd(ads: MyAds, controller: AdController): Promise<void> {
  pages.get(ads)?.close();
  const page = ads.openPage();
  pages.set(ads, page);
  let countdown = controller.hasImpression ? 0 : closingTime / 1_000;
  const allow = () => {
    countdown = 0;
    page.countDown(0);
  };
  const timers = [ads.clock.after(latestClosingTime, allow)];
  const follow = () => {
    if (controller.status === "loadFailed") page.close();
    if (controller.status === "loaded") show();
    if (controller.status === "impression") timers.push(ads.clock.after(closingTime, allow));
  };
  const show = () => {
    page.show(controller.ad!.view);
    page.countDown(countdown);
  };
  const stop = controller.listen(follow);
  if (controller.ad) show();
  else follow();
  await page.closed;
  stop();
  for (const cancel of timers) cancel();
  controller.dispose();
}
