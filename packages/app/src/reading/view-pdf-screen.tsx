import { CvPdfViewer } from "@paperlon/viewer";
import { useEffect, useLayoutEffect, useRef, useState } from "react";
import { useScreenView } from "../analytics/use-screen-view.ts";
import { DeBouncer } from "../documents/actions/de-bouncer.ts";
import { shareDocuments } from "../documents/actions/document-actions.ts";
import { showActionFileBottomSheet } from "../documents/sheets/action-file-bottom-sheet.tsx";
import { printDocument } from "../documents/sheets/print-document.ts";
import type { FileModel } from "../documents/store/file-model.ts";
import { baseName } from "../documents/store/file-name.ts";
import { useDefaultAppGuide } from "../engagement/default-app/use-default-app-guide.ts";
import { appRouter } from "../navigation/app-router.ts";
import { usePageHolder, useRoute } from "../navigation/route-context.ts";
import type { Routes } from "../navigation/routes.ts";
import { Advertisement } from "../placements/advertisement.tsx";
import { useStateOf } from "../state/use-state-of.ts";
import { ValueCubit } from "../state/value-cubit.ts";
import documentStyles from "./document.module.css";
import { DocumentCorner } from "./document-corner.tsx";
import { GoToPagePopup } from "./go-to-page-popup.tsx";
import { leaveDocument } from "./leave-document.ts";
import { useCarefulBack, useOpenPdf } from "./open-pdf.ts";
import { PdfBottomBar } from "./pdf-bottom-bar.tsx";
import { noteRecentFile, recordOpening } from "./record-opening.ts";
import { SearchToolbar } from "./search-toolbar.tsx";
import { SlidingBar, useBars } from "./sliding-bar.tsx";
import { ToggleUiCubit } from "./toggle-ui-cubit.ts";
import { useDocumentKeys } from "./use-document-keys.ts";
import { useKeptChanges } from "./use-kept-changes.ts";
import styles from "./view-pdf-screen.module.css";

declare module "../navigation/routes.ts" {
  interface Routes {
    ViewPdfRoute: { pdfFile: FileModel; password?: string | undefined };
  }
}

/** Shows a PDF to be read. */
export function ViewPdfScreen({ pdfFile, password }: Routes["ViewPdfRoute"]) {
  useScreenView("ViewPdfScreen");
  // Without its password a document stays closed, and a damaged one does so anyway.
  const [isShown, setShown] = useState(false);
  useEffect(() => (isShown ? recordOpening(pdfFile) : undefined), [isShown, pdfFile]);
  useDefaultAppGuide(isShown, pdfFile);
  const { route } = useRoute();
  /** The document as it is now. After a wait only the holder knows. */
  const [shown] = useState(() => new ValueCubit(pdfFile));
  const current = useStateOf(shown);
  const pdf = useOpenPdf(current, leaveDocument, password);
  const { controller } = pdf;
  const onLoaded = () => {
    setShown(true);
    // Nobody has looked into a document from outside before.
    if (pdf.password) shown.update(shown.state.copyWith({ isLock: true }));
  };
  const writeChanges = useKeptChanges(controller, shown);
  const lastWish = useRef(0);
  /**
   * Writes all for what the user wants to do next, and says whether it could. Nothing when they have gone
   * elsewhere meanwhile, or want something else.
   */
  const writeFirst = async () => {
    const wish = ++lastWish.current;
    const isWritten = await writeChanges();
    return lastWish.current === wish && appRouter.top === route ? isWritten : undefined;
  };
  useCarefulBack(controller, leaveDocument, writeFirst);

  const bars = usePageHolder(ToggleUiCubit);
  const { top, bottom, padding } = useBars();
  const document = useRef<HTMLDivElement>(null);
  const findPages = () => document.current!.querySelector<HTMLElement>("[tabindex]")!;
  const focusDocument = () => findPages().focus({ preventScroll: true });
  // Keys scroll from the start.
  useLayoutEffect(focusDocument, []);

  // Also during a search the bars would hide where a page begins.
  const showPageStart = () => bars.update(controller.pageNumber === 1);
  const goToPage = async () => {
    // The dialog gives the focus back to where it was.
    focusDocument();
    const pageNumber = await GoToPagePopup.show(controller.pageCount);
    if (!pageNumber) return;
    controller.jumpToPage(pageNumber);
    showPageStart();
  };
  const print = (file: FileModel) => {
    printDocument(file, async () => {
      await writeFirst();
      return new Blob([(await controller.saveDocument()) as BlobPart]);
    });
  };
  const printShown = () => {
    if (controller.pageCount > 0) print(current);
  };
  useDocumentKeys({
    search() {
      const field = top.current!.querySelector("input")!;
      field.focus();
      field.select();
    },
    print: printShown,
    scroll(event) {
      // The viewer's own buttons lie on the pages, or in dialogs above them.
      if (document.current!.contains(event.target as Node)) return;
      findPages().dispatchEvent(new KeyboardEvent(event.type, event));
    },
  });
  /** For what works on the file. */
  const getWritten = async () => ((await writeFirst()) ? shown.state : undefined);
  const edit = async () => {
    const written = await getWritten();
    if (!written) return;
    const { offsetHeight } = top.current!;
    // What is seen below the bar is also seen there, below one of the same height.
    const offset = controller.scrollOffset.y + offsetHeight / controller.zoomLevel - offsetHeight;
    void appRouter.push("EditPdfRoute", {
      pdfFile: written,
      password: pdf.password,
      // The bar at the bottom is higher there, and would cover the end.
      top: controller.isAtEnd ? Number.POSITIVE_INFINITY : offset,
    });
  };
  const share = async () => {
    const written = await getWritten();
    if (written) await shareDocuments([written]);
  };
  const showMenu = async () => {
    // What it offers is done to the file.
    const written = await getWritten();
    if (!written) return;
    void showActionFileBottomSheet(written, {
      print,
      onRenamed(renamed) {
        shown.update(renamed);
        noteRecentFile(renamed);
      },
      onDeleted: leaveDocument,
    });
  };
  return (
    <main className={styles.screen} aria-label={baseName(current.file.path)}>
      <SlidingBar edge="top" ref={top}>
        <SearchToolbar
          controller={controller}
          onFocus={() => bars.show()}
          onChange={(text) => {
            bars.isSearching = text !== "";
          }}
          onClear={() => {
            bars.toggle();
            focusDocument();
          }}
        />
      </SlidingBar>
      <div ref={document} className={documentStyles.document}>
        <CvPdfViewer
          {...pdf}
          padding={padding}
          enableTextSelection={false}
          onTap={() => bars.tap()}
          onPageChanged={({ newPageNumber }) => bars.followPage(newPageNumber)}
          onLinkFollowed={showPageStart}
          onDocumentLoaded={onLoaded}
        />
      </div>
      <SlidingBar
        edge="bottom"
        ref={bottom}
        rider={<DocumentCorner controller={controller} getDocument={getWritten} />}
      >
        <PdfBottomBar
          actions={{
            page: () => controller.pageCount > 0 && goToPage(),
            editPdf: edit,
            print: printShown,
            share: () => DeBouncer.run(share),
            more: showMenu,
          }}
        />
        <Advertisement place="bannerViewFile" />
      </SlidingBar>
    </main>
  );
}
