/*
 * Lets the user tick documents and delete or share them together. The ticks are paths in a
 * SelectionCubit, while the documents come from the store, narrowed to what the opening tab lists.
 * The title, the check box, the guard and both actions work on the overlap of the two, so a
 * document that has left the store no longer counts even if its path is still ticked. Sorting
 * serves the display alone.
 */
import { useCallback, useMemo } from "react";
import { useScreenView } from "../../analytics/use-screen-view.ts";
import { DeBouncer } from "../../documents/actions/de-bouncer.ts";
import { deleteDocuments, shareDocuments } from "../../documents/actions/document-actions.ts";
import { EmptyData } from "../../documents/rows/empty-data.tsx";
import { FileList } from "../../documents/rows/file-list.tsx";
import { CheckBoxRow } from "../../documents/rows/selectable-row.tsx";
import { useSorted } from "../../documents/rows/use-sorted.ts";
import { valueCubit } from "../../documents/store/all-file-cubit.ts";
import type { FileModel } from "../../documents/store/file-model.ts";
import { baseName } from "../../documents/store/file-name.ts";
import { reloadDocuments } from "../../documents/store/scans.ts";
import type { TabBarType } from "../../documents/store/tab-bar-type.ts";
import { DialogWidget } from "../../elements/dialog-widget.tsx";
import { IconButton } from "../../elements/icon-button.tsx";
import { Icon } from "../../elements/icons/icon.tsx";
import { LoadingOverlay } from "../../elements/loading-overlay.tsx";
import { useL10n } from "../../l10n/l10n.ts";
import { appRouter } from "../../navigation/app-router.ts";
import type { BottomTab } from "../../navigation/bottom-tab-cubit.ts";
import { useBackGuard, usePageHolder } from "../../navigation/route-context.ts";
import type { Routes } from "../../navigation/routes.ts";
import { Advertisement } from "../../placements/advertisement.tsx";
import { useStateOf } from "../../state/use-state-of.ts";
import { listedFiles } from "../lists/listed-files.ts";
import styles from "./document-select-screen.module.css";
import { SelectionCubit } from "./selection-cubit.ts";

/**
 * The tab travels with the kind because listedFiles needs it to choose between bookmarked, recent
 * and all documents.
 */
declare module "../../navigation/routes.ts" {
  interface Routes {
    DocumentSelectRoute: { tabBarType: TabBarType; tab: BottomTab };
  }
}

/** Deletes or shares several documents at once, of those that the page lists from which it was opened. */
export function DocumentSelectScreen({ tabBarType, tab }: Routes["DocumentSelectRoute"]) {
  useScreenView("DocumentSelectScreen");
  const tr = useL10n();
  const all = useStateOf(valueCubit(tabBarType));
  const files = useMemo(() => listedFiles(tab, all), [tab, all]);
  const sorted = useSorted(files);
  const selection = usePageHolder(SelectionCubit);
  const paths = useStateOf(selection);
  // Stays the same function between renders, so ticking one row does not give all the others a new
  // onTap.
  const toggle = useCallback((file: FileModel) => selection.toggleSelection(file), [selection]);
  // With three ticked paths, one of whose documents is gone, this holds two, and the title and the
  // delete dialog both say two.
  const selected = selection.selectedFiles(files);
  // False for an empty list, so the box is not shown as ticked when there is nothing to tick.
  const isCheckAll = selection.isCheckAll(files);
  const isNothingSelected = selected.length === 0;

  const discard = async () => {
    if (await DialogWidget.confirmDiscard()) appRouter.pop();
  };
  // Leaving asks first only while something is ticked; with undefined there is no question.
  useBackGuard(isNothingSelected ? undefined : discard);

  // Both buttons keep the focus when nothing is selected any more.
  const share = () => {
    // The check is needed here because aria-disabled, unlike disabled, still lets clicks through.
    if (!isNothingSelected) DeBouncer.run(() => shareDocuments(selected));
  };
  // Works throughout on the selection as it was at the click, so the documents deleted are the
  // ones the dialog counted, even if the store changes while it is open.
  const remove = async () => {
    if (isNothingSelected) return;
    const fileCount = selected.length;
    // One document is called by its name; for three, fileName stays undefined and the dialog gets
    // only the number.
    const fileName = fileCount === 1 ? baseName(selected[0].file.path) : undefined;
    if (!(await DialogWidget.show(tr.delete, { fileCount, fileName }))) return;
    LoadingOverlay.show();
    // The overlay goes whether the deletion succeeds or fails, so it cannot stay over the screen.
    await deleteDocuments(selected).finally(() => LoadingOverlay.hide());
    // Not awaited, as nothing here follows it. Once the deleted documents leave the store,
    // selected becomes empty by itself, and with it the guard is lifted.
    void reloadDocuments();
  };
  return (
    <div className={styles.screen}>
      <header className={styles.bar}>
        <IconButton icon="close" label={tr.cancel} onClick={() => appRouter.maybePop()} />
        <h1>{tr.selected(selected.length)}</h1>
        <IconButton
          icon={isCheckAll ? "checkBoxOn" : "checkBoxOff"}
          className={isCheckAll ? styles.checked : styles.unchecked}
          role="checkbox"
          aria-checked={isCheckAll}
          label={tr.all}
          onClick={() => selection.toggleCheckAll(files)}
        />
      </header>
      {files.length === 0 ? (
        <EmptyData />
      ) : (
        <FileList files={sorted}>
          {(file) => (
            <CheckBoxRow fileModel={file} isSelected={paths.has(file.file.path)} onTap={toggle} />
          )}
        </FileList>
      )}
      <footer className={styles.actions}>
        <button type="button" aria-disabled={isNothingSelected} onClick={remove}>
          <Icon name="delete" />
          {tr.delete}
        </button>
        <button type="button" aria-disabled={isNothingSelected} onClick={share}>
          <Icon name="share" />
          {tr.share}
        </button>
      </footer>
      <Advertisement place="bannerAll" />
    </div>
  );
}
