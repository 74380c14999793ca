import { type FileInfo, files, sharedPath } from "@paperlon/platform";
import { Global } from "../../global.ts";
import { forEachLeftFile } from "./left-files.ts";

const lockName = "paperlon-shared";
const copyStart = `${sharedPath}/`;

/** Lets go of the file that another application handed over. A copy is worth nothing without its screen. */
export function dropSharedFile(): void {
  const { sharedFile } = Global;
  Global.sharedFile = undefined;
  // What stays is removed by a later start.
  if (sharedFile && isSharedCopy(sharedFile.path)) files.remove(sharedFile.path).catch(() => {});
}

/** Removes the copies of windows that were closed, unless there is one whose copy may be in use. */
export function removeLeftFiles(): Promise<void> {
  return forEachLeftFile(lockName, copyStart, ({ path }) => files.remove(path));
}

/** Whether a file only stands for one that lies elsewhere. */
export function isSharedCopy(path: string): boolean {
  return path.startsWith(copyStart);
}

/** Writes a copy, which stays at least as long as this page does. */
export async function copySharedFile(file: File): Promise<FileInfo> {
  await removeLeftFiles();
  await new Promise<void>((resolve) => {
    void navigator.locks.request(lockName, { mode: "shared" }, () => {
      resolve();
      return new Promise(() => undefined);
    });
  });
  return files.create(`${copyStart}${file.name}`, file);
}
