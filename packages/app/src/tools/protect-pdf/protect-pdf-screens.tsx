/*
 * Two screens where the user picks a PDF, which then goes to lockPdf or unlockPdf for the password
 * and the work itself. Each logs one event when a file is tapped and another from the callback,
 * once a password was entered. Somebody who taps a file and then closes the password sheet leaves
 * only the first.
 */
import { AnalyticLogger } from "../../analytics/analytic-logger.ts";
import { events } from "../../analytics/app-event.ts";
import { useScreenView } from "../../analytics/use-screen-view.ts";
import { useL10n } from "../../l10n/l10n.ts";
import { PdfChoiceScreen } from "../../steps/picker/pdf-choice-screen.tsx";
import { lockPdf, unlockPdf } from "./change-protection.ts";

/**
 * Neither route carries values, since the document is picked on the screen.
 */
declare module "../../navigation/routes.ts" {
  interface Routes {
    LockPdfRoute: object;
    UnlockPdfRoute: object;
  }
}

/**
 * The screen below reads its events by these names, so a name changed here has to change there
 * too.
 */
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

/**
 * Made once, outside the components, so each render hands over the same object.
 */
const unlocked = { all: false };
const locked = { all: false, unProtectedPdfs: false };

/** Lets the user pick the PDF that gets a password. */
export function LockPdfScreen() {
  useScreenView("LockPdfScreen");
  return (
    <PdfChoiceScreen
      title={useL10n().lockPDF}
      choice={unlocked}
      backEvent={LockPdfEvent.user_click_back_lock}
      adPlace="bannerAll"
      onTap={(document) => {
        AnalyticLogger.logEventWithScreen(LockPdfEvent.user_click_file_lock);
        // The tap does not wait for the lock; lockPdf opens the success screen by itself.
        void lockPdf(document, () =>
          AnalyticLogger.logEventWithScreen(LockPdfEvent.user_set_password),
        );
      }}
    />
  );
}

/** Lets the user pick the PDF that loses its password. */
export function UnlockPdfScreen() {
  useScreenView("UnlockPdfScreen");
  return (
    <PdfChoiceScreen
      title={useL10n().unlockPDF}
      choice={locked}
      backEvent={UnLockPdfEvent.user_click_back_unlock}
      adPlace="bannerAll"
      onTap={(document) => {
        AnalyticLogger.logEventWithScreen(UnLockPdfEvent.user_click_file_unlock);
        // The callback runs after the password sheet and before the file is changed, so the event
        // does not mean that the password is off.
        void unlockPdf(document, () =>
          AnalyticLogger.logEventWithScreen(UnLockPdfEvent.user_remove_password),
        );
      }}
    />
  );
}
