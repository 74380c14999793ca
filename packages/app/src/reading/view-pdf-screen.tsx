import { advertisements } from "@paperlon/platform";
import {
  type ColumnPadding,
  CvPdfViewer,
  type PdfDocumentLoadFailedDetails,
  PdfViewerController,
} from "@paperlon/viewer";
import { type RefObject, useEffect, useLayoutEffect, useRef, useState } from "react";
import { AnalyticLogger } from "../analytics/analytic-logger.ts";
import { ShellEvent } from "../analytics/app-event.ts";
import { useScreenView } from "../analytics/use-screen-view.ts";
import { DeBouncer } from "../documents/actions/de-bouncer.ts";
import { shareDocuments } from "../documents/actions/document-actions.ts";
import { showActionFileBottomSheet } from "../documents/sheets/action-file-bottom-sheet.tsx";
import { showPasswordBottomSheet } from "../documents/sheets/password-bottom-sheet.tsx";
import { printDocument } from "../documents/sheets/print-document.ts";
import type { FileModel } from "../documents/store/file-model.ts";
import { baseName } from "../documents/store/file-name.ts";
import { DialogWidget } from "../elements/dialog-widget.tsx";
import { showErrorDialog } from "../elements/error-dialog.tsx";
import { Global } from "../global.ts";
import { explainFailure } from "../l10n/failures.ts";
import { appRouter } from "../navigation/app-router.ts";
import { useBackGuard, usePageHolder, useRoute } from "../navigation/route-context.ts";
import type { Routes } from "../navigation/routes.ts";
import { useStateOf } from "../state/use-state-of.ts";
import { ValueCubit } from "../state/value-cubit.ts";
import { GoToPagePopup } from "./go-to-page-popup.tsx";
import { PageBadge } from "./page-badge.tsx";
import { PdfBottomBar, type PdfBottomBarType } from "./pdf-bottom-bar.tsx";
import { noteRecentFile, recordOpening } from "./record-opening.ts";
import { SearchToolbar } from "./search-toolbar.tsx";
import { SlidingBar } from "./sliding-bar.tsx";
import { ToggleUiCubit } from "./toggle-ui-cubit.ts";
import { useKeptChanges } from "./use-kept-changes.ts";
import styles from "./view-pdf-screen.module.css";

declare module "../navigation/routes.ts" {
  interface Routes {
    ViewPdfRoute: {
      pdfFile: FileModel;
      /** The screen took the place of another one, so that leaving it leads to the shell. */
      fromReload: boolean;
    };
  }
}

/** For so long the bars stay as a tap has left them, in milliseconds. */
const tapTime = 300;

