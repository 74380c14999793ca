import { PdfSize } from "@paperlon/engine";
import { keyboard } from "@paperlon/platform";
import {
  useCallback,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useRef,
  useState,
  useSyncExternalStore,
} from "react";
import { StickyNoteDialog } from "./annotations/sticky-note-dialog.tsx";
import { TextMarkupAnnotation } from "./annotations/text-markup-annotation.ts";
import { BookmarkPanel } from "./bookmarks/bookmark-panel.tsx";
import styles from "./cv-pdf-viewer.module.css";
import { type CvPdfViewerOptions, CvPdfViewerState } from "./cv-pdf-viewer-state.ts";
import type { DocumentView } from "./document-view.ts";
import { ListDialog } from "./forms/list-dialog.tsx";
import { moveFocus } from "./forms/move-focus.ts";
import { takers } from "./hands.ts";
import { LinkDialog } from "./links/link-dialog.tsx";
import { PageLayers } from "./page-layers.tsx";
import { type PageBuilder, type PageToCover, PdfPageView } from "./pages/pdf-page-view.tsx";
import { PasswordDialog } from "./password/password-dialog.tsx";
import { ScrollHead } from "./scrolling/scroll-head.tsx";
import { SearchStatus } from "./text/search-status.tsx";
import { SelectionMenu } from "./text/selection-menu.tsx";
import "./theme/theme.css";
import { ViewerContext } from "./viewer-context.ts";
import { englishTexts, TextsContext, type ViewerTexts } from "./viewer-texts.ts";

export interface CvPdfViewerProps extends CvPdfViewerOptions {
  /** Whether a page shows that it waits for its bitmap; true unless said otherwise. */
  readonly canShowPageLoadingIndicator?: boolean | undefined;
  /** Whether the current page's number shows at the edge, to be dragged; true unless said otherwise. */
  readonly canShowScrollHead?: boolean | undefined;
  /** Whether the place in the document shows while the scroll head is dragged; true unless said otherwise. */
  readonly canShowScrollStatus?: boolean | undefined;
  /** Whether a menu shows beside selected text; true unless said otherwise. */
  readonly canShowTextSelectionMenu?: boolean | undefined;
  readonly pageBuilder?: PageBuilder | undefined;
  /** What the viewer says; English unless given. */
  readonly texts?: ViewerTexts | undefined;
}

/** Shows a PDF file of the phone's storage, to be scrolled and zoomed. */
export function CvPdfViewer(props: CvPdfViewerProps) {
  const [state] = useState(() => new CvPdfViewerState());
  // Every configuration counts, also one that looks the same: the file may have changed.
  useEffect(() => state.update(props));
  const onReturn = useEffectEvent(() => {
    if (!document.hidden) state.update(props);
  });
  useEffect(() => {
    // Most often it changes while people are elsewhere.
    const listener = () => onReturn();
    document.addEventListener("visibilitychange", listener);
    return () => document.removeEventListener("visibilitychange", listener);
  }, []);
  useEffect(() => () => state.dispose(), [state]);
  return (
    <TextsContext value={props.texts ?? englishTexts}>
      <ViewerArea {...props} state={state} />
    </TextsContext>
  );
}

