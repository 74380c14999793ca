import type { FileInfo } from "@paperlon/platform";
import type { PdfViewerController } from "@paperlon/viewer";
import { useEffect, useEffectEvent, useRef } from "react";
import { reportFailure, reportSaved } from "../documents/actions/document-actions.ts";
import { listWritten } from "../documents/store/file-cubits.ts";
import type { FileModel } from "../documents/store/file-model.ts";
import { FileSystemManager } from "../documents/store/file-system-manager.ts";
import { ToastUtil } from "../elements/toast.tsx";
import { L10n } from "../l10n/l10n.ts";
import { logger } from "../logger.ts";
import type { ValueCubit } from "../state/value-cubit.ts";
import { noteRecentFile } from "./record-opening.ts";

/** Who goes on for long loses no more than this when the browser or the phone dies, in milliseconds. */
const writingPause = 60_000;

/** Once so many new files were made, another program may be changing each one: no more come unasked. */
const mostCopies = 2;

/**
 * Keeps what people do to the open document in its file: whenever the page is hidden, once a minute,
 * and when the returned function is called. That says whether a file has everything now: another one,
 * which `shown` has then, when somebody else has changed the document.
 */
export function useKeptChanges(
  controller: PdfViewerController,
  shown: ValueCubit<FileModel>,
): () => Promise<boolean> {
  const copies = useRef(0);
  const hasFailed = useRef(false);
  const writeChanges = async ({ isQuiet = false } = {}): Promise<boolean> => {
    try {
      const file = await controller.writeChanges({ isOnce: isQuiet });
      hasFailed.current = false;
      if (!file) return true;
      if (file.path !== shown.state.file.path) {
        copies.current += 1;
        reportSaved(file);
      } else if (!isQuiet) {
        ToastUtil.showMess(L10n.tr.savedSuccessfully);
      }
      noteWritten(shown, file);
      return true;
    } catch (error) {
      logger.error("Changes were not written", error);
      // Who goes on has been told.
      if (!isQuiet || !hasFailed.current) reportFailure([shown.state.file.path], error);
      hasFailed.current = true;
      return false;
    }
  };
  const onHide = useEffectEvent(() => {
    if (document.hidden) void writeChanges();
  });
  const onPause = useEffectEvent(() => {
    if (copies.current < mostCopies) void writeChanges({ isQuiet: true });
  });
  useEffect(() => {
    const listener = () => onHide();
    document.addEventListener("visibilitychange", listener);
    const timer = setInterval(() => onPause(), writingPause);
    return () => {
      clearInterval(timer);
      document.removeEventListener("visibilitychange", listener);
    };
  }, []);
  return () => writeChanges();
}

function noteWritten(shown: ValueCubit<FileModel>, file: FileInfo): void {
  const isCopy = file.path !== shown.state.file.path;
  const written = listWritten(shown.state, file);
  shown.update(written);
  if (!isCopy) return;
  void FileSystemManager.markOpened(written);
  noteRecentFile(written);
}
