import { useState } from "react";
import type { PagePlace } from "../links/read-links.ts";
import styles from "./bookmark-view.module.css";
import type { BookmarkItem } from "./read-bookmarks.ts";

/** Each entry's height, in pixels. */
const rowHeight = 48;

/** Entries that are there above and below the seen ones, for the keys. */
const spareRows = 10;

/** Entries that lie deeper stand no further in, so that their titles keep some room. */
const maxIndent = 8;

interface BookmarkListProps {
  readonly items: readonly BookmarkItem[];
  readonly viewportHeight: number;
  readonly onFollow: (target: PagePlace) => void;
}

/** Outlines can have thousands of entries: only those around the seen ones have elements. */
export function BookmarkList({ items, viewportHeight, onFollow }: BookmarkListProps) {
  const [topRow, setTopRow] = useState(0);
  const start = Math.max(0, topRow - spareRows);
  const end = topRow + Math.ceil(viewportHeight / rowHeight) + spareRows;
  return (
    <div
      className={styles.scroller}
      onScroll={({ currentTarget }) => {
        setTopRow(Math.floor(currentTarget.scrollTop / rowHeight));
      }}
    >
      <ul style={{ height: items.length * rowHeight, paddingTop: start * rowHeight }}>
        {items.slice(start, end).map(({ title, level, target }, index) => (
          // biome-ignore lint/a11y/useAriaPropsSupportedByRole: items of a list may say how deep they lie.
          <li key={start + index} aria-level={level + 1} style={{ height: rowHeight }}>
            <button
              type="button"
              style={{ paddingInlineStart: 16 * (1 + Math.min(level, maxIndent)) }}
              disabled={!target}
              onClick={() => onFollow(target!)}
            >
              <span>
                <bdi>{title}</bdi>
              </span>
            </button>
          </li>
        ))}
      </ul>
    </div>
  );
}
