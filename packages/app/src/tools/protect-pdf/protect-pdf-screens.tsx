import { advertisements } from "@paperlon/platform";
import { useEffect } from "react";
import { AnalyticLogger } from "../../analytics/analytic-logger.ts";
import { type AppEvent, events } from "../../analytics/app-event.ts";
import { useScreenView } from "../../analytics/use-screen-view.ts";
import { ChoiceRow } from "../../documents/rows/item-folder-widget.tsx";
import type { FileModel } from "../../documents/store/file-model.ts";
import { CustomAppBar } from "../../elements/custom-app-bar.tsx";
import { Global } from "../../global.ts";
import { useL10n } from "../../l10n/l10n.ts";
import { appRouter } from "../../navigation/app-router.ts";
import { useBackGuard, usePageHolder } from "../../navigation/route-context.ts";
import { PdfItem } from "../picker/pdf-item.tsx";
import { PdfListCubit } from "../picker/pdf-list-cubit.ts";
import { PdfPicker } from "../picker/pdf-picker.tsx";
import { lockPdf, unlockPdf } from "./change-protection.ts";
import styles from "./protect-pdf-screens.module.css";

declare module "../../navigation/routes.ts" {
  interface Routes {
    LockPdfRoute: object;
    UnlockPdfRoute: object;
  }
}

const LockPdfEvent = events("LockPdfScreen", [
  "user_click_back_lock",
  "user_click_file_lock",
  "user_set_password",
]);

const UnLockPdfEvent = events("UnLockPdfScreen", [
  "user_click_back_unlock",
  "user_click_file_unlock",
  "user_remove_password",
]);

/** Lets the user pick the PDF that gets a password. */
export function LockPdfScreen() {
  useScreenView("LockPdfScreen");
  return (
    <ProtectionScreen
      title={useL10n().lockPDF}
      isLocked={false}
      backEvent={LockPdfEvent.user_click_back_lock}
      onTap={(document) => {
        AnalyticLogger.logEventWithScreen(LockPdfEvent.user_click_file_lock);
        lockPdf(document, () => AnalyticLogger.logEventWithScreen(LockPdfEvent.user_set_password));
      }}
    />
  );
}

/** Lets the user pick the PDF that loses its password. */
export function UnlockPdfScreen() {
  useScreenView("UnlockPdfScreen");
  return (
    <ProtectionScreen
      title={useL10n().unlockPDF}
      isLocked={true}
      backEvent={UnLockPdfEvent.user_click_back_unlock}
      onTap={(document) => {
        AnalyticLogger.logEventWithScreen(UnLockPdfEvent.user_click_file_unlock);
        unlockPdf(document, () =>
          AnalyticLogger.logEventWithScreen(UnLockPdfEvent.user_remove_password),
        );
      }}
    />
  );
}

interface ProtectionScreenProps {
  title: string;
  /** Which PDFs are offered. */
  isLocked: boolean;
  backEvent: AppEvent;
  onTap: (document: FileModel) => void;
}

function ProtectionScreen({ title, isLocked, backEvent, onTap }: ProtectionScreenProps) {
  const list = usePageHolder(PdfListCubit);
  useEffect(() => {
    list.fetchPdf({ all: false, unProtectedPdfs: !isLocked });
  }, [list, isLocked]);
  useBackGuard(async () => {
    if (Global.isFullAds) await advertisements.showInterstitial("interBack");
    AnalyticLogger.logEventWithScreen(backEvent);
    appRouter.pop();
  });
  return (
    <main className={styles.screen}>
      <CustomAppBar title={title} />
      <PdfPicker>
        {(document) => (
          <ChoiceRow onTap={() => onTap(document)}>
            <PdfItem file={document.file} isLocked={document.isLock} />
          </ChoiceRow>
        )}
      </PdfPicker>
    </main>
  );
}
