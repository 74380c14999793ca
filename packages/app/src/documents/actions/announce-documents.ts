import { notifications, Queue } from "@paperlon/platform";
import { RemoteConfigManager } from "../../configuration/remote-config-manager.ts";
import { logger } from "../../logger.ts";
import { registry } from "../../state/holders.ts";
import { AllFileCubit } from "../store/all-file-cubit.ts";
import { type FileModel, isSameFile } from "../store/file-model.ts";
import { baseName } from "../store/file-name.ts";
import { getFileType } from "../store/file-system-type.ts";
import { FileUtils } from "./file-utils.ts";

/** How often to look for new documents, in milliseconds. */
const lookInterval = 60_000;

/** The kinds that have a notification of their own. */
const kinds = ["pdf", "word", "excel", "ppt"] as const;

/** From now on tells the user of documents that come while the page is out of sight. */
export function announceDocuments(): void {
  const looks = new Queue();
  setInterval(() => {
    if (!document.hidden || !notifications.isPossible) return;
    looks
      .run(async () => announce(await findNewDocuments()))
      .catch((error) => logger.error("New documents were not announced", error));
  }, lookInterval);
}

async function findNewDocuments(): Promise<FileModel[]> {
  const all = registry.get(AllFileCubit);
  const known = all.state;
  await all.initAll();
  // Where none was listed before, it may have been the search that failed.
  if (known.length === 0) return [];
  const paths = new Set(known.map(({ file }) => file.path));
  return all.state.filter(
    // One that only has another name or place looks like it did before.
    ({ file }) => !paths.has(file.path) && !known.some((other) => isSameFile(other.file, file)),
  );
}

function announce(documents: readonly FileModel[]): void {
  const texts = RemoteConfigManager.notificationContent?.newFile;
  for (const kind of kinds) {
    const [newest] = documents
      .filter(({ file }) => getFileType(file.path) === kind)
      .sort((a, b) => b.file.modified - a.file.modified);
    const title = texts?.[kind];
    if (!newest || !title) continue;
    notifications.show({
      tag: kind,
      title,
      text: baseName(newest.file.path),
      onTap: () => FileUtils.openFromNotification(newest),
    });
  }
}
