import { AnalyticLogger } from "../analytics/analytic-logger.ts";
import { ShellEvent } from "../analytics/app-event.ts";
import { dropSharedFile } from "../documents/store/shared-file.ts";
import { appRouter } from "../navigation/app-router.ts";
import { placements } from "../placements/placements.ts";

/** Goes back to the lists. */
export async function leaveDocument(): Promise<void> {
  await placements.show("interBack");
  endReading();
  appRouter.goHome();
}

/** Goes back from a file that is no PDF to wherever it was opened, or else to the lists. */
export async function leaveFile(fromReload: boolean): Promise<void> {
  const page = appRouter.top;
  await placements.show("interBackFile");
  // Who is impatient asks twice.
  if (appRouter.top !== page) return;
  endReading();
  if (fromReload || appRouter.pageCount === 1) appRouter.goHome();
  else appRouter.pop();
}

function endReading(): void {
  AnalyticLogger.logEventWithScreen(ShellEvent.Enter_FROM_ViewFILE);
  dropSharedFile();
}
