import { documentsPath, settings, temporaryPath } from "@paperlon/platform";
import { useEffect } from "react";
import { AnalyticLogger } from "../analytics/analytic-logger.ts";
import { ShellEvent } from "../analytics/app-event.ts";
import { useScreenView } from "../analytics/use-screen-view.ts";
import { announceDocuments } from "../documents/actions/announce-documents.ts";
import { FileUtils } from "../documents/actions/file-utils.ts";
import { receiveSharedFile } from "../documents/actions/receive-shared-file.ts";
import { PermissionUtil } from "../documents/permission/permission-util.ts";
import { StoragePermissionCubit } from "../documents/permission/storage-permission-cubit.ts";
import { HasScannedCubit } from "../documents/store/scans.ts";
import { removeLeftFiles } from "../documents/store/shared-file.ts";
import { showErrorDialog } from "../elements/error-dialog.tsx";
import { Wait } from "../elements/wait.tsx";
import { Global } from "../global.ts";
import { L10n } from "../l10n/l10n.ts";
import { appRouter } from "../navigation/app-router.ts";
import { registry } from "../state/holders.ts";
import { storeLeftScans } from "../tools/scan-pdf/kept-scans.ts";
import { AppConfig } from "./app-config.ts";

declare module "../navigation/routes.ts" {
  interface Routes {
    SplashRoute: object;
  }
}

/** Learns what the phone allows, and makes way for the shell. */
export function SplashScreen() {
  useScreenView("SplashScreen");
  useEffect(() => {
    let isShown = true;
    prepare().then(() => {
      if (!isShown) return;
      // Its lists come first.
      registry.get(HasScannedCubit).listen(() => {
        void storeLeftScans();
        void removeLeftFiles();
        announceDocuments();
      });
      if (Global.sharedFile) {
        FileUtils.openFile(Global.sharedFile);
      } else {
        AnalyticLogger.logEventWithScreen(ShellEvent.Enter_FROM_Splash);
        appRouter.replace("ShellRoute");
      }
      if (settings.takeDamage()) showErrorDialog(L10n.tr.settingsReset, L10n.tr.settingsResetText);
    });
    return () => {
      isShown = false;
    };
  }, []);
  return <Wait />;
}

async function prepare(): Promise<void> {
  await Promise.all([AppConfig.services, receiveSharedFile()]);
  Global.documentPath = documentsPath;
  Global.tempPath = temporaryPath;
  PermissionUtil.requestPermissionNotificationDefault();
  await registry.get(StoragePermissionCubit).check();
  Global.isStartupDone = true;
}
