import { equalBytes } from "@paperlon/engine";
import { files } from "@paperlon/platform";
import { Global } from "../../global.ts";
import { getCubitForFile } from "./file-cubits.ts";
import type { FileModel } from "./file-model.ts";
import { baseName } from "./file-name.ts";
import { FileSystemManager } from "./file-system-manager.ts";
import { isSharedCopy } from "./shared-file.ts";

/**
 * Renames a document. What another application handed over may be a copy of a listed one, which
 * then gets the new name too. Undefined when either can't have it: then none is renamed.
 */
export async function renameWithOriginal(
  document: FileModel,
  newName: string,
): Promise<FileModel | undefined> {
  const isShared = Global.sharedFile?.path === document.file.path;
  const isCopy = isShared && isSharedCopy(document.file.path);
  const original = isCopy && (await findOriginal(document));
  if (original) {
    if (await FileSystemManager.isTaken(document, newName)) return undefined;
    if (!(await FileSystemManager.renameFile(original, newName))) return undefined;
  }
  const renamed = await FileSystemManager.renameFile(document, newName);
  if (isShared && renamed) Global.sharedFile = renamed.file;
  return renamed;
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
