import { useEffect, useRef, useState, useSyncExternalStore } from "react";
import { goToPlace } from "../links/go-to-place.ts";
import { CloseButton } from "../viewer-dialog.tsx";
import { useTexts } from "../viewer-texts.ts";
import { BookmarkList } from "./bookmark-list.tsx";
import type { BookmarkPanelProps } from "./bookmark-panel.tsx";
import styles from "./bookmark-view.module.css";
import type { BookmarkItem } from "./read-bookmarks.ts";

/** The diagonal, in pixels, from which on a screen has room for the panel beside the pages. */
const wideDiagonal = 1100;

/** Lists the document's outline, whose entries lead to their places. */
export function BookmarkView({ bookmarks, viewer, position, area }: BookmarkPanelProps) {
  const texts = useTexts();
  const isWide = useSyncExternalStore(position.subscribe, () => {
    const { width, height } = viewer.viewportSize;
    return Math.hypot(width, height) > wideDiagonal;
  });
  const [items, setItems] = useState<readonly BookmarkItem[]>();
  useEffect(() => {
    // What only the renderer can read has none.
    bookmarks.read().then(setItems, () => setItems([]));
  }, [bookmarks]);
  const panel = useRef<HTMLElement>(null);
  useEffect(() => {
    const pages = area.current!;
    pages.inert = true;
    panel.current!.focus();
    return () => {
      pages.inert = false;
      pages.focus({ preventScroll: true, focusVisible: false });
    };
  }, [area]);
  const close = () => bookmarks.close();
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: a tap beside the panel closes it, as its button does.
    <div
      className={isWide ? styles.barrier : styles.cover}
      onClick={({ target, currentTarget }) => target === currentTarget && close()}
      onKeyDown={({ key }) => key === "Escape" && close()}
    >
      <section
        ref={panel}
        role="dialog"
        tabIndex={-1}
        aria-label={texts.bookmarks}
        dir="auto"
        className={styles.panel}
      >
        <header className={styles.bar}>
          <h2>{texts.bookmarks}</h2>
          <CloseButton label={texts.closeBookmarks} onClick={close} />
        </header>
        {items?.length === 0 && <p className={styles.empty}>{texts.noBookmarks}</p>}
        {items && (
          <BookmarkList
            items={items}
            viewportHeight={viewer.viewportSize.height}
            onFollow={(target) => {
              close();
              goToPlace(target, viewer);
            }}
          />
        )}
      </section>
    </div>
  );
}
