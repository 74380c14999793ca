import { advertisements } from "@paperlon/platform";
import { AnalyticLogger } from "../analytics/analytic-logger.ts";
import type { AppEvent } from "../analytics/app-event.ts";
import { Global } from "../global.ts";
import { appRouter } from "../navigation/app-router.ts";
import { useBackGuard } from "../navigation/route-context.ts";

/**
 * Leaves a tool's screen by way of an advertisement, where the phone shows all of them. `event` is
 * what that is counted as.
 */
export function useToolBack(event?: AppEvent): void {
  useBackGuard(async () => {
    if (Global.isFullAds) await advertisements.showInterstitial("interBack");
    if (event) AnalyticLogger.logEventWithScreen(event);
    appRouter.pop();
  });
}