/** Shows a PDF to be read. */
export function ViewPdfScreen({ pdfFile, fromReload }: Routes["ViewPdfRoute"]) {
  useScreenView("ViewPdfScreen");
  // Without its password a document stays closed, and a damaged one does so anyway.
  const [isShown, setShown] = useState(false);
  useEffect(() => (isShown ? recordOpening(pdfFile) : undefined), [isShown, pdfFile]);
  const { route } = useRoute();
  const toggleUi = usePageHolder(ToggleUiCubit);
  const [controller] = useState(() => new PdfViewerController());
  const [password, setPassword] = useState<string>();
  /** The document as it is now. After a wait only the holder knows. */
  const [shown] = useState(() => new ValueCubit(pdfFile));
  const current = useStateOf(shown);
  const writeChanges = useKeptChanges(controller, shown);
  const lastTap = useRef(Number.NEGATIVE_INFINITY);
  const isSearching = useRef(false);
  /** Only the first page begins below the bars. During a search they stay. */
  const moveBars = (pageNumber: number) => {
    if (isSearching.current) return;
    if (pageNumber === 1) toggleUi.show();
    else toggleUi.hide();
  };

  const document = useRef<HTMLDivElement>(null);
  const focusDocument = () => {
    document.current!.querySelector<HTMLElement>("[tabindex]")!.focus({ preventScroll: true });
  };
  // Keys scroll from the start.
  useLayoutEffect(focusDocument, []);

  const isOpen = () => appRouter.stack.state.open.includes(route);
  useBackGuard(async () => {
    const isWritten = await writeChanges();
    // Who is impatient has gone already, or is being asked.
    if (appRouter.stack.state.open.at(-1) !== route) return;
    if (isWritten || (await DialogWidget.confirmDiscard())) await leave(fromReload);
  });
  const handleDocumentLoadFailed = async ({ code }: PdfDocumentLoadFailedDetails) => {
    if (!isOpen()) return;
    if (code === "password") {
      const entered = await showPasswordBottomSheet({ type: "enter", pdfFile: pdfFile.file.path });
      if (entered !== undefined) return setPassword(entered);
    } else {
      const { title, text } = explainFailure(code);
      await showErrorDialog(title, text);
    }
    if (isOpen()) await leave(fromReload);
  };

  const print = (file: FileModel) => {
    printDocument(file, async () => {
      await writeChanges();
      return new Blob([(await controller.saveDocument()) as BlobPart]);
    });
  };
  const share = async () => {
    if (await writeChanges()) await shareDocuments([shown.state]);
  };
  const showMenu = async () => {
    // What it offers is done to the file.
    if (!(await writeChanges()) || !isOpen()) return;
    showActionFileBottomSheet(shown.state, {
      print,
      onRenamed(renamed) {
        shown.update(renamed);
        noteRecentFile(renamed);
      },
      onDeleted: () => leave(fromReload),
    });
  };
  const goToPage = async () => {
    // The dialog gives the focus back to where it was.
    focusDocument();
    const pageNumber = await GoToPagePopup.show(controller.pageCount);
    if (!pageNumber) return;
    controller.jumpToPage(pageNumber);
    moveBars(pageNumber);
  };
  const run = (type: PdfBottomBarType) => {
    if (type === "share") DeBouncer.run(share);
    else if (type === "more") showMenu();
    else if (controller.pageCount === 0) return;
    else if (type === "print") print(current);
    else goToPage();
  };

  const top = useRef<HTMLDivElement>(null);
  const bottom = useRef<HTMLDivElement>(null);
  const padding = usePadding(top, bottom);
  return (
    <main className={styles.screen} aria-label={baseName(current.file.path)}>
      <SlidingBar edge="top" ref={top}>
        <SearchToolbar
          controller={controller}
          onFocus={() => toggleUi.show()}
          onChange={(text) => {
            isSearching.current = text !== "";
          }}
          onClear={() => {
            toggleUi.toggle();
            focusDocument();
          }}
        />
      </SlidingBar>
      <div ref={document} className={styles.document}>
        <CvPdfViewer
          file={current.file.path}
          password={password}
          controller={controller}
          padding={padding}
          enableTextSelection={false}
          canShowPasswordDialog={false}
          canShowScrollHead={false}
          canShowPageLoadingIndicator={false}
          onTap={() => {
            lastTap.current = performance.now();
            toggleUi.toggle();
          }}
          onPageChanged={({ newPageNumber }) => {
            if (performance.now() - lastTap.current >= tapTime) moveBars(newPageNumber);
          }}
          onDocumentLoaded={() => setShown(true)}
          onDocumentLoadFailed={handleDocumentLoadFailed}
        />
      </div>
      <SlidingBar edge="bottom" ref={bottom} rider={<PageBadge controller={controller} />}>
        <PdfBottomBar onTap={run} />
      </SlidingBar>
    </main>
  );
}

/** The room that the first and the last page leave for the bars. */
function usePadding(
  top: RefObject<HTMLElement | null>,
  bottom: RefObject<HTMLElement | null>,
): ColumnPadding | undefined {
  const [padding, setPadding] = useState<ColumnPadding>();
  useLayoutEffect(() => {
    const bars = [top.current!, bottom.current!] as const;
    const observer = new ResizeObserver(() => {
      setPadding({ top: bars[0].offsetHeight, bottom: bars[1].offsetHeight });
    });
    for (const bar of bars) observer.observe(bar);
    return () => observer.disconnect();
  }, [top, bottom]);
  return padding;
}

/** Goes back to the lists, which are not below when the document came from outside. */
async function leave(fromReload: boolean): Promise<void> {
  if (Global.isFullAds) await advertisements.showInterstitial("interBack");
  AnalyticLogger.logEventWithScreen(ShellEvent.Enter_FROM_ViewFILE);
  if (!Global.sharedFile && !fromReload && appRouter.pageCount > 1) {
    appRouter.popUntil("ShellRoute");
  } else {
    Global.sharedFile = undefined;
    appRouter.replace("ShellRoute");
  }
}
