import { files } from "@paperlon/platform";
import { AnalyticLogger } from "../../analytics/analytic-logger.ts";
import { events } from "../../analytics/app-event.ts";
import { reportFailure } from "../../documents/actions/document-actions.ts";
import { FilePathManager } from "../../documents/store/file-path-manager.ts";
import { DialogWidget } from "../../elements/dialog-widget.tsx";
import { LoadingOverlay } from "../../elements/loading-overlay.tsx";
import { L10n } from "../../l10n/l10n.ts";
import { logger } from "../../logger.ts";
import { appRouter } from "../../navigation/app-router.ts";
import { holdPage } from "../../navigation/hold-page.ts";
import { whileAway } from "../../placements/while-away.ts";
import { showNewFile } from "../../steps/result/show-new-file.ts";
import { showRenameDialog } from "../../steps/show-rename-dialog.ts";
import { getScannedDocument, type ScannedDocument } from "./document-scanner.tsx";
import { workOnScan } from "./kept-scans.ts";

const ScanPdfEvent = events("ScanPdfScreen", ["user_start_scan", "user_save_file"]);

const pageLimit = 4;

/** Has paper photographed, and stores it as a PDF under the name that the user gives it. */
export function scanPdf(): Promise<void> {
  const asking = appRouter.top;
  // While the start looks for scans that were left behind, others wait, and may tap again or go on.
  return workOnScan(async () => {
    if (appRouter.top === asking) await scan();
  });
}

async function scan(): Promise<void> {
  const opener = document.activeElement as HTMLElement;
  AnalyticLogger.logEventWithScreen(ScanPdfEvent.user_start_scan);
  const scanned = await whileAway(() => getScannedDocument(pageLimit));
  if (!scanned) return;
  AnalyticLogger.logEventWithScreen(ScanPdfEvent.user_save_file);
  const release = holdPage();
  await store(scanned, opener).finally(release);
}

/** Asks for a name until the scan is stored under it, or not wanted any more. */
async function store({ pdfUri }: ScannedDocument, opener: HTMLElement): Promise<void> {
  const { scanPDF, scanPdfSuccess } = L10n.tr;
  let name: string | undefined;
  for (;;) {
    // The paper may be gone by now.
    name = await showRenameDialog(scanPDF, name, DialogWidget.confirmDiscard);
    if (!name) {
      // The dialog had the focus from the scanner, which has gone.
      opener.focus({ preventScroll: true });
      break;
    }
    const fileName = `${name}.pdf`;
    const file = await LoadingOverlay.during(
      () => FilePathManager.saveFileToDownloads(pdfUri, fileName),
      (error) => reportFailure([fileName], error),
      { isLate: true },
    );
    if (file) {
      showNewFile(file, scanPdfSuccess, { isAbove: true });
      break;
    }
  }
  await files.remove(pdfUri).catch((error) => logger.error("A scan stays behind", error));
}
