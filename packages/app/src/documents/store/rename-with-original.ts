import { equalBytes } from "@paperlon/engine";
import { downloadPath, files } from "@paperlon/platform";
import { Global } from "../../global.ts";
import { getCubitForFile, listNewFile } from "./file-cubits.ts";
import type { FileModel } from "./file-model.ts";
import { baseName } from "./file-name.ts";
import { FilePathManager } from "./file-path-manager.ts";
import { FileSystemManager } from "./file-system-manager.ts";
import { extensionOf } from "./file-system-type.ts";
import { isSharedCopy } from "./shared-file.ts";

/**
 * Renames a document. What another application handed over may be a copy: the listed document that it is
 * one of gets the new name too, and without any, it becomes a document of its own. Undefined when a name is
 * taken: then none is renamed.
 */
export async function renameWithOriginal(
  document: FileModel,
  newName: string,
): Promise<FileModel | undefined> {
  const isShared = Global.sharedFile?.path === document.file.path;
  if (isSharedCopy(document.file.path)) {
    const original = await findOriginal(document);
    if (!original) return keepCopy(document, newName);
    if (await FileSystemManager.isTaken(document, newName)) return undefined;
    if (!(await FileSystemManager.renameFile(original, newName))) return undefined;
  }
  const renamed = await FileSystemManager.renameFile(document, newName);
  if (isShared && renamed) Global.sharedFile = renamed.file;
  return renamed;
}

/** Puts a document into the Download folder, as what is changed in it. */
async function keepCopy(
  { file, isLock }: FileModel,
  newName: string,
): Promise<FileModel | undefined> {
  const fileName = `${newName}${extensionOf(file.path)}`;
  if (await files.stat(`${downloadPath}/${fileName}`)) return undefined;
  const kept = await FilePathManager.saveFileToDownloads(file.path, fileName);
  const document = listNewFile(kept, isLock);
  await FileSystemManager.markOpened(document);
  return document;
}

/** The listed document with the same name and the same content. */
async function findOriginal({ file }: FileModel): Promise<FileModel | undefined> {
  const name = baseName(file.path);
  const bytes = await files.read(file.path);
  for (const listed of getCubitForFile(file.path)?.state ?? []) {
    const { path, size } = listed.file;
    if (path === file.path || size !== bytes.length || baseName(path) !== name) continue;
    if (equalBytes(bytes, await files.read(path))) return listed;
  }
  return undefined;
}
