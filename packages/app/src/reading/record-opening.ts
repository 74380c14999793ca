import { DefaultAppChecker } from "@paperlon/platform";
import { StoragePermissionCubit } from "../documents/permission/storage-permission-cubit.ts";
import type { FileModel } from "../documents/store/file-model.ts";
import { FileSystemManager } from "../documents/store/file-system-manager.ts";
import { Global } from "../global.ts";
import { SharedPreferencesManager } from "../preferences/shared-preferences-manager.ts";
import { registry } from "../state/holders.ts";

/** Notes that a PDF is being read from now on, until the returned function is called. */
export function recordOpening(document: FileModel): () => void {
  void FileSystemManager.markOpened(document);
  noteRecentFile(document);
  return recordView();
}

/** The same for a file of any kind, which is no recent one by that. */
export function recordView(): () => void {
  DefaultAppChecker.viewFile(true);
  Global.isFileViewed = true;
  void SharedPreferencesManager.increaseViewFileCount();
  return () => DefaultAppChecker.viewFile(false);
}

/** Tells the phone which document was read last, where the user lets it know of documents. */
export function noteRecentFile({ file }: FileModel): void {
  if (registry.get(StoragePermissionCubit).state) DefaultAppChecker.setRecentFilePath(file.path);
}
