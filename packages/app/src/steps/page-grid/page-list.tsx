/*
 * Draws the pages held by the grid cubit as tiles that can be reordered, and sends what the user
 * does back to it. State comes down through `useStateOf`; taps, drags and answers from the preview
 * call the cubit, whose update then brings new pages back here. A page is known by its index in
 * the file, not its place in the list, so its selection and picture stay with it when it moves.
 */
import { memo } from "react";
import { AnalyticLogger } from "../../analytics/analytic-logger.ts";
import { IconButton } from "../../elements/icon-button.tsx";
import { Icon } from "../../elements/icons/icon.tsx";
import { IndicatorLoading } from "../../elements/indicator-loading.tsx";
import { ReorderableList } from "../../elements/reorderable-list.tsx";
import { useL10n } from "../../l10n/l10n.ts";
import { usePageHolder } from "../../navigation/route-context.ts";
import { useStateOf } from "../../state/use-state-of.ts";
import { showImagePreviewDialog } from "./image-preview-dialog.tsx";
import styles from "./page-list.module.css";
import { type PageModel, PdfGridCubit } from "./pdf-grid-cubit.ts";
import { SplitPdfEvent } from "./split-pdf-event.ts";

/** So many pages are there before their pictures are. */
const mostPlaceholders = 9;

/** The pages of the screen's `PdfGridCubit`. They are tapped to be selected, and dragged. */
export function PageList() {
  const tr = useL10n();
  const grid = usePageHolder(PdfGridCubit);
  const { status, pages, error } = useStateOf(grid);
  if (status === "preparing") {
    return (
      <div className={styles.notice}>
        <IndicatorLoading />
      </div>
    );
  }
  if (status === "error") return <p className={styles.notice}>{error}</p>;
  // A failed page counts as made too, since "failed" is truthy. With 40 pages and 6 of them done,
  // 6 + 9 = 15 tiles are listed. The slice starts at 0, so the indexes from a drag also hold for
  // the cubit's whole list.
  const made = pages.filter(({ picture }) => picture).length;
  return (
    <ReorderableList
      items={pages.slice(0, made + mostPlaceholders)}
      keyOf={({ pageIndex }) => `${pageIndex}`}
      onReorder={(from, to) => grid.reorderPage(from, to)}
      grid={styles.grid}
    >
      {(page) => <PageTile page={page} grid={grid} label={`${tr.page} ${page.pageIndex + 1}`} />}
    </ReorderableList>
  );
}

interface PageTileProps {
  page: PageModel;
  grid: PdfGridCubit;
  label: string;
}

/**
 * `memo` pays off because the cubit keeps the object of a page that it doesn't change: one toggled
 * page redraws one tile. Changing a page in place would leave its tile stale.
 */
const PageTile = memo(function PageTile({ page, grid, label }: PageTileProps) {
  const tr = useL10n();
  const { pageIndex, isSelected, picture } = page;
  const select = () => {
    const { user_select_page_split, user_unSelect_page_split } = SplitPdfEvent;
    // `isSelected` is still the state before the tap, so the event names what the tap is about to
    // do.
    const event = isSelected ? user_unSelect_page_split : user_select_page_split;
    AnalyticLogger.logEventWithScreen(event);
    grid.toggleSelection(pageIndex);
  };
  const zoom = async (address: string) => {
    const answer = await showImagePreviewDialog({ address, isSelected, label });
    // Undefined means the preview was cancelled. Any other answer is the opposite of the
    // `isSelected` passed in, so a toggle gets there.
    if (answer !== undefined) grid.toggleSelection(pageIndex);
  };
  return (
    <div className={`${styles.tile} ${isSelected ? styles.selected : ""}`} data-row>
      {/* biome-ignore lint/a11y/useSemanticElements: a native check box can't hold a picture */}
      <button
        type="button"
        role="checkbox"
        aria-checked={isSelected}
        aria-label={label}
        tabIndex={-1}
        className={`${styles.page} ${picture ? "" : styles.awaited}`}
        onClick={select}
      >
        {picture === "failed" && <span className={styles.failure}>{tr.pageNotShown}</span>}
        {typeof picture === "object" && (
          <img src={picture.address} alt="" decoding="async" draggable={false} />
        )}
        <Icon name={isSelected ? "checkBoxOn" : "checkBoxOff"} />
        <span className={styles.number}>{pageIndex + 1}</span>
      </button>
      {typeof picture === "object" && (
        <IconButton
          icon="zoomIn"
          size={20}
          label={`${tr.preview}: ${label}`}
          tabIndex={-1}
          className={styles.zoom}
          onClick={() => zoom(picture.address)}
        />
      )}
    </div>
  );
});
