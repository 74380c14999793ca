import { FileError, type FileInfo, readable, storagePath } from "@paperlon/platform";
import { forgetFailure, showToast, ToastUtil } from "../../elements/toast.tsx";
import { codeOf, explainOutage } from "../../l10n/failures.ts";
import { L10n } from "../../l10n/l10n.ts";
import { logger } from "../../logger.ts";
import { registry } from "../../state/holders.ts";
import { AllFileCubit } from "../store/all-file-cubit.ts";
import { getCubitForFile } from "../store/file-cubits.ts";
import type { FileModel } from "../store/file-model.ts";
import { baseName, isolate } from "../store/file-name.ts";
import { FileSystemManager } from "../store/file-system-manager.ts";
import { extensionOf } from "../store/file-system-type.ts";
import { renameWithOriginal } from "../store/rename-with-original.ts";
import { reloadDocuments } from "../store/scans.ts";
import { isSharedCopy } from "../store/shared-file.ts";
import { DialogRename } from "./dialog-rename.tsx";
import { ShareUtil } from "./share-util.ts";

/** Bookmarks a document, or no longer. What can't be kept goes back, and a notice says so. */
export async function toggleBookmark({ file }: FileModel): Promise<void> {
  forgetFailure();
  try {
    await getCubitForFile(file.path)?.toggleBookmark(file);
  } catch (error) {
    logger.error("A bookmark was not kept", error);
    reportFailure([file.path], error);
  }
}

/**
 * Deletes documents from the phone, and names those that it could not delete. True when none is
 * there any more.
 */
export async function deleteDocuments(documents: readonly FileModel[]): Promise<boolean> {
  forgetFailure();
  let reason: unknown;
  const note = (error: unknown) => {
    reason ??= error;
  };
  if (await FileSystemManager.deleteListFile(documents, note)) return true;
  const listed = new Set(registry.get(AllFileCubit).state.map(({ file }) => file.path));
  const left = documents.map(({ file }) => file.path).filter((path) => listed.has(path));
  reportFailure(left, reason);
  return false;
}

export async function shareDocuments(documents: readonly FileModel[]): Promise<void> {
  forgetFailure();
  const paths = documents.map(({ file }) => file.path);
  const unread: string[] = [];
  try {
    await ShareUtil.shareFiles(paths, (path) => unread.push(path));
  } catch (error) {
    logger.error("Sharing failed", error);
    reportFailure(unread.length > 0 ? unread : paths, error, { mayBeGone: true });
  }
}

/** Asks for a document's new name, and gives it that. Completes with the document as it is then. */
export function renameDocument(document: FileModel): Promise<FileModel | undefined> {
  const { path } = document.file;
  const extension = extensionOf(path);
  const name = baseName(path).slice(0, -extension.length);
  return DialogRename.show(name, async (newName) => {
    if (newName === name) return document;
    try {
      const renamed = await renameWithOriginal(document, newName);
      if (!renamed) showToast(L10n.tr.nameTaken);
      else if (isSharedCopy(path) && !isSharedCopy(renamed.file.path)) reportSaved(renamed.file);
      return renamed;
    } catch (error) {
      logger.error("Renaming failed", error);
      reportFailure([path], error, { mayBeGone: true });
      return undefined;
    }
  });
}

/** So many files are named at most. */
const mostNames = 3;

/**
 * Tells the user which documents something could not be done with. Where they `mayBeGone`, they are
 * what is missing, and not the folder for a new one.
 */
export function reportFailure(
  paths: readonly string[],
  error?: unknown,
  { mayBeGone = false }: { mayBeGone?: boolean } = {},
): void {
  const names = paths.slice(0, mostNames).map((path) => isolate(baseName(path)));
  if (paths.length > mostNames) names.push("…");
  const { anError, noPermission, fileNotFound } = L10n.tr;
  const isDenied = error instanceof FileError && error.code === "denied";
  const isMissing = codeOf(error) === "missing";
  let problem = anError;
  if (isDenied) problem = `${noPermission}: `;
  if (isMissing && mayBeGone) problem = `${fileNotFound}: `;
  showToast((!isDenied && explainOutage(error)) || `${problem}${names.join(", ")}`);
  // What has gone since it was listed is not offered again.
  if (isMissing) void reloadDocuments();
}

/** Tells the user where a file is whose place and name nobody chose. */
export function reportSaved({ path }: FileInfo): void {
  const place = readable(path.slice(storagePath.length + 1));
  ToastUtil.showMess(`${L10n.tr.savedSuccessfully}: ${isolate(place)}`);
}
