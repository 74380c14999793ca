/*
 * Spreads the news that a document was opened to the platform, the file system manager, the
 * preferences and a global flag.
 */
import { DefaultAppChecker } from "@paperlon/platform";
import type { FileModel } from "../../documents/file-model.ts";
import { FileSystemManager } from "../../documents/file-system-manager.ts";
import { SharedPreferencesManager } from "../../preferences/shared-preferences-manager.ts";
import { Global } from "../../start/global.ts";
import { StoragePermissionCubit } from "../../start/storage-permission-cubit.ts";
import { registry } from "../../state/holders.ts";

/** Notes that a document is being read from now on, until the returned function is called. */
export function recordOpening(document: FileModel): () => void {
  DefaultAppChecker.viewFile(true);
  // Not awaited, so the caller gets its function back at once.
  void FileSystemManager.markOpened(document);
  if (registry.get(StoragePermissionCubit).state) {
    DefaultAppChecker.setRecentFilePath(document.file.path);
  }
  Global.isFileViewed = true;
  void SharedPreferencesManager.increaseViewFileCount();
  // Takes back only the viewing state. The opened mark, the recent path and the raised count stay.
  return () => DefaultAppChecker.viewFile(false);
}
