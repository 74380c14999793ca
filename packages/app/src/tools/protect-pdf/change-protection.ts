/*
 * Locks or unlocks a PDF and then shows it on the success screen. Both entry points ask for a
 * password, tell the caller through onPassword once there is one, and leave the rest to change,
 * which works under the loading overlay. If the task refuses because the document is signed, write
 * asks the user and runs it again with losesSignature set. Giving up at either question ends
 * without a success screen.
 */
import { type FileInfo, TaskError, TaskRunner } from "@paperlon/platform";
import { reportFailure } from "../../documents/actions/document-actions.ts";
import { showPasswordBottomSheet } from "../../documents/sheets/password-bottom-sheet.tsx";
import { listWritten } from "../../documents/store/file-cubits.ts";
import type { FileModel } from "../../documents/store/file-model.ts";
import { DialogWidget } from "../../elements/dialog-widget.tsx";
import { LoadingOverlay } from "../../elements/loading-overlay.tsx";
import { L10n } from "../../l10n/l10n.ts";
import { appRouter } from "../../navigation/app-router.ts";
import type { toolTasks } from "../tasks.ts";
import type { ProtectionRequest } from "./protect-pdf.ts";

const tasks = new TaskRunner<typeof toolTasks>();

/** The sign that something is done stays at least this long, in milliseconds. */
const shortestLoading = 350;

/** Asks for a new password and locks the document with it. */
export async function lockPdf(document: FileModel, onPassword?: () => void): Promise<void> {
  const password = await showPasswordBottomSheet({ type: "set" });
  if (!password) return;
  // Called before the file is touched, so it tells that a password was entered, not that the lock
  // succeeded.
  onPassword?.();
  await change(document, password, true);
}

/** Asks for the document's password and takes it off. */
export async function unlockPdf(document: FileModel, onPassword?: () => void): Promise<void> {
  const pdfFile = document.file.path;
  const password = await showPasswordBottomSheet({ type: "remove", pdfFile });
  if (!password) return;
  onPassword?.();
  await change(document, password, false);
}

async function change(document: FileModel, password: string, isLock: boolean): Promise<void> {
  const { path } = document.file;
  const { tr } = L10n;
  const work = async () => {
    // Waits for the slower of the two: a lock that takes 50 ms still keeps the overlay for 350 ms,
    // and one that takes 900 ms is not held up. A failure gets through at once.
    const [file] = await Promise.all([
      write({ path, password }, isLock),
      new Promise((resolve) => setTimeout(resolve, shortestLoading)),
    ]);
    return file;
  };
  const file = await LoadingOverlay.during(work, (error) =>
    reportFailure([path], error, { mayBeGone: true }),
  );
  // There is no file after a reported failure, or when the user kept the signature.
  if (!file) return;
  // The copy carries the new lock state, so the list and the success screen get the document as it
  // is now.
  const fileModel = listWritten(document.copyWith({ isLock }), file);
  const title = isLock ? tr.lockPdfSuccess : tr.unlockPdfSuccess;
  appRouter.pushAboveShell("FileSuccessRoute", { fileModel, title });
}

/** Undefined when the user would rather keep the document's digital signature. */
async function write(request: ProtectionRequest, isLock: boolean): Promise<FileInfo | undefined> {
  const task = isLock ? "setPasswordPdf" : "removePasswordPdf";
  try {
    return await tasks.run(task, request);
  } catch (error) {
    // Only the refusal over a signature leads to the question. Other errors go on to the handler
    // in change.
    if (!(error instanceof TaskError) || error.code !== "signed") throw error;
  }
  // The overlay makes way for the question and returns for the second run.
  LoadingOverlay.hide();
  const { lockPDF, unlockPDF, signatureLost: title } = L10n.tr;
  if (!(await DialogWidget.show(isLock ? lockPDF : unlockPDF, { title }))) return undefined;
  LoadingOverlay.show();
  // With losesSignature set, the task skips the signature check, so it cannot refuse for the same
  // reason twice.
  return tasks.run(task, { ...request, losesSignature: true });
}
