/*
 * Shows a bottom sheet with a document's row, the actions on it and the tools that suit it. The
 * sheet reads the document from the cubit of its file, so that it follows changes while it is
 * open. Nearly every tap runs through one helper, which closes the sheet, logs the event and only
 * then starts the action; the bookmark alone leaves the sheet open. Renaming and deleting
 * therefore go on after the sheet has been closed, and tell the screen beneath through optional
 * callbacks.
 */
import { useContext } from "react";
import { AnalyticLogger } from "../../analytics/analytic-logger.ts";
import { useScreenView } from "../../analytics/use-screen-view.ts";
import { BottomSheet } from "../../elements/bottom-sheet.tsx";
import { DialogWidget } from "../../elements/dialog-widget.tsx";
import { Icon } from "../../elements/icons/icon.tsx";
import type { IconName } from "../../elements/icons/shapes.tsx";
import { L10n, useL10n } from "../../l10n/l10n.ts";
import { appRouter } from "../../navigation/app-router.ts";
import { useStateOf } from "../../state/use-state-of.ts";
import { DeBouncer } from "../actions/de-bouncer.ts";
import {
  deleteDocuments,
  renameDocument,
  shareDocuments,
  toggleBookmark,
} from "../actions/document-actions.ts";
import { ItemFolderWidget } from "../rows/item-folder-widget.tsx";
import { getCubitForFile } from "../store/file-cubits.ts";
import type { FileModel } from "../store/file-model.ts";
import { baseName } from "../store/file-name.ts";
import { isPdf } from "../store/file-system-type.ts";
import { isSharedCopy } from "../store/shared-file.ts";
import { OffersContext } from "../tool.ts";
import styles from "./action-file-bottom-sheet.module.css";
import { showFileDetailsBottomSheet } from "./file-details-bottom-sheet.tsx";
import { printDocument } from "./print-document.ts";

/** What a screen that shows the document does its own way, or wants to hear of. */
interface ShownDocument {
  /**
   * When it is left out, `printDocument` does the work.
   */
  print?: (document: FileModel) => void;
  /**
   * It gets the model that renaming returned, and isn't called when there is none.
   */
  onRenamed?: (document: FileModel) => void;
  onDeleted?: () => void;
}

/** Offers what can be done with a document. */
export async function showActionFileBottomSheet(
  document: FileModel,
  shown: ShownDocument = {},
): Promise<void> {
  log("user_click_open");
  await appRouter.show((close) => (
    <ActionFileBottomSheet document={document} close={() => close()} {...shown} />
  ));
}

interface ActionFileBottomSheetProps extends ShownDocument {
  document: FileModel;
  close: () => void;
}

function ActionFileBottomSheet(props: ActionFileBottomSheetProps) {
  const { print = printDocument, close, onRenamed, onDeleted } = props;
  useScreenView("ActionFileBottomSheet");
  const tr = useL10n();
  // The `!` makes it a precondition that the document's path belongs to one of the cubits.
  const cubit = getCubitForFile(props.document.file.path)!;
  // The entry with the same id is newer than the prop. Once the document has left the list, the
  // prop stands in, so the sheet still has something to show.
  const current = useStateOf(cubit).find(({ id }) => id === props.document.id);
  const document = current ?? props.document;
  // It goes with its screen, whatever becomes of the document.
  const isCopy = isSharedCopy(document.file.path);
  // `sheet` is spread last, so its fields win over fields of the same name in the tool. A tool
  // without `sheet`, or one that isn't for this document, gives an empty array, which `flatMap`
  // drops.
  const tools = useContext(OffersContext).tools.flatMap(({ sheet, ...tool }) =>
    sheet?.isFor(document) ? { ...tool, ...sheet } : [],
  );
  // The groups keep this order, whatever the order of the tools. Empty ones have to go, since
  // `tools[0].row` is read as the key below. With two tools for documents and none for pictures,
  // one group remains.
  const rows = (["documents", "pictures"] as const)
    .map((row) => tools.filter((tool) => tool.row === row))
    .filter((row) => row.length > 0);

  const rename = async () => {
    const renamed = await renameDocument(document);
    if (renamed) onRenamed?.(renamed);
  };
  const remove = async () => {
    // This is taken before anything is awaited, because another screen may be on top by the time
    // the file is deleted. `run` has asked the sheet to close before this line.
    const screen = appRouter.top!;
    const fileName = baseName(document.file.path);
    // The text comes from `L10n.tr` and not from the hook's `tr`, as this runs in a handler whose
    // sheet is already closing.
    if (!(await DialogWidget.show(L10n.tr.delete, { fileName }))) return;
    if (!(await deleteDocuments([document])) || !onDeleted) return;
    // Who is impatient has gone elsewhere, or is busy above.
    if (await appRouter.comesUp(screen)) onDeleted();
  };
  // The sheet closes first, so that a dialog or sheet opened by the action isn't stacked on this
  // one. The action gets the document of the latest rendering, and its promise, if it returns one,
  // isn't awaited.
  const run = (event: string, action: (document: FileModel) => void) => () => {
    close();
    log(event);
    action(document);
  };
  return (
    <BottomSheet
      label={tr.more}
      footer={
        !isCopy && (
          <button
            type="button"
            className={styles.delete}
            onClick={run("user_click_delete", remove)}
          >
            <Icon name="delete" />
            {tr.deleteFromDevice}
          </button>
        )
      }
    >
      <ItemFolderWidget fileModel={document} onTapBookmark={isCopy ? undefined : toggleBookmark} />
      <div className={styles.actions}>
        <Action icon="rename" label={tr.rename} onTap={run("user_click_rename", rename)} />
        <Action icon="share" label={tr.share} onTap={run("user_click_share", share)} />
        {isPdf(document) && (
          <Action icon="print" label={tr.print} onTap={run("user_click_print", print)} />
        )}
        <Action
          icon="detail"
          label={tr.detail}
          onTap={run("user_click_detail", ({ file }) => showFileDetailsBottomSheet(file))}
        />
      </div>
      {rows.map((tools) => (
        <div key={tools[0].row} className={styles.actions}>
          {tools.map(({ icon, label, event, open }) => (
            <Action key={label(tr)} icon={icon} label={label(tr)} onTap={run(event, open)} />
          ))}
        </div>
      ))}
    </BottomSheet>
  );
}

function Action({ icon, label, onTap }: { icon: IconName; label: string; onTap: () => void }) {
  return (
    <button type="button" onClick={onTap}>
      <Icon name={icon} />
      <span>{label}</span>
    </button>
  );
}

/**
 * Events carry this screen name, which differs from the one that `useScreenView` gets above.
 */
function log(name: string): void {
  AnalyticLogger.logEventWithScreen({ screenName: "BottomSheetActionFile", name });
}

function share(document: FileModel): void {
  DeBouncer.run(() => shareDocuments([document]));
}
