/*
 * Has an office document turned into a PDF and shows that in the viewer, with a waiting notice
 * until it is there. `useOfficePdf` gives the path, which mounts `OfficeView`; once the viewer has
 * loaded the PDF, the view is recorded, and unmounting ends that. `shown` holds the document under
 * its present name, while the route's `fileModel` stays as it was at opening. Back, deletion and a
 * failure to make or open the PDF share one `leave`.
 */
import { CvPdfViewer } from "@paperlon/viewer";
import { useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from "react";
import { AnalyticLogger } from "../analytics/analytic-logger.ts";
import { ViewFileEvent } from "../analytics/app-event.ts";
import { useScreenView } from "../analytics/use-screen-view.ts";
import { showActionFileBottomSheet } from "../documents/sheets/action-file-bottom-sheet.tsx";
import type { FileModel } from "../documents/store/file-model.ts";
import { baseName, shortenFileName } from "../documents/store/file-name.ts";
import { FileSystemManager } from "../documents/store/file-system-manager.ts";
import { CustomAppBar } from "../elements/custom-app-bar.tsx";
import { IconButton } from "../elements/icon-button.tsx";
import { IndicatorLoading } from "../elements/indicator-loading.tsx";
import { useDefaultAppGuide } from "../engagement/default-app/use-default-app-guide.ts";
import { useL10n } from "../l10n/l10n.ts";
import { useBackGuard } from "../navigation/route-context.ts";
import type { Routes } from "../navigation/routes.ts";
import { Advertisement } from "../placements/advertisement.tsx";
import { useStateOf } from "../state/use-state-of.ts";
import { ValueCubit } from "../state/value-cubit.ts";
import documentStyles from "./document.module.css";
import { leaveFile } from "./leave-document.ts";
import { useOpenPdf } from "./open-pdf.ts";
import { noteRecentFile, recordView } from "./record-opening.ts";
import { useOfficePdf } from "./use-office-pdf.ts";
import styles from "./view-file-screen.module.css";

declare module "../navigation/routes.ts" {
  interface Routes {
    ViewFileRoute: {
      fileModel: FileModel;
      /** The screen took the place of another one, so that leaving it leads to the shell. */
      fromReload: boolean;
    };
  }
}

/** Wide sheets are small at first. */
const largestZoom = 10;

/** Shows a Word, Excel or PowerPoint file to be read. */
export function ViewFileScreen({ fileModel, fromReload }: Routes["ViewFileRoute"]) {
  useScreenView("ViewFileScreen");
  const tr = useL10n();
  /** The document as it is now. */
  const [shown] = useState(() => new ValueCubit(fileModel));
  const { path } = useStateOf(shown).file;
  const leave = () => leaveFile(fromReload);
  useBackGuard(leave);
  const { pdf, fetched } = useOfficePdf(path, leave);
  // Reads `shown` only when called, so a document renamed while its PDF was in the making is
  // marked under the new name.
  const record = () => {
    void FileSystemManager.markOpened(shown.state);
    return recordView();
  };

  const showMenu = () => {
    AnalyticLogger.logEventWithScreen(ViewFileEvent.user_click_icon_additional_options);
    void showActionFileBottomSheet(shown.state, {
      // A new path starts the conversion over if no PDF is there yet; one already made stays in
      // the viewer.
      onRenamed(renamed) {
        shown.update(renamed);
        noteRecentFile(renamed);
      },
      onDeleted: leave,
    });
  };
  // With `fetched` at 0.456 the notice says 46. That number is kept out of live announcements, or
  // a screen reader could speak up at each step.
  return (
    <main className={styles.screen} aria-label={baseName(path)}>
      <CustomAppBar
        title={<bdi>{shortenFileName(baseName(path))}</bdi>}
        onBack={() => AnalyticLogger.logEventWithScreen(ViewFileEvent.user_click_back_view_file)}
        actions={<IconButton icon="threeDot" label={tr.more} onClick={showMenu} />}
      />
      {pdf ? (
        <div className={styles.view}>
          <OfficeView fileModel={fileModel} pdf={pdf} leave={leave} record={record} />
        </div>
      ) : (
        <div className={styles.waiting} role="status">
          <IndicatorLoading />
          {fetched === undefined ? (
            <p>{tr.loading}</p>
          ) : (
            <>
              <p aria-live="off">{tr.loadingSplash(`${Math.round(100 * fetched)}`)}</p>
              <p>{tr.officeFetching}</p>
            </>
          )}
        </div>
      )}
      <Advertisement place="bannerViewFile" />
    </main>
  );
}

interface OfficeViewProps {
  fileModel: FileModel;
  pdf: string;
  leave: () => void;
  /** Notes that the document is being read, until the returned function is called. */
  record: () => () => void;
}

function OfficeView({ fileModel, pdf, leave, record }: OfficeViewProps) {
  const [isShown, setShown] = useState(false);
  const onShown = useEffectEvent(record);
  // `record` is a new function at each render; as an effect event it stays out of the
  // dependencies, so a render doesn't count the view again. What it returns is the effect's
  // cleanup.
  useEffect(() => (isShown ? onShown() : undefined), [isShown]);
  useDefaultAppGuide(isShown, fileModel);
  const view = useRef<HTMLDivElement>(null);
  // Focus moves only while it rests on something that encloses the view, such as the body; a
  // focused button in the app bar keeps it.
  useLayoutEffect(() => {
    // Keys scroll from the start, unless something else is waiting for them.
    if (!document.activeElement!.contains(view.current)) return;
    // The viewer has to render an element with `tabindex` at once, before its document has loaded;
    // otherwise this finds null and throws.
    view.current!.querySelector<HTMLElement>("[tabindex]")!.focus({ preventScroll: true });
  }, []);
  // Props after the spread win: `useOpenPdf` turns `canShowScrollHead` off, and here it is on
  // again.
  return (
    <div ref={view} className={documentStyles.document}>
      <CvPdfViewer
        {...useOpenPdf({ file: { path: pdf } }, leave)}
        enableTextSelection={false}
        canShowScrollHead
        maxZoomLevel={largestZoom}
        onDocumentLoaded={() => setShown(true)}
      />
    </div>
  );
}
