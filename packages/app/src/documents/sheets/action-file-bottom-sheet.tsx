import { DefaultAppChecker } from "@paperlon/platform";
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
import { ToolsContext } from "../tool.ts";
import styles from "./action-file-bottom-sheet.module.css";
import { showFileDetailsBottomSheet } from "./file-details-bottom-sheet.tsx";

/** Offers what can be done with a document. */
export async function showActionFileBottomSheet(document: FileModel): Promise<void> {
  log("user_click_open");
  await appRouter.show((close) => (
    <ActionFileBottomSheet document={document} close={() => close()} />
  ));
}

function ActionFileBottomSheet(props: { document: FileModel; close: () => void }) {
  useScreenView("ActionFileBottomSheet");
  const tr = useL10n();
  const cubit = getCubitForFile(props.document.file.path)!;
  const current = useStateOf(cubit).find(({ id }) => id === props.document.id);
  const document = current ?? props.document;
  const tools = useContext(ToolsContext).filter((tool) => tool.isFor(document));

  const run = (event: string, action: (document: FileModel) => void) => () => {
    props.close();
    log(event);
    action(document);
  };
  return (
    <BottomSheet label={tr.more}>
      <ItemFolderWidget fileModel={document} onTapBookmark={toggleBookmark} />
      <div className={styles.actions}>
        <Action icon="rename" label={tr.rename} onTap={run("user_click_rename", renameDocument)} />
        <Action icon="share" label={tr.share} onTap={run("user_click_share", share)} />
        <Action
          icon="detail"
          label={tr.detail}
          onTap={run("user_click_detail", ({ file }) => showFileDetailsBottomSheet(file))}
        />
        {tools.map(({ icon, label, events, open }) => (
          <Action
            key={events.sheet}
            icon={icon}
            label={label(tr)}
            onTap={run(events.sheet, open)}
          />
        ))}
      </div>
      <button type="button" className={styles.delete} onClick={run("user_click_delete", remove)}>
        <Icon name="delete" />
        {tr.deleteFromDevice}
      </button>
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

function log(name: string): void {
  AnalyticLogger.logEventWithScreen({ screenName: "BottomSheetActionFile", name });
}

function share(document: FileModel): void {
  DefaultAppChecker.blockNotify();
  DeBouncer.run(() => shareDocuments([document]));
}

async function remove(document: FileModel): Promise<void> {
  if (await DialogWidget.show(L10n.tr.delete)) await deleteDocuments([document]);
}
