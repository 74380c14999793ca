import { AnalyticLogger } from "../analytics/analytic-logger.ts";
import { ShellEvent } from "../analytics/app-event.ts";
import { dropSharedFile } from "../documents/store/shared-file.ts";
import { Global } from "../global.ts";
import { appRouter } from "../navigation/app-router.ts";
import { placements } from "../placements/placements.ts";

/** Goes back to the lists, which are not below when the document came from outside. */
export async function leaveDocument(fromReload: boolean): Promise<void> {
  await placements.show("interBack");
  leave(fromReload, () => appRouter.popUntil("ShellRoute"));
}

/** Goes back from a file that is no PDF to wherever it was opened. */
export async function leaveFile(fromReload: boolean): Promise<void> {
  const page = appRouter.top;
  await placements.show("interTab");
  // Who is impatient asks twice.
  if (appRouter.top === page) leave(fromReload, () => appRouter.pop());
}

function leave(fromReload: boolean, goBack: () => void): void {
  AnalyticLogger.logEventWithScreen(ShellEvent.Enter_FROM_ViewFILE);
  if (!Global.sharedFile && !fromReload && appRouter.pageCount > 1) {
    goBack();
  } else {
    dropSharedFile();
    appRouter.replace("ShellRoute");
  }
}
