import { FileError, type FileInfo, files, openingTimes } from "@paperlon/platform";
import { SharedPreferencesManager } from "../../preferences/shared-preferences-manager.ts";
import { getCubitForFile } from "./file-cubits.ts";
import type { FileModel } from "./file-model.ts";
import { extensionOf, getFileType } from "./file-system-type.ts";
import { inLanes } from "./in-lanes.ts";
import { isSharedCopy } from "./shared-file.ts";
import type { TabBarType } from "./tab-bar-type.ts";

/** Changes documents on the phone, and with them their records, bookmarks and opening times. */
export const FileSystemManager = {
  /** The tab that a file belongs to. Images and unknown files are only on the one for all. */
  getTypeFile(path: string): TabBarType {
    const type = getFileType(path);
    return type === "image" || type === "others" ? "all" : type;
  },

  deleteFile: (document: FileModel) => FileSystemManager.deleteListFile([document]),

  /**
   * Deletes documents. False when some are still there: those stay listed, and `onFailure` hears why.
   */
  async deleteListFile(
    documents: readonly FileModel[],
    onFailure?: (error: unknown) => void,
  ): Promise<boolean> {
    const gone = new Set<string>();
    await inLanes(documents, async ({ file: { path } }) => {
      if (await deletePath(path, onFailure)) gone.add(path);
    });

    for (const path of gone) getCubitForFile(path)?.removeFile(path);
    const opened = [...gone].filter((path) => openingTimes.get(path));
    const remove = SharedPreferencesManager.getSaveList().filter((path) => gone.has(path));
    await keep([
      ...opened.map((path) => openingTimes.set(path, undefined)),
      remove.length > 0 && SharedPreferencesManager.changeSaveList({ remove }),
    ]);
    return gone.size === documents.length;
  },

  /**
   * Gives a document another name in its folder. The extension stays. Undefined when the name is
   * taken; fails with a `FileError` for any other reason.
   */
  async renameFile(document: FileModel, newName: string): Promise<FileModel | undefined> {
    const { path } = document.file;
    const newPath = renamedPath(path, newName);
    let file: FileInfo;
    try {
      file = await files.rename(path, newPath);
    } catch (error) {
      if (error instanceof FileError && error.code === "exists") return undefined;
      throw error;
    }
    const renamed = document.copyWith({ file });
    const time = openingTimes.get(path);
    const isBookmark = SharedPreferencesManager.getSaveList().includes(path);
    getCubitForFile(newPath)?.updateFile(renamed);
    await keep([
      time && openingTimes.set(newPath, time),
      time && openingTimes.set(path, undefined),
      isBookmark && SharedPreferencesManager.changeSaveList({ add: [newPath], remove: [path] }),
    ]);
    return renamed;
  },

  /** Whether another file has the name that a document is to get. */
  async isTaken({ file }: FileModel, newName: string): Promise<boolean> {
    return (await files.stat(renamedPath(file.path, newName))) !== undefined;
  },

  /** Notes that a document is opened now, which moves it up among the recent ones. */
  async markOpened({ file }: FileModel): Promise<void> {
    if (isSharedCopy(file.path)) return;
    const written = openingTimes.set(file.path, Date.now());
    getCubitForFile(file.path)?.renew(file.path);
    await keep([written]);
  },
};

function renamedPath(path: string, newName: string): string {
  return `${path.slice(0, path.lastIndexOf("/"))}/${newName}${extensionOf(path)}`;
}

/** Whether the file is gone, now or before. */
async function deletePath(path: string, onFailure?: (error: unknown) => void): Promise<boolean> {
  try {
    await files.remove(path);
    return true;
  } catch (error) {
    if (error instanceof FileError && error.code === "missing") return true;
    onFailure?.(error);
    return false;
  }
}

/** Waits until changes are kept. Those that can't be still hold for this run. */
async function keep(changes: readonly (Promise<void> | false | 0 | undefined)[]): Promise<void> {
  for (const outcome of await Promise.allSettled(changes)) {
    if (outcome.status === "rejected") console.error(outcome.reason);
  }
}