function ViewerArea(props: CvPdfViewerProps & { readonly state: CvPdfViewerState }) {
  const {
    state,
    file,
    padding,
    canShowPageLoadingIndicator = true,
    canShowScrollHead = true,
    canShowScrollStatus = true,
    canShowTextSelectionMenu = true,
    pageBuilder,
  } = props;
  const { view } = state;
  const content = useSyncExternalStore(state.subscribe, state.getContent);
  const area = useRef<HTMLDivElement>(null);
  const pages = useRef<HTMLDivElement>(null);
  useEffect(() => view.hands.follow(area.current!), [view]);
  useEffect(() => followSize(area.current!, view), [view]);
  useLayoutEffect(() => {
    if (typeof content === "object") view.place(pages.current!, content);
  }, [view, content]);
  const isShown = typeof content === "object";
  const opened = state.document;
  const cover = useCallback(
    (page: PageToCover) => opened && <PageLayers {...page} viewer={view} document={opened} />,
    [view, opened],
  );
  useEffect(() => {
    // Keys work at once, unless something else is waiting for them.
    if (isShown && document.activeElement === document.body) {
      area.current!.focus({ preventScroll: true, focusVisible: false });
    }
  }, [isShown]);
  return (
    <ViewerContext value={view}>
      <div className={styles.viewer}>
        <section
          ref={area}
          className={styles.area}
          // biome-ignore lint/a11y/noNoninteractiveTabindex: keys scroll and zoom the pages.
          tabIndex={0}
          aria-label={file.slice(file.lastIndexOf("/") + 1)}
          onKeyDown={(event) => {
            if (!opened) return;
            opened.history.keyDown(event.nativeEvent);
            opened.selection.keyDown(event.nativeEvent);
            moveFocus(event, opened.form, view);
          }}
          onClick={({ target, currentTarget, detail }) => {
            // The view hears of all other taps. Keys click without a count.
            const isTaken = (target as Element).closest(takers) !== currentTarget;
            if (isTaken && detail > 0) opened?.endSelection();
          }}
          onCopy={({ nativeEvent }) => opened?.selection.copy(nativeEvent)}
        >
          {isShown && opened && (
            <div ref={pages} className={styles.pages}>
              {content.views.map((page) => (
                <PdfPageView
                  key={page.pageNumber}
                  view={page}
                  grid={content.grid}
                  origin={content.origin}
                  canShowLoadingIndicator={
                    canShowPageLoadingIndicator &&
                    Math.abs(page.pageNumber - content.currentPage) <= 1
                  }
                  rotations={opened.rotations}
                  cover={cover}
                  pageBuilder={pageBuilder}
                />
              ))}
            </div>
          )}
        </section>
        {/* Panels and dialogs stand here, beside the pages: they have hands and keys to themselves. */}
        {isShown && opened && (
          <>
            {canShowScrollHead && (
              <ScrollHead
                viewer={view}
                position={state.controller}
                canShowScrollStatus={canShowScrollStatus}
                onAsk={() => opened.selection.clear()}
              />
            )}
            <SearchStatus search={opened.search} />
            {canShowTextSelectionMenu && (
              <SelectionMenu
                selection={opened.selection}
                viewer={view}
                position={state.controller}
                onMark={(type) => {
                  const mark = new TextMarkupAnnotation(type, opened.selection.lines);
                  state.controller.addAnnotation(mark);
                }}
              />
            )}
            <BookmarkPanel
              bookmarks={opened.bookmarks}
              viewer={view}
              position={state.controller}
              area={area}
            />
            <LinkDialog links={opened.links} />
            <ListDialog form={opened.form} />
            <StickyNoteDialog annotations={opened.annotations} />
          </>
        )}
        <PasswordDialog prompt={state.passwordPrompt} />
        {content === "loading" && (
          <div className={styles.progress} style={{ top: padding?.top }} role="progressbar" />
        )}
      </div>
    </ViewerContext>
  );
}

function followSize(element: HTMLElement, view: DocumentView): () => void {
  const listeners = new AbortController();
  let size = new PdfSize(0, 0);
  /** Without what the phone's keyboard covers, so that the last page can be scrolled above it. */
  const update = () => {
    const { width, height } = size;
    const { bottom } = element.getBoundingClientRect();
    const covered =
      keyboard.getHeight() && Math.max(0, bottom - innerHeight + keyboard.getHeight());
    view.resize(new PdfSize(width, Math.max(0, height - covered)), devicePixelRatio);
  };
  const observer = new ResizeObserver(([{ contentRect }]) => {
    size = new PdfSize(contentRect.width, contentRect.height);
    update();
  });
  observer.observe(element);
  const ignoreKeyboard = keyboard.subscribe(update);
  // Another screen or the browser's zoom changes the pixels, but not always the size.
  const followRatio = () => {
    update();
    const isSame = matchMedia(`(resolution: ${devicePixelRatio}dppx)`);
    isSame.addEventListener("change", followRatio, { once: true, signal: listeners.signal });
  };
  followRatio();
  return () => {
    observer.disconnect();
    ignoreKeyboard();
    listeners.abort();
  };
}
