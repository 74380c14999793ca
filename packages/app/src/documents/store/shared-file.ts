import { type FileInfo, files, sharedPath, temporaryPath } from "@paperlon/platform";
import { Global } from "../../global.ts";
import { logger } from "../../logger.ts";

const lockName = "paperlon-shared";

/** Lets go of the file that another application handed over. A copy is worth nothing without its screen. */
export function dropSharedFile(): void {
  const { sharedFile } = Global;
  Global.sharedFile = undefined;
  // What stays is removed by a later start.
  if (sharedFile && isSharedCopy(sharedFile.path)) files.remove(sharedFile.path).catch(() => {});
}

/** Removes the copies of windows that were closed, unless there is one whose copy may be in use. */
export async function removeLeftFiles(): Promise<void> {
  try {
    await navigator.locks.request(lockName, { ifAvailable: true }, async (lock) => {
      if (!lock) return;
      for await (const batch of files.walk(temporaryPath, [])) {
        for (const { path } of batch) if (isSharedCopy(path)) await files.remove(path);
      }
    });
  } catch (error) {
    logger.error("A copy stays behind", error);
  }
}

/** Whether a file only stands for one that lies elsewhere. */
export function isSharedCopy(path: string): boolean {
  return path.startsWith(`${sharedPath}/`);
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
  return files.create(`${sharedPath}/${file.name}`, file);
}
