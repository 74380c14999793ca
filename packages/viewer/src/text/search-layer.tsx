/*
 * Draws a search's matches over a page's content as two SVG paths, one for the current match and
 * one for the rest. It subscribes to the search and the selection, and packed rectangles become
 * path data on each render that shows marks.
 */
import { useSyncExternalStore } from "react";
import { type PageLayerProps, PointsBox } from "../document/page-layer.tsx";
import type { PageMatches } from "./find-text.ts";
import { markPath } from "./mark-path.ts";
import { boxAt } from "./packing.ts";
import styles from "./search-layer.module.css";
import type { TextSearch } from "./text-search.ts";
import type { TextSelection } from "./text-selection.ts";

interface SearchLayerProps extends PageLayerProps {
  readonly search: TextSearch;
  readonly selection: TextSelection;
}

/** Marks where a search has found its text, the current match more strongly. */
export function SearchLayer({ search, selection, geometry, children }: SearchLayerProps) {
  const { pageNumber, size } = geometry;
  // React compares snapshots by identity, so matchesOn has to return the same object until the
  // matches change.
  const matches = useSyncExternalStore(search.subscribe, () => search.matchesOn(pageNumber));
  const current = useSyncExternalStore(search.subscribe, () => search.currentOn(pageNumber));
  // One kind of mark at a time.
  const hasSelection = useSyncExternalStore(selection.subscribe, () => !!selection.current);
  if (!matches || hasSelection) return children;
  return (
    <>
      {children}
      <PointsBox geometry={geometry}>
        {/* One drawing, whatever their number. */}
        <svg {...size} aria-hidden="true" className={styles.matches}>
          <path className={styles.other} d={outline(matches, (index) => index !== current)} />
          <path className={styles.current} d={outline(matches, (index) => index === current)} />
        </svg>
      </PointsBox>
    </>
  );
}

function outline({ bounds, starts }: PageMatches, isWanted: (match: number) => boolean): string {
  let path = "";
  let match = 0;
  for (let index = 0; 4 * index < bounds.length; index++) {
    // One step is enough while every match has a rectangle. With starts 0, 2, 3, rectangles 0 and
    // 1 belong to match 0, and 2 to match 1. Past the last start the comparison with undefined is
    // false, so match stays.
    if (index >= starts[match + 1]) match++;
    if (isWanted(match)) path += markPath(boxAt(bounds, index));
  }
  return path;
}
