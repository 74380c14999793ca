import { FileError, files, temporaryPath } from "@paperlon/platform";
import { baseName, isTooLong, shortenFileName } from "../store/file-name.ts";
import { FilePathManager } from "../store/file-path-manager.ts";
import { forEachLeftFile } from "../store/left-files.ts";
import { reloadDocuments } from "../store/scans.ts";
import { reportSaved } from "./document-actions.ts";

const lockName = "paperlon-documents";
const pathStart = `${temporaryPath}/document_` as const;
/** How much stands before a document's name, which another one may have too. */
const idLength = 8;
/** How soon a host is asked again that is down, in milliseconds. */
const pause = 2000;

/** Has a document in a temporary file until the signal comes. When the page is gone before, that stays. */
export async function keepDocument(name: string, data: Blob, signal: AbortSignal): Promise<void> {
  const start = `${pathStart}${crypto.randomUUID().slice(0, idLength)}` as const;
  const isLong = isTooLong(baseName(`${start}${name}`));
  const path = `${start}${isLong ? shortenFileName(name) : name}` as const;
  await navigator.locks.request(path, async () => {
    await insist(async () => signal.aborted || files.writeOwn(path, data));
    if (!signal.aborted) await new Promise((resolve) => signal.addEventListener("abort", resolve));
    await insist(() => files.remove(path));
  });
}

/** Has the host do something, if need be as soon as it is there again. */
async function insist(act: () => Promise<unknown>): Promise<unknown> {
  for (;;) {
    try {
      return await act();
    } catch (error) {
      if (!(error instanceof FileError && error.code === "unreachable")) throw error;
    }
    await new Promise((resolve) => setTimeout(resolve, pause));
  }
}

/** Stores the documents that were left behind so. */
export function storeLeftDocuments(): Promise<void> {
  return forEachLeftFile(lockName, pathStart, ({ path }) =>
    // Other pages may still be there.
    navigator.locks.request(path, { ifAvailable: true }, async (lock) => {
      if (lock) await storeLeftFile(path, path.slice(pathStart.length + idLength));
    }),
  );
}

/** Makes a document of a temporary file, and tells the user so. */
export async function storeLeftFile(path: string, name: string): Promise<void> {
  const file = await FilePathManager.saveFileToDownloads(path, name);
  await files.remove(path);
  reportSaved(file);
  // Only a search finds out whether it is locked.
  void reloadDocuments();
}
