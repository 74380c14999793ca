import { AnalyticLogger } from "../analytics/analytic-logger.ts";
import type { AppEvent } from "../analytics/app-event.ts";
import { appRouter } from "../navigation/app-router.ts";
import { useBackGuard } from "../navigation/route-context.ts";
import { placements } from "../placements/placements.ts";

/**
 * Leaves a tool's screen by way of an advertisement, if there is one. `event` is what that is counted
 * as.
 */
export function useToolBack(event?: AppEvent): void {
  useBackGuard(async () => {
    await placements.show("interBack");
    if (event) AnalyticLogger.logEventWithScreen(event);
    appRouter.pop();
  });
}
