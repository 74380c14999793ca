/*
 * Leads through two stages on one screen: picking files from a list, then putting them in order. A
 * cubit held for the page keeps the stage, the chosen files and the paths still being looked at,
 * so the choice outlasts a change of stage. Each tap on a file goes through `toggle`, which asks
 * for access and gives the cubit either what opens the file or nothing. The footer button moves
 * from picking to ordering, and from there starts the task that writes the new file.
 */
import { type FileInfo, TaskRunner } from "@paperlon/platform";
import type { DocumentFile } from "@paperlon/viewer/tasks";
import { useEffect, useEffectEvent } from "react";
import { AnalyticLogger } from "../../analytics/analytic-logger.ts";
import { events } from "../../analytics/app-event.ts";
import { useScreenView } from "../../analytics/use-screen-view.ts";
import { SelectableRow } from "../../documents/rows/selectable-row.tsx";
import { baseName } from "../../documents/store/file-name.ts";
import { Button } from "../../elements/button.tsx";
import { CustomAppBar } from "../../elements/custom-app-bar.tsx";
import { IconButton } from "../../elements/icon-button.tsx";
import { DragHandle, ReorderableList } from "../../elements/reorderable-list.tsx";
import { showToast, ToastUtil } from "../../elements/toast.tsx";
import { explainFailure, explainOutage } from "../../l10n/failures.ts";
import { L10n, useL10n } from "../../l10n/l10n.ts";
import { appRouter } from "../../navigation/app-router.ts";
import { usePageHolder, useRoute } from "../../navigation/route-context.ts";
import type { Routes } from "../../navigation/routes.ts";
import { Advertisement } from "../../placements/advertisement.tsx";
import { useStateOf } from "../../state/use-state-of.ts";
import { askForAccess, type PdfAccess } from "../../steps/ask-for-access.ts";
import { PdfItem } from "../../steps/picker/pdf-item.tsx";
import { PdfListCubit } from "../../steps/picker/pdf-list-cubit.ts";
import { PdfPicker } from "../../steps/picker/pdf-picker.tsx";
import { makeNewFile } from "../../steps/result/make-new-file.ts";
import { useToolBack } from "../../steps/use-tool-back.ts";
import type { toolTasks } from "../tasks.ts";
import { MergePdfCubit } from "./merge-pdf-cubit.ts";
import styles from "./merge-pdf-screen.module.css";

declare module "../../navigation/routes.ts" {
  interface Routes {
    MergePdfRoute: {
      /** The file to begin with, if there is one. */
      pdfFile: FileInfo | undefined;
    };
  }
}

const MergePdfEvent = events("MergePdfScreen", [
  "user_click_add_file_merge",
  "user_click_button_merge",
]);

const tasks = new TaskRunner<typeof toolTasks>();

