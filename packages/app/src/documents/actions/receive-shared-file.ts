import { type FileInfo, files, storagePath, takeLaunchFile } from "@paperlon/platform";
import { Global } from "../../global.ts";
import { copySharedFile } from "../store/shared-file.ts";
import { reportFailure } from "./document-actions.ts";

/** Takes the file that the system opened this window for, if it did. */
export async function receiveSharedFile(): Promise<void> {
  const handle = await takeLaunchFile();
  if (!handle) return;
  try {
    const file = await handle.getFile();
    // It opens even where the phone's documents can't be read.
    const document = await findDocument(file).catch(() => undefined);
    Global.sharedFile = document ?? (await copySharedFile(file));
  } catch (error) {
    reportFailure([handle.name], error);
  }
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
