import { type FileInfo, files, temporaryPath } from "@paperlon/platform";
import { logger } from "../../logger.ts";

/**
 * Does something with each temporary file whose path begins like this, and whose window was closed.
 * Whoever may still use such a file holds the lock: then all of them wait for the next start.
 */
export async function forEachLeftFile(
  lockName: string,
  pathStart: string,
  act: (file: FileInfo) => Promise<void>,
): Promise<void> {
  try {
    await navigator.locks.request(lockName, { ifAvailable: true }, async (lock) => {
      if (!lock) return;
      for await (const batch of files.walk(temporaryPath, [])) {
        for (const file of batch) if (file.path.startsWith(pathStart)) await act(file);
      }
    });
  } catch (error) {
    logger.error("A temporary file stays behind", error);
  }
}