/** Joins PDFs into a new one: the user picks them, then puts them in order. */
export function MergePdfScreen({ pdfFile }: Routes["MergePdfRoute"]) {
  useScreenView("MergePdfScreen");
  const tr = useL10n();
  const merging = usePageHolder(MergePdfCubit);
  const list = usePageHolder(PdfListCubit);
  const { isMerging, selectedFiles, awaitedPaths } = useStateOf(merging);
  const { route } = useRoute();
  // The cubit calls the function given here when the tap's turn comes in its queue. If a second
  // tap has taken the file back by then, it isn't called at all.
  const toggle = (file: FileInfo, refuse: Refuse) =>
    merging.toggleSelection(file, async () => {
      // Its turn may come when the user has left, or doesn't want it any more.
      const isAwaited = async () => (await appRouter.comesUp(route)) && merging.isExistFile(file);
      // An object means that the file can be opened, and carries its password if there is one.
      // Otherwise it is a word for the reason, such as "refused" or "damaged".
      const access = await askForAccess(file.path, isAwaited, { isSelecting: true });
      if (typeof access === "object") return access;
      // Asked again because time has passed: whoever has left the screen or taken the file back
      // gets no message about it.
      if (await isAwaited()) refuse(access, merging);
      // Makes the cubit drop the path from the awaited ones without choosing the file.
      return undefined;
    });
  // `toggle` is made anew on each render. As an effect event it stays out of the dependencies
  // below, and the effect still calls the latest one.
  const begin = useEffectEvent((file: FileInfo) => toggle(file, refuseFirst));
  useEffect(() => {
    list.fetchPdf({ file: pdfFile });
    // Toggling a file that is already there would take it out, so a further run of this effect
    // must not begin again.
    if (pdfFile && !merging.isExistFile(pdfFile)) begin(pdfFile);
  }, [list, merging, pdfFile]);
  useEffect(() => appRouter.taps.show(isMerging), [isMerging]);
  useToolBack();

  const addFiles = () => {
    // Changes the stage alone: the files and their order are still there when the user comes back.
    merging.toggleMerge();
    AnalyticLogger.logEventWithScreen(MergePdfEvent.user_click_add_file_merge);
  };
  // Each tap counts at once. Nothing is merged without a file that is still looked at.
  const count = selectedFiles.length + awaitedPaths.length;
  // One chosen and one awaited file count as 2, which is enough to go on to ordering. Merging
  // itself has to wait until the awaited one is either chosen or dropped.
  const isEnough = count >= 2 && !(isMerging && awaitedPaths.length > 0);
  const goOn = () => {
    // The search is cleared even when the tap leads no further.
    list.searchPdf("");
    // The button only looks faint and can still be tapped, so the condition has to be checked here
    // too.
    if (!isEnough) return;
    if (isMerging) merge(merging);
    else merging.toggleMerge();
  };
  return (
    <main className={styles.screen}>
      <CustomAppBar
        title={tr.mergePDF}
        actions={
          isMerging && (
            <IconButton icon="add" label={tr.add} className={styles.add} onClick={addFiles} />
          )
        }
      />
      {isMerging ? (
        <ReorderableList
          items={selectedFiles}
          keyOf={({ file }) => file.path}
          onReorder={(oldIndex, newIndex) => merging.reorderFiles(oldIndex, newIndex)}
        >
          {({ file }) => <OrderedRow file={file} onRemove={() => merging.removeFile(file)} />}
        </ReorderableList>
      ) : (
        <PdfPicker guide={tr.guideMerge}>
          {({ file, isLock }) => (
            <SelectableRow
              isSelected={merging.isExistFile(file)}
              onTap={() => toggle(file, refuse)}
            >
              <PdfItem file={file} isLocked={isLock} />
            </SelectableRow>
          )}
        </PdfPicker>
      )}
      <footer className={styles.footer}>
        <Button look={isEnough ? "filled" : "faint"} onClick={goOn}>
          {isMerging ? tr.merge : `${tr.next} (${tr.file(count)})`}
        </Button>
      </footer>
      {isMerging && <Advertisement place="bannerAll" />}
    </main>
  );
}

function OrderedRow({ file, onRemove }: { file: FileInfo; onRemove: () => void }) {
  const tr = useL10n();
  // Names the file in the labels of both the handle and the remove button, which tells the rows
  // apart for screen readers.
  const name = baseName(file.path);
  return (
    <div className={styles.row}>
      <DragHandle name={name} />
      <div className={styles.item}>
        <PdfItem file={file} />
      </div>
      <IconButton icon="delete" size={20} label={`${tr.unSelect}: ${name}`} onClick={onRemove} />
    </div>
  );
}

/** Hears why a file can't be merged. */
type Refuse = (reason: Exclude<PdfAccess, DocumentFile>, merging: MergePdfCubit) => void;

/**
 * A refusal passes in silence; the other reasons are put into words.
 */
const refuse: Refuse = (reason) => {
  if (reason !== "refused") ToastUtil.showMess(explainFailure(reason).text);
};

/** The same for the file that the tool was opened for. Without any there is nothing to do here. */
const refuseFirst: Refuse = (reason, { state: { selectedFiles, awaitedPaths } }) => {
  // Others may have been picked while it was read.
  const isOnly = selectedFiles.length + awaitedPaths.length === 1;
  // The refused file is still among the awaited paths, as the cubit removes it only after the look
  // is over. A sum of 1 therefore means that nothing else was picked, and the screen closes.
  if (reason === "refused" && isOnly) appRouter.pop();
  if (reason === "damaged") showToast(`${L10n.tr.anError}${explainFailure(reason).text}`);
  if (reason === "unreachable") showToast(explainFailure(reason).text);
};

function merge(merging: MergePdfCubit): void {
  const { tr } = L10n;
  AnalyticLogger.logEventWithScreen(MergePdfEvent.user_click_button_merge);
  void makeNewFile({
    name: tr.mergePDF,
    // The sources are read from the cubit when `make` is called and not at the tap, so the order
    // at that moment counts.
    make: (fileName) => tasks.run("mergePdf", { sources: merging.state.selectedFiles, fileName }),
    title: tr.mergePdfSuccess,
    // The task isn't followed file by file, so the message can't name the one that failed. Apart
    // from outages, it just suggests another file.
    onFailure: (error) => showToast(explainOutage(error) ?? tr.tryAnotherFile),
  });
}
