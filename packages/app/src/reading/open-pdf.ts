import type { FileInfo } from "@paperlon/platform";
import { type PdfDocumentLoadFailedDetails, PdfViewerController } from "@paperlon/viewer";
import { useEffect, useMemo, useState } from "react";
import { showPasswordBottomSheet } from "../documents/sheets/password-bottom-sheet.tsx";
import { notePassword } from "../documents/store/known-passwords.ts";
import { DialogWidget } from "../elements/dialog-widget.tsx";
import { explainFailure } from "../l10n/failures.ts";
import { useL10n } from "../l10n/l10n.ts";
import { appRouter } from "../navigation/app-router.ts";
import { useBackGuard, useRoute } from "../navigation/route-context.ts";
import { useRefusal, useReturn } from "./use-refusal.ts";
import { findViewerTexts } from "./viewer-texts.ts";

/**
 * What a screen hands to its `CvPdfViewer` to show a PDF. It asks for the password, unless the one
 * that is known opens it. Where a document stays closed, the user hears why, and `leave` is called.
 */
export function useOpenPdf(
  { file }: { readonly file: Pick<FileInfo, "path"> },
  leave: () => void,
  knownPassword?: string,
) {
  const { route, isLeaving } = useRoute();
  const tr = useL10n();
  const texts = useMemo(() => findViewerTexts(tr), [tr]);
  const refuse = useRefusal(file.path, leave);
  const comesUp = useReturn(file.path);
  const [controller] = useState(() => new PdfViewerController());
  const [password, setPassword] = useState(knownPassword);
  useEffect(
    () => (password && !isLeaving ? notePassword(file.path, password) : undefined),
    [file.path, password, isLeaving],
  );
  const onDocumentLoadFailed = async ({ code }: PdfDocumentLoadFailedDetails) => {
    if (code !== "password") return refuse(explainFailure(code));
    if (!(await comesUp())) return;
    const entered = await showPasswordBottomSheet({ type: "enter", pdfFile: file.path });
    if (entered !== undefined) setPassword(entered);
    else if (appRouter.isOpen(route)) leave();
  };
  return {
    file: file.path,
    password,
    controller,
    texts,
    canShowPasswordDialog: false,
    canShowScrollHead: false,
    canShowPageLoadingIndicator: false,
    onDocumentLoadFailed,
  };
}

/**
 * Has back let go of selected text, and else call `leave` once nothing is unwritten any more, or the
 * user gives that up. `write` writes it, and says whether it could, or nothing to have the user stay.
 */
export function useCarefulBack(
  controller: PdfViewerController,
  leave: () => unknown,
  write: () => Promise<boolean | undefined> = async () => !controller.isUnwritten,
): void {
  useBackGuard(async () => {
    if (!(await controller.leaveNote()) || !controller.clearSelection()) return;
    const isWritten = await write();
    if (isWritten === undefined) return;
    if (isWritten || (await DialogWidget.confirmDiscard())) await leave();
  });
  useEffect(() => {
    // The browser asks whether to leave.
    const warn = (event: Event) => controller.isUnwritten && event.preventDefault();
    addEventListener("beforeunload", warn);
    return () => removeEventListener("beforeunload", warn);
  }, [controller]);
}
