import { DefaultAppChecker, notifications } from "@paperlon/platform";
import { useEffect } from "react";
import { RemoteConfigManager } from "../../configuration/remote-config-manager.ts";
import type { FileModel } from "../../documents/store/file-model.ts";
import { Global } from "../../global.ts";
import { appRouter } from "../../navigation/app-router.ts";
import { useRoute } from "../../navigation/route-context.ts";
import { whileAway } from "../../placements/while-away.ts";
import { SharedPreferencesManager } from "../../preferences/shared-preferences-manager.ts";
import { showGuideSheet } from "./guide-sheet.tsx";

/** Once a document shows, the user may be asked whether to open all documents here. */
export function useDefaultAppGuide(isShown: boolean, { file }: FileModel): void {
  const { route } = useRoute();
  const { path } = file;
  useEffect(() => {
    if (isShown && appRouter.top === route) void showGuideAppDefaultBottomSheet(path);
  }, [isShown, route, path]);
}

async function showGuideAppDefaultBottomSheet(path: string): Promise<void> {
  // It was opened here by the system already.
  if (Global.sharedFile) return;
  // One question at a time, and none over what somebody types there. This one can wait for another document.
  if (notifications.isAsking || document.activeElement?.matches("main input")) return;
  const count = SharedPreferencesManager.countOpenFile;
  const countOn = () => void SharedPreferencesManager.setCountOpenFile(count + 1);
  const { typeDefaultPermission } = RemoteConfigManager.appConfig.screenFlow;
  if (!isTimeToAsk(typeDefaultPermission, count)) return countOn();
  if (SharedPreferencesManager.isGuideSeen || (await DefaultAppChecker.isDefaultPdfApp(path)))
    return;
  const isWanted = await showGuideSheet();
  countOn();
  void SharedPreferencesManager.setGuideSeen();
  if (!isWanted) return;
  await appRouter.rest();
  await whileAway(() => DefaultAppChecker.openDefaultPdfSettings(path));
}

/** By the configured type: on the first opening alone, on every other one, or on every third. */
function isTimeToAsk(type: number, count: number): boolean {
  return [count === 1, count % 2 === 1, count % 3 === 1][type] ?? false;
}
