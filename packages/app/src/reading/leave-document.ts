import { AnalyticLogger } from "../analytics/analytic-logger.ts";
import { ShellEvent } from "../analytics/app-event.ts";
import { dropSharedFile } from "../documents/store/shared-file.ts";
import { appRouter } from "../navigation/app-router.ts";
import type { Placement } from "../placements/advertising.ts";
import { placements } from "../placements/placements.ts";

/** Goes back to the lists. */
export function leaveDocument(): Promise<void> {
  return leaveAfter("interBack", () => appRouter.goHome());
}

/** Goes back from a file that is no PDF to wherever it was opened, or else to the lists. */
export function leaveFile(fromReload: boolean): Promise<void> {
  return leaveAfter("interBackFile", () => {
    if (fromReload || appRouter.pageCount === 1) appRouter.goHome();
    else appRouter.pop();
  });
}

async function leaveAfter(placement: Placement, leave: () => void): Promise<void> {
  const page = appRouter.top;
  await placements.show(placement);
  // Who is impatient asks twice.
  if (appRouter.top !== page) return;
  AnalyticLogger.logEventWithScreen(ShellEvent.Enter_FROM_ViewFILE);
  dropSharedFile();
  leave();
}
