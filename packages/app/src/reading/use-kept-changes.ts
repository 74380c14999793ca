import type { PdfViewerController } from "@paperlon/viewer";
import { useEffect, useEffectEvent } from "react";
import { reportFailure } from "../documents/actions/document-actions.ts";
import { getCubitForFile } from "../documents/store/file-cubits.ts";
import type { FileModel } from "../documents/store/file-model.ts";
import { showToast } from "../elements/toast.tsx";
import { L10n } from "../l10n/l10n.ts";
import { logger } from "../logger.ts";

/**
 * Keeps what people do to the open document in its file: whenever the page is hidden, and when the
 * returned function is called. That says whether the file has everything now.
 */
export function useKeptChanges(
  controller: PdfViewerController,
  document: FileModel,
  onWritten: (document: FileModel) => void,
): () => Promise<boolean> {
  const writeChanges = async (): Promise<boolean> => {
    const { path } = document.file;
    try {
      const file = await controller.writeChanges();
      if (!file) return true;
      const written = document.copyWith({ file });
      getCubitForFile(path)?.updateFile(written);
      onWritten(written);
      showToast(L10n.tr.savedSuccessfully);
      return true;
    } catch (error) {
      logger.error("Changes were not written", error);
      reportFailure([path], error);
      return false;
    }
  };
  const onHide = useEffectEvent(() => {
    if (window.document.hidden) void writeChanges();
  });
  useEffect(() => {
    const listeners = new AbortController();
    const { signal } = listeners;
    window.document.addEventListener("visibilitychange", () => onHide(), { signal });
    // The browser asks whether to leave.
    const warn = (event: Event) => controller.isUnwritten && event.preventDefault();
    addEventListener("beforeunload", warn, { signal });
    return () => listeners.abort();
  }, [controller]);
  return writeChanges;
}
