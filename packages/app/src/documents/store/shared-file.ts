import {
  type FileInfo,
  files,
  sharedPath,
  storagePath,
  takeLaunchFile,
  temporaryPath,
} from "@paperlon/platform";
import { Global } from "../../global.ts";
import { logger } from "../../logger.ts";

const lockName = "paperlon-shared";

/** Takes the file that the system opened this window for, if it did. */
export async function receiveSharedFile(): Promise<void> {
  const file = await takeLaunchFile();
  if (file) Global.sharedFile = (await findDocument(file)) ?? (await copyFile(file));
}

/** Lets go of it. A copy is worth nothing without its screen. */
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

/** A page learns no path. The one document with the same name, size and time is that file itself. */
async function findDocument({ name, size, lastModified }: File): Promise<FileInfo | undefined> {
  // Browsers round times in their own way.
  const isSame = ({ path, ...file }: FileInfo) =>
    path.endsWith(`/${name}`) && file.size === size && Math.abs(file.modified - lastModified) <= 1;
  const found: FileInfo[] = [];
  for await (const batch of files.walk(storagePath, [], { endings: [name.toLowerCase()] })) {
    found.push(...batch.filter(isSame));
  }
  return found.length === 1 ? found[0] : undefined;
}

async function copyFile(file: File): Promise<FileInfo> {
  await removeLeftFiles();
  // Held until the page ends.
  await new Promise<void>((resolve) => {
    void navigator.locks.request(lockName, { mode: "shared" }, () => {
      resolve();
      return new Promise(() => undefined);
    });
  });
  return files.create(`${sharedPath}/${file.name}`, file);
}
